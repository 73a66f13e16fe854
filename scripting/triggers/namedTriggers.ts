import { freeName } from '../../base/freeName';
import { asList, asObject, ownMember } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { deleteAtPointer, joinPointer, setAtPointer } from '../../document/manifest/pointer';
import type { FaceSignalTrigger } from './faceSignalTrigger';

/** The triggers that clips and media layers refer to by name; none in the old form, a list. */
export function namedTriggersOf({
  triggers,
}: Pick<FilterManifest, 'triggers'>): Readonly<Record<string, unknown>> {
  return asObject(triggers);
}

/** The base, with whatever a name can't hold as "_", and a number behind it while it is taken. */
export function uniqueTriggerName(manifest: FilterManifest, base: string): string {
  const triggers = namedTriggersOf(manifest);
  return freeName(base.replace(/\W/g, '_'), (name) => Object.hasOwn(triggers, name));
}

/**
 * False when the manifest holds its triggers as a list: that form has no names, and it drives the
 * shader of a filter without passes, so it can't make way either.
 */
export function takesNamedTriggers({ triggers }: { readonly triggers?: unknown }): boolean {
  return !Array.isArray(triggers) || triggers.length === 0;
}

/** Null when the manifest takes no named triggers. */
export function addNamedTrigger(
  manifest: FilterManifest,
  base: string,
  trigger: FaceSignalTrigger,
): { readonly manifest: FilterManifest; readonly name: string } | null {
  if (!takesNamedTriggers(manifest)) return null;
  const name = uniqueTriggerName(manifest, base);
  const named = { ...namedTriggersOf(manifest), [name]: trigger };
  return { manifest: setAtPointer(manifest, '/triggers', named), name };
}

/** What to tell the author when a named trigger can't be added. */
export const noNamedTriggersReason =
  'This filter keeps its triggers in the older list form, which has no room for a named one. Move them onto a shader pass first.';

/** Whether a model's clip, a layer or a shader pass starts on the trigger. */
export function isTriggerReferenced(manifest: FilterManifest, name: string): boolean {
  const clips = Object.values(asObject(manifest.assets)).map((entry) =>
    ownMember(entry, 'animation'),
  );
  const reactions = [manifest.layers, manifest.chain?.passes]
    .flatMap(asList)
    .flatMap((holder) => asList(ownMember(holder, 'triggers')));
  return [...clips, ...reactions].some((user) => ownMember(user, 'when') === name);
}

/** Drops the trigger once its last user has let go of it. */
export function removeUnusedTrigger(manifest: FilterManifest, name: string): FilterManifest {
  return Object.hasOwn(namedTriggersOf(manifest), name) && !isTriggerReferenced(manifest, name)
    ? deleteAtPointer(manifest, joinPointer('/triggers', name))
    : manifest;
}
