import {
  asList,
  asObject,
  finiteOr,
  isObject,
  type JsonObject,
  ownMember,
  stringOr,
} from '../../base/json';
import { glslIdentifiers } from '../../shader/header/glslText';
import type {
  ChainPass,
  FilterManifest,
  ManifestPointer,
  PassInput,
  PassUniform,
} from '../filterManifest';
import { ensureChain, passthroughPass } from './defaultManifest';
import { getAtPointer, joinPointer, merge, mergeAtPointer } from './pointer';

export const customShaderPassId = 'custom_shader';

/** The frame that enters a pass, under the name every generated shader gives it. */
export const cameraInput: PassInput = { type: 'video', uniformName: 'inputImageTexture' };

/** Carries the platform's input-mirroring flag. */
export const mirrorInputXUniform: PassUniform = {
  name: 'mirrorInputX',
  type: 'int',
  value: 0,
  default: 0,
};

/** A new pass gets another id than every file: the assistant knows both by theirs. */
export const isPassIdTaken = (manifest: FilterManifest, id: string): boolean =>
  ownMember(manifest.assets, id) !== undefined ||
  asList(manifest.chain?.passes).some((pass) => asObject(pass).id === id);

/** What a trigger can drive. */
export function floatNames(uniforms: unknown): string[] {
  return asList(uniforms)
    .map(asObject)
    .filter(({ type }) => type === 'float')
    .map(({ name }) => stringOr(name))
    .filter((name) => name !== '');
}

/** What a new trigger drives: of two that write the same float, the first has no effect. */
export function floatForTrigger(pass: {
  readonly uniforms?: unknown;
  readonly triggers?: unknown;
}): string | undefined {
  const names = floatNames(pass.uniforms);
  const driven = new Set(asList(pass.triggers).map((trigger) => asObject(trigger).uniform));
  return names.find((name) => !driven.has(name)) ?? names[0];
}

/** What the custom pass editor holds while its pass is being written. */
export interface CustomPassState {
  readonly id: string;
  readonly feedback: boolean;
  /** Sampler name of the feedback input. */
  readonly feedbackUniform: string;
  readonly after3D: boolean;
  readonly platformMirrorFlag: boolean;
  readonly extraInputs: readonly {
    readonly type: 'asset' | 'depth_mask';
    readonly uniformName: string;
    readonly source?: string;
  }[];
  readonly uniforms: readonly PassUniform[];
  readonly triggers: readonly JsonObject[];
}

export function mirrorUniformsFor(shader: string): PassUniform[] {
  return /\bmirrorInputX\b/.test(shader) ? [mirrorInputXUniform] : [];
}

/** The pass that the custom pass editor's state describes; what the editor can't show is kept. */
export function buildCustomPass(
  shader: string,
  state: CustomPassState,
  existing?: ChainPass,
): ChainPass {
  const uniforms = [
    ...state.uniforms.filter(({ name }) => name.trim() && name !== mirrorInputXUniform.name),
    ...(state.platformMirrorFlag ? [mirrorInputXUniform] : mirrorUniformsFor(shader)),
  ];
  const drivable = new Set(uniforms.filter(({ type }) => type === 'float').map(({ name }) => name));
  const triggers = state.triggers.filter(({ uniform }) => drivable.has(uniform as string));
  return merge(existing, {
    id: state.id,
    shader,
    inputs: [...editorInputs(state), ...inputsBeyondEditor(existing)],
    uniforms,
    enableFeedback: state.feedback || undefined,
    after3D: state.after3D || undefined,
    triggers: triggers.length > 0 ? triggers : undefined,
  }) as ChainPass;
}

function editorInputs({ feedback, feedbackUniform, extraInputs }: CustomPassState): PassInput[] {
  const inputs: PassInput[] = [cameraInput];
  if (feedback) inputs.push({ type: 'feedback', uniformName: feedbackUniform });
  for (const { type, uniformName, source } of extraInputs) {
    if (!uniformName.trim()) continue;
    if (type === 'depth_mask') inputs.push({ type, uniformName });
    else if (source) inputs.push({ type: 'asset', uniformName, source });
  }
  return inputs;
}

