import { asList, asObject, isObject, stringOr } from '../../base/json';
import { pointerPress } from '../../base/pointerPress';
import type { ProjectRecord } from '../projectRecord';

export const maxUndoSnapshots = 50;
/** Edits closer together than this are one step, as are those of one drag with all its pauses. */
export const undoMergeWindowMs = 400;
export const undoMemoryCapBytes = 192 * 1024 * 1024;

interface UndoSnapshot {
  readonly project: ProjectRecord;
  readonly at: number;
  /** The drag that made the step's last edit. */
  readonly press?: object;
}

/** Earlier states of the open project. A snapshot is a mere reference: records share their parts. */
export class ProjectHistory {
  #undo: UndoSnapshot[] = [];
  #redo: UndoSnapshot[] = [];

  get canUndo(): boolean {
    return this.#undo.length > 0;
  }

  get canRedo(): boolean {
    return this.#redo.length > 0;
  }

  clear(): void {
    this.#undo = [];
    this.#redo = [];
  }

  /** Takes note that an edit is about to replace this state. */
  record(before: ProjectRecord): void {
    const latest = { at: Date.now(), press: pointerPress() };
    const newest = this.#undo.at(-1);
    this.#redo = [];
    const isSameDrag = latest.press !== undefined && latest.press === newest?.press;
    if (newest && (isSameDrag || latest.at - newest.at < undoMergeWindowMs)) {
      this.#undo[this.#undo.length - 1] = { ...newest, ...latest };
      return;
    }
    this.#undo.push({ project: before, ...latest });
    if (this.#undo.length > maxUndoSnapshots) this.#undo.shift();
    this.#trimByMemory();
  }

  /** Has the next edit make a step of its own, however soon it follows. */
  endStep(): void {
    this.#dateNewest(Number.NEGATIVE_INFINITY);
  }

  /** Has the next edit join the last step, however late it comes. */
  continueStep(): void {
    this.#dateNewest(Number.POSITIVE_INFINITY);
  }

  #dateNewest(at: number): void {
    const newest = this.#undo.at(-1);
    if (newest) this.#undo[this.#undo.length - 1] = { project: newest.project, at };
  }

  undo(current: ProjectRecord): ProjectRecord | undefined {
    return step(this.#undo, this.#redo, current);
  }

  redo(current: ProjectRecord): ProjectRecord | undefined {
    return step(this.#redo, this.#undo, current);
  }

  stats(): { depth: number; distinctAssetMB: number } {
    const counted = new Set<unknown>();
    const bytes = this.#undo.reduce((sum, { project }) => sum + newBytes(project, counted), 0);
    return { depth: this.#undo.length, distinctAssetMB: Math.round(bytes / 1_048_576) };
  }

  #trimByMemory(): void {
    const counted = new Set<unknown>();
    const newest = this.#undo.length - 1;
    let total = 0;
    for (let index = newest; index >= 0; index -= 1) {
      total += newBytes(this.#undo[index]!.project, counted);
      if (total <= undoMemoryCapBytes) continue;
      this.#undo.splice(0, Math.min(index + 1, newest));
      return;
    }
  }
}

function step(
  from: UndoSnapshot[],
  to: UndoSnapshot[],
  current: ProjectRecord,
): ProjectRecord | undefined {
  const snapshot = from.pop();
  // Undated, so that no edit is merged into a step that undo or redo made.
  if (snapshot) to.push({ project: current, at: Number.NEGATIVE_INFINITY });
  return snapshot?.project;
}

/** Bytes of the project's buffers that are not counted yet. Shared lists and assets are skipped. */
function newBytes({ assets, faceMaskDoc }: ProjectRecord, counted: Set<unknown>): number {
  const isNew = (part: unknown) => !counted.has(part) && counted.add(part).size > 0;
  let bytes = 0;
  if (isObject(faceMaskDoc) && isNew(faceMaskDoc)) {
    for (const layer of asList(faceMaskDoc.layers)) {
      const pixels = stringOr(asObject(layer).bitmap);
      if (isNew(pixels)) bytes += pixels.length;
    }
  }
  if (!isNew(assets)) return bytes;
  for (const asset of assets) {
    if (!isNew(asset)) continue;
    if (asset.data && isNew(asset.data)) bytes += asset.data.byteLength;
    if (!asset.frames || !isNew(asset.frames)) continue;
    for (const frame of asset.frames) if (isNew(frame)) bytes += frame.byteLength;
  }
  return bytes;
}
