import { withAssetText } from '../parameters/textFiles';
import type { ProjectFileContents } from '../projectFile/projectFile';
import type { ProjectRecord } from '../projectRecord';
import { useProjectStore } from '../store/projectStore';
import { currentOpening, openingOf, otherProjectOpen } from './openProject';

/**
 * Work on the open project that lives outside the project store: the face mask's paint document, or
 * what a full-window editor will hand over only when its author leaves it. Whoever holds such work
 * marks the project dirty as its author changes it.
 */
export interface SessionPart {
  /** Another value after every change. */
  revision(): unknown;
  /** The contents as a file should hold them now; the project itself stays as it is. */
  addTo(contents: ProjectFileContents): ProjectFileContents | Promise<ProjectFileContents>;
  /**
   * Closing the editor now would drop something that only its own save command keeps. Needless beside
   * `unsavedText`.
   */
  isUnsaved?(): boolean;
  /** The text that the command would store. Recovery copies hold it at once, whatever the command would say to it. */
  unsavedText?(): UnsavedText | undefined;
  /** Runs that command. A refusal, such as for text with faults, leaves the part unsaved. */
  storeDraft?(): void | Promise<void>;
  /**
   * Readies this part for the next project. The open one must not notice: only the function that
   * comes back makes the change, at once.
   */
  prepare?(next: Pick<ProjectFileContents, 'faceMaskDoc'>): Promise<() => void>;
}

export interface UnsavedText {
  readonly assetId: string;
  readonly text: string;
}

const parts = new Set<SessionPart>();

/** Has saves and autosaves include the part until the returned function is called. */
export function registerSessionPart(part: SessionPart): () => void {
  let isWanted = true;
  const join = async (): Promise<void> => {
    const opening = currentOpening();
    const { project } = useProjectStore.getState();
    const takeOver = project && (await part.prepare?.(project));
    if (!isWanted) return;
    if (currentOpening() !== opening) return join();
    takeOver?.();
    parts.add(part);
  };
  if (part.prepare) join().catch((error) => console.error('[session] a part cannot join', error));
  else parts.add(part);
  return () => {
    isWanted = false;
    parts.delete(part);
  };
}

const isUnsaved = (part: SessionPart) => part.isUnsaved?.() ?? part.unsavedText?.() !== undefined;

export const isAnyEditorUnsaved = () => [...parts].some(isUnsaved);

/** Has open editors put into the project what only they hold. False when one of them refuses. */
export async function storeDrafts(): Promise<boolean> {
  for (const part of parts) if (isUnsaved(part)) await part.storeDraft?.();
  return !isAnyEditorUnsaved();
}

/** What a file of this project, the open one, holds now. */
export async function contentsToSave(project: ProjectRecord): Promise<ProjectFileContents> {
  const { id, name, manifest, assets, faceMaskDoc } = project;
  let contents: ProjectFileContents = { id, name, manifest, assets, faceMaskDoc };
  for (const part of parts) contents = await part.addTo(contents);
  // The parts may have spoken for the next project already.
  if (currentOpening() !== openingOf(project)) throw new Error(otherProjectOpen);
  return contents;
}

export const unsavedTexts = (): readonly UnsavedText[] =>
  [...parts].flatMap((part) => part.unsavedText?.() ?? []);

/** The same, with the texts that their author is still typing. */
export async function contentsToRecover(project: ProjectRecord): Promise<ProjectFileContents> {
  const contents = await contentsToSave(project);
  const texts = new Map(unsavedTexts().map(({ assetId, text }) => [assetId, text]));
  const assets = contents.assets.map((asset) => {
    const text = texts.get(asset.id);
    return text === undefined ? asset : withAssetText(asset, text);
  });
  return { ...contents, assets };
}

export async function prepareParts(
  next: Pick<ProjectFileContents, 'faceMaskDoc'>,
): Promise<() => void> {
  const switches = await Promise.all([...parts].map((part) => part.prepare?.(next)));
  return () => {
    for (const switchOver of switches) switchOver?.();
  };
}

/** Equal marks mean that there is nothing new to save. */
export type WorkMark = readonly unknown[];

/**
 * The record itself won't do as a mark: it also changes with mere playback in the editor. Edits leave
 * their time in it, except those of spring bones.
 */
export function markWork(): WorkMark {
  const { project } = useProjectStore.getState();
  return [
    currentOpening(),
    project?.modified,
    project?.manifest,
    ...(project?.assets ?? []).map(({ springBoneConfig }) => springBoneConfig),
    ...Array.from(parts, (part) => part.revision()),
  ];
}

export function isSameWork(mark: WorkMark, other: WorkMark): boolean {
  return mark.length === other.length && mark.every((value, index) => value === other[index]);
}
