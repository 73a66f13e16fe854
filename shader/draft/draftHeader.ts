/*
 * Turns a draft into the request from which the shader header is generated, and finds values whose
 * symbols collide with names the runtime binds. The header text for reading and the spliced source
 * both start from headerRequestForDraft, so they describe the same inputs, values and resources.
 * The clash check uses the same mapping from placement to attach point as the request does.
 */
import { generateShaderHeader } from '../header/generate';
import type { HeaderInput, HeaderRequest, HeaderValueKind } from '../header/headerRequest';
import { helperNamesFor } from '../header/requestedHelpers';
import { reservedShaderNames } from '../header/reservedNames';
import { spliceGeneratedHeader } from '../header/splice';
import { findStarterShader } from '../starters/starterShaders';
import { attachPointForPlacement } from './placements';
import type { ShaderDraft, ShaderPlacement, ShaderValue, ShaderValueKind } from './shaderDraft';

/**
 * Typed as a full Record, so a new value kind doesn't compile until it has its header kind here.
 */
const headerValueKinds: Readonly<Record<ShaderValueKind, HeaderValueKind>> = {
  float: 'num',
  colour: 'col',
  int: 'int',
  bool: 'bool',
  vec2: 'vec',
  texture: 'tex',
};

/** What the header must bring for a shader that isn't in the manifest yet. */
export function headerRequestForDraft(draft: ShaderDraft): HeaderRequest {
  const { attach, values, resources, starterId } = draft;
  const source = draft.code.join('\n');
  const starter = findStarterShader(starterId);
  // A resource that was never switched has no key, and the strict comparison counts it as off.
  const isOn = (key: keyof typeof resources) => resources[key] === true;
  const face = isOn('face');
  // The single face switch turns on the 2D, 3D and transform parts together. histMask alone turns
  // on both person and history. If the starter id is unknown, the spread at the end adds nothing
  // and helpers is absent from the request.
  return {
    attachPoint: attachPointForPlacement(attach),
    inputs: headerInputs(draft),
    values: values.map(({ name, symbol, kind }) => ({
      name,
      symbol,
      kind: headerValueKinds[kind],
    })),
    resources: {
      face,
      face3D: face,
      faceTransform: face,
      hand: isOn('hand'),
      // The delayed cut-out has the runtime find the person as well.
      person: isOn('person') || isOn('histMask'),
      hair: isOn('hair'),
      history: isOn('hist') || isOn('histMask'),
    },
    source,
    ...(starter && { helpers: [...helperNamesFor(source, starter.helpersUsed)] }),
  };
}

function headerInputs({ inputs, resources }: ShaderDraft): HeaderInput[] {
  // The annotated return type makes this a HeaderInput list, which lets the pushes below add the
  // other input types.
  const slots = inputs.map(
    ({ uniformName, media }): HeaderInput => ({
      uniformName,
      type: media === 'video' ? 'sequence' : 'asset',
    }),
  );
  // Feedback and depth come from switches, not from connected files. They go last under fixed
  // names, so they don't shift the numbered names of the file inputs.
  if (resources.fb) slots.push({ uniformName: 'u_feedback', type: 'feedback' });
  if (resources.depth) slots.push({ uniformName: 'u_depthMask', type: 'depth_mask' });
  return slots;
}

/** The header as a file that authors can read. */
export function draftHeaderFile(draft: ShaderDraft) {
  const header = generateShaderHeader(headerRequestForDraft(draft));
  const name = draft.attach === 'mask' ? 'kelvra_mask.glsl' : 'kelvra_generated.glsl';
  return { name, text: header.source, header };
}

export function spliceDraftSource(draft: ShaderDraft) {
  return spliceGeneratedHeader(draft.code.join('\n'), headerRequestForDraft(draft));
}

/** The names that a value can't take there. */
export function runtimeBoundNames(placement: ShaderPlacement): ReadonlySet<string> {
  return reservedShaderNames(attachPointForPlacement(placement));
}

export interface ValueClash {
  readonly valueId: string;
  readonly displayName: string;
  readonly symbol: string;
  readonly message: string;
}

/**
 * Compares the symbol, which the shader reads, and not the display name. The same value can clash
 * in one placement and be free in another, so the check has to run again after a move.
 */
export function runtimeBoundValueClashes(
  values: readonly Pick<ShaderValue, 'id' | 'name' | 'symbol'>[],
  placement: ShaderPlacement,
): ValueClash[] {
  const bound = runtimeBoundNames(placement);
  return values
    .filter(({ symbol }) => bound.has(symbol))
    .map(({ id, name, symbol }) => ({
      valueId: id,
      displayName: name,
      symbol,
      message: `‘${symbol}’ is a name the runtime binds itself here, so it overwrites this value every frame. Rename the value — and the name the shader reads — or move the pass to another attach point.`,
    }));
}
