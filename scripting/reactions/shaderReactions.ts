/*
 * Lists the shader values that triggers drive and checks whether each trigger can work. A manifest
 * without chain passes is treated as one pass made from its top-level triggers and uniforms;
 * otherwise each pass is read on its own, and the top-level triggers are listed as unread. Both
 * forms go through collectPassTriggerReactions, which drops inactive triggers and looks for a
 * problem with the target before one with the trigger itself. Positions in the stored arrays are
 * carried all the way through, because the manifest pointers are built from them.
 */
import { asList, asObject, isObject, type JsonObject, stringOr } from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../../document/filterManifest';
import { floatNames } from '../../document/manifest/chainPasses';
import { sortPassesByOrder } from '../../document/stack/sortPassesByOrder';
import { readRunningTrigger, type TriggerSettings } from '../triggers/faceSignalTrigger';
import { healthOf, type ReactionEntry } from './reactionEntry';
import { passLabel } from './reactionLabels';
import { triggerHealthProblem } from './triggerHealth';
import { triggerDetailText, triggerNotes, triggerWhenText } from './triggerTexts';

/**
 * One shape for a pass of the chain and for a manifest that is itself the only pass, so that the
 * same code can report on both.
 */
interface TriggeredPass {
  readonly label: string;
  /** Its part in the entries' ids. */
  readonly idKey: string;
  /**
   * The pointer that "/triggers/N" is added to. It is empty for the manifest itself, giving
   * "/triggers/0", while the third pass gives "/chain/passes/2/triggers/0".
   */
  readonly path: ManifestPointer;
  readonly layerRowId?: string;
  readonly ref?: string;
  /**
   * As stored, with inactive and malformed items still in it; activeTriggers sorts those out and
   * needs the original positions.
   */
  readonly triggers: readonly unknown[];
  /**
   * The names a trigger may drive here, including the manifest's own uniforms where the engine
   * hands them to this pass.
   */
  readonly floats: readonly string[];
  /** The engine finds a shader to compile. */
  readonly hasShader: boolean;
}

/** Shader values that a trigger drives. */
export function collectShaderReactions(manifest: FilterManifest): ReactionEntry[] {
  const topTriggers = asList(manifest.triggers);
  const passes = asList(asObject(manifest.chain).passes);
  // The number of stored passes decides the form, not whether they are usable. A single broken
  // pass is enough to make the top-level triggers unread.
  if (passes.length === 0) {
    const top: TriggeredPass = {
      label: 'This filter’s shader',
      idKey: 'top',
      path: '',
      ref: 'pass0',
      triggers: topTriggers,
      floats: floatNames(manifest.uniforms),
      hasShader: hasOwnShader(manifest),
    };
    return collectPassTriggerReactions(top, manifest);
  }
  // The engine hands the manifest's own uniforms to the first pass that it compiles.
  const first = sortPassesByOrder(manifest).find(({ pass }) => carriesShader(pass, manifest));
  // The index is the position in the stored array, not in the run order that sortPassesByOrder
  // gives. Items that aren't objects are skipped without shifting the ones after them. A pass
  // without an id uses "#" and its index as its key, such as "#1", so two such passes don't share
  // entry ids.
  const fromPasses = passes.flatMap((value, index) => {
    if (!isObject(value)) return [];
    const id = stringOr(value.id);
    const pass: TriggeredPass = {
      label: passLabel(manifest, value, index),
      idKey: id || `#${index}`,
      path: `/chain/passes/${index}`,
      layerRowId: id ? `pass:${id}` : undefined,
      ref: id || undefined,
      triggers: asList(value.triggers),
      floats: [
        ...floatNames(value.uniforms),
        ...(first?.index === index ? floatNames(manifest.uniforms) : []),
      ],
      hasShader: carriesShader(value, manifest),
    };
    return collectPassTriggerReactions(pass, manifest);
  });
  return [...fromPasses, ...activeTriggers(topTriggers).map(unreadEntry)];
}

