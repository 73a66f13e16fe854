import { pointerPress } from '../../base/pointerPress';
import { context2d, type PixelRect } from './canvas';
import { getMaskLayerCanvas, hasMaskLayerCanvas, paintMaskLayer } from './layerCanvases';
import type { FaceMaskDocument } from './maskDocument';

/** A rectangle of a layer's pixels. */
export interface MaskPixelPatch extends PixelRect {
  readonly layerId: string;
  /** RGBA, row by row. */
  readonly data: Uint8ClampedArray<ArrayBuffer>;
}

export interface MaskPixelAccess {
  /** Null when the layer has no pixels. */
  read(layerId: string, area: PixelRect): MaskPixelPatch | null;
  write(patch: MaskPixelPatch): void;
}

export type MaskRevert = () => MaskRevert;

export interface MaskHistoryStep {
  readonly label: string;
  /** The document before the change, unless only pixels changed. */
  readonly doc?: FaceMaskDocument;
  /** The pixels before the change. */
  readonly patch?: MaskPixelPatch;
  /** Takes back a change of something else, and gives what brings it again. */
  readonly revert?: MaskRevert;
  /** Changes under one key that follow each other quickly, or in one drag, become one step. */
  readonly coalesceKey?: string;
}

interface MaskHistoryEntry extends MaskHistoryStep {
  readonly at: number;
  /** The drag that made the step's last change. */
  readonly press?: object;
}

export const maskHistoryCoalesceMs = 400;
export const maskHistoryMaxEntries = 60;
export const maskHistoryMaxPatchBytes = 64 * 1024 * 1024;

/** Steps back and forth. Pixels are kept only where they changed. */
export class MaskHistory {
  #undo: MaskHistoryEntry[] = [];
  #redo: MaskHistoryEntry[] = [];
  readonly #pixels: MaskPixelAccess;

  constructor(pixels: MaskPixelAccess) {
    this.#pixels = pixels;
  }

  clear(): void {
    this.#undo = [];
    this.#redo = [];
  }

  status() {
    const [undo, redo] = [this.#undo.at(-1), this.#redo.at(-1)];
    return {
      canUndo: undo !== undefined,
      canRedo: redo !== undefined,
      undoLabel: undo?.label ?? null,
      redoLabel: redo?.label ?? null,
    };
  }

  record(step: MaskHistoryStep): void {
    if (!step.doc && !step.patch && !step.revert) return;
    const latest = { at: Date.now(), press: pointerPress() };
    const newest = this.#undo.at(-1);
    this.#redo = [];
    if (newest && continues(newest, { ...step, ...latest })) {
      this.#undo[this.#undo.length - 1] = { ...newest, ...latest };
      return;
    }
    this.#undo.push({ ...step, ...latest });
    trim(this.#undo);
  }

  /** The document to show; null when the mask stays as it is. */
  undo(current: FaceMaskDocument): FaceMaskDocument | null {
    return this.#step(this.#undo, this.#redo, current);
  }

  redo(current: FaceMaskDocument): FaceMaskDocument | null {
    return this.#step(this.#redo, this.#undo, current);
  }

  #step(
    from: MaskHistoryEntry[],
    to: MaskHistoryEntry[],
    current: FaceMaskDocument,
  ): FaceMaskDocument | null {
    const entry = from.pop();
    if (!entry) return null;
    const { label, doc, patch, revert } = entry;
    to.push({
      label,
      doc: doc && current,
      patch: (patch && this.#pixels.read(patch.layerId, patch)) ?? undefined,
      revert: revert?.(),
      at: Date.now(),
    });
    if (patch) this.#pixels.write(patch);
    trim(to);
    return doc ?? (patch ? current : null);
  }
}

function continues(newest: MaskHistoryEntry, step: MaskHistoryEntry): boolean {
  const isSameDrag = step.press !== undefined && step.press === newest.press;
  return (
    step.coalesceKey !== undefined &&
    step.coalesceKey === newest.coalesceKey &&
    (isSameDrag || step.at - newest.at < maskHistoryCoalesceMs) &&
    !step.patch &&
    !newest.patch
  );
}

function trim(entries: MaskHistoryEntry[]): void {
  let bytes = entries.reduce((sum, { patch }) => sum + (patch?.data.byteLength ?? 0), 0);
  while (
    entries.length > maskHistoryMaxEntries ||
    (bytes > maskHistoryMaxPatchBytes && entries.length > 1)
  ) {
    bytes -= entries.shift()?.patch?.data.byteLength ?? 0;
  }
}

/** `resolution` is asked anew every time, since it belongs to the document being edited. */
export function layerPixelAccess(resolution: () => number): MaskPixelAccess {
  return {
    read(layerId, { x, y, w, h }) {
      if (!hasMaskLayerCanvas(layerId)) return null;
      const context = context2d(getMaskLayerCanvas(layerId, resolution()));
      return { layerId, x, y, w, h, data: context.getImageData(x, y, w, h).data };
    },
    write({ layerId, x, y, w, h, data }) {
      paintMaskLayer(layerId, resolution(), (context) =>
        context.putImageData(new ImageData(data, w, h), x, y),
      );
    },
  };
}