function inputsBeyondEditor(pass: ChainPass | undefined): PassInput[] {
  const editable = ['video', 'feedback', 'asset', 'depth_mask'];
  return (asList(pass?.inputs) as PassInput[]).filter(
    (input) => isObject(input) && !editable.includes(input.type),
  );
}

export function setPassPlacement(
  manifest: FilterManifest,
  pass: ManifestPointer,
  placement: 'overEverything' | 'behindThe3D',
): FilterManifest {
  const after3D = placement === 'overEverything' || undefined;
  return mergeAtPointer(manifest, pass, { after3D });
}

export function setPassInputSource(
  manifest: FilterManifest,
  pass: ManifestPointer,
  index: number,
  source: string,
): FilterManifest {
  const input = joinPointer(pass, 'inputs', index);
  return isObject(getAtPointer(manifest, input))
    ? mergeAtPointer(manifest, input, { source })
    : manifest;
}

/** Whether its author made the pass for what lies behind the person. */
export const isMadeForBackground = ({ studioPlace, after3D }: Partial<ChainPass>) =>
  studioPlace === 'behind-person' && after3D !== true;

export function withPasses(manifest: FilterManifest, passes: readonly ChainPass[]): FilterManifest {
  return { ...manifest, chain: { ...ensureChain(manifest), passes } };
}

/** The manifest with a pass that runs after all that are there. */
export function appendPass(manifest: FilterManifest, pass: ChainPass): FilterManifest {
  const { passes } = ensureChain(manifest);
  // Passes of one order run by their ids, whatever their places in the list.
  return withPasses(manifest, [...passes, { ...pass, order: orderAfter(passes) }]);
}

/** The manifest's passes without those of the ids. */
export function passesExcept(manifest: FilterManifest, ...ids: readonly string[]): ChainPass[] {
  return ensureChain(manifest).passes.filter((pass) => !ids.includes(pass?.id));
}

/** A generated pass made anew: the author's triggers and values stay while its shader knows them. */
export function regeneratedPass(manifest: FilterManifest, generated: ChainPass): ChainPass {
  const existing = ensureChain(manifest).passes.find((pass) => pass?.id === generated.id);
  const { shader = '', shaderFile } = generated;
  const uniforms = new Map(generated.uniforms?.map((uniform) => [uniform?.name, uniform]));
  // The engine takes the text before the file.
  const known = shader || !shaderFile ? glslIdentifiers(shader) : undefined;
  for (const uniform of asList(existing?.uniforms) as PassUniform[]) {
    const name = uniform?.name;
    if (!uniforms.has(name) && (known?.has(name) ?? true)) uniforms.set(name, uniform);
  }
  for (const uniform of mirrorUniformsFor(shader)) {
    if (!uniforms.has(uniform.name)) uniforms.set(uniform.name, uniform);
  }
  const triggers = asList(existing?.triggers).filter((trigger) =>
    uniforms.has(asObject(trigger).uniform as string),
  );
  return merge(existing, {
    shaderFile,
    // Whoever switches its layer on expects to see it, however it was hidden.
    enabled: undefined,
    ...generated,
    uniforms: [...uniforms.values()],
    triggers: triggers.length > 0 ? triggers : undefined,
    // Where the author has moved it, it stays.
    ...(Number.isFinite(existing?.order) && { order: existing?.order }),
  }) as ChainPass;
}

/** An order number that runs before all of the passes; those without one count as 0. */
export function orderBefore(passes: readonly ChainPass[]): number {
  return Math.min(0, ...passes.map((pass) => finiteOr(pass?.order, 0))) - 1;
}

export function orderAfter(passes: readonly ChainPass[]): number {
  return Math.max(0, ...passes.map((pass) => finiteOr(pass?.order, 0))) + 1;
}

/** Puts the one custom pass last in the chain, or takes it out. */
export function setCustomPass(manifest: FilterManifest, pass: ChainPass | null): FilterManifest {
  const others = passesExcept(manifest, customShaderPassId);
  if (pass) {
    const order = finiteOr(pass.order, orderAfter(others));
    return withPasses(manifest, [...others, { ...pass, id: customShaderPassId, order }]);
  }
  return withPasses(manifest, others.length > 0 ? others : [passthroughPass]);
}