export function collectPassTriggerReactions(
  pass: TriggeredPass,
  manifest: FilterManifest,
): ReactionEntry[] {
  // The target's problem is tried first, so a trigger on a pass without a shader reports that even
  // when face tracking is off as well.
  const { label, idKey, path, layerRowId, ref, triggers } = pass;
  return activeTriggers(triggers).map(({ trigger, uniform, index }) => ({
    id: `shader:${idKey}:${index}`,
    kind: 'shader',
    trigger: triggerWhenText(trigger),
    effect: driveEffect(uniform),
    detail: triggerDetailText(trigger),
    owner: { route: 'pass', path: `${path}/triggers/${index}`, layerRowId, ref, label },
    health: healthOf(targetProblem(pass, uniform) ?? triggerHealthProblem(trigger, manifest)),
    automatic: false,
    notes: triggerNotes(trigger),
  }));
}

/** A list at the top of the manifest is the old form, for filters of a single shader. */
function unreadEntry({ trigger, uniform, index }: ActiveTrigger): ReactionEntry {
  // This id has the same form as for a manifest without passes. The two can't meet in one list,
  // because collectShaderReactions returns early in that case.
  return {
    id: `shader:top:${index}`,
    kind: 'shader',
    trigger: triggerWhenText(trigger),
    effect: driveEffect(uniform),
    detail: triggerDetailText(trigger),
    owner: { route: 'pass', path: `/triggers/${index}`, label: 'Top of the manifest' },
    health: {
      ok: false,
      reason:
        'The SDK reads a top-level triggers block only for a package with no chain.passes. This package has passes, so this block is never parsed. Move the trigger onto the pass whose uniform it drives.',
    },
    automatic: false,
    notes: [],
  };
}

interface ActiveTrigger {
  readonly trigger: TriggerSettings;
  readonly uniform: string;
  /**
   * The position in the stored list, counted before inactive triggers are dropped.
   */
  readonly index: number;
}

function activeTriggers(triggers: readonly unknown[]): ActiveTrigger[] {
  return triggers.flatMap((stored, index) => {
    // A stored list with an unbound trigger followed by a bound one gives a single result with
    // index 1, so its pointer still leads to the right item. The isObject test also lets the
    // compiler accept the read of stored.uniform.
    const trigger = readRunningTrigger(stored);
    if (!isObject(stored) || trigger.binding === 'none') return [];
    return [{ trigger, uniform: stringOr(stored.uniform), index }];
  });
}

function driveEffect(uniform: string): string {
  return uniform ? `Drive ${uniform}` : 'Drive nothing — no uniform named';
}

/**
 * The order matters for the message: without a shader the pass is skipped whatever the uniform is,
 * and an unnamed uniform would otherwise be reported as one the pass doesn't declare.
 */
function targetProblem(pass: TriggeredPass, uniform: string): string | undefined {
  const { label, floats, hasShader } = pass;
  if (!hasShader) {
    return `${label} declares no shader the SDK can resolve, so the whole pass is skipped at load and its triggers go with it.`;
  }
  if (uniform === '') {
    return 'This trigger names no uniform. A pass trigger must name the float uniform it drives, so the SDK logs a warning and ignores it.';
  }
  // The name has to match exactly, upper and lower case included: "Glow" is not found among floats
  // that hold "glow".
  if (!floats.includes(uniform)) {
    return `${label} does not declare ${uniform} as a float, so the SDK drops this trigger at load with only a log line. Declared floats: ${floats.join(', ') || 'none'}.`;
  }
}

const isText = (value: unknown) => typeof value === 'string';

function carriesShader(pass: JsonObject, manifest: FilterManifest): boolean {
  const own = [pass.fragment300, pass.fragment, pass.shader, pass.shaderFile];
  // The manifest's own shader serves as a fallback for each pass. When it exists, a pass needs no
  // shader member of its own, and the first pass in run order is the one that receives the
  // manifest's uniforms.
  return own.some(isText) || hasOwnShader(manifest);
}

function hasOwnShader({ shaders, fragment300, fragment }: FilterManifest): boolean {
  const listed = asObject(shaders);
  return [listed.fragment300, listed.fragment, fragment300, fragment].some(isText);
}
