import { asList, finiteOr, isObject, stringOr } from '../../base/json';

/**
 * The editable source of the face-mask texture. Pixels of paint layers live in canvases of their own
 * while the document is open; `bitmap` holds them only in a file.
 */
export interface FaceMaskDocument {
  readonly version: 1;
  /** Side of the square texture in pixels. */
  readonly resolution: number;
  /** Bottom first. */
  readonly layers: readonly FaceMaskLayer[];
}

/** In menu order. */
export const maskBlendModes = ['normal', 'multiply', 'screen', 'overlay', 'add'] as const;
export type MaskBlend = (typeof maskBlendModes)[number];

interface LayerBase {
  readonly id: string;
  readonly name: string;
  readonly visible: boolean;
  readonly opacity: number;
  readonly blend: MaskBlend;
}

/** The texture that the project had before it was painted here; always at the bottom, never painted. */
export interface MaskBaseLayer extends LayerBase {
  readonly kind: 'base';
  /** The texture's path: the project's block names the built mask from the first build on. */
  readonly textureFile?: string;
}

export interface MaskPaintLayer extends LayerBase {
  readonly kind: 'paint';
  /** A PNG as data URL. */
  readonly bitmap?: string;
}

/** A picture of the project, placed on the mask. */
export interface MaskArtworkLayer extends LayerBase {
  readonly kind: 'image';
  readonly assetId: string;
  /** The picture's centre; 0 to 1 spans the texture, y grows downwards. */
  readonly x: number;
  readonly y: number;
  /** At 1 the longer side spans half the texture. */
  readonly scale: number;
  /** Clockwise degrees. */
  readonly rotation: number;
  readonly flipX: boolean;
}

export type FaceMaskLayer = MaskBaseLayer | MaskPaintLayer | MaskArtworkLayer;

export type MaskLayerPatch = Partial<
  Omit<LayerBase, 'id'> & Omit<MaskArtworkLayer, 'id' | 'kind' | keyof LayerBase>
>;

export const MASK_RESOLUTIONS = [512, 1024, 2048] as const;

export function createMaskDocument(): FaceMaskDocument {
  return { version: 1, resolution: 1024, layers: [] };
}

export function isMaskDoc(value: unknown): value is FaceMaskDocument {
  return (
    isObject(value) &&
    value.version === 1 &&
    typeof value.resolution === 'number' &&
    Array.isArray(value.layers)
  );
}

/** A document from a file, of which only what can be drawn is taken. Undefined when it is none. */
export function readMaskDoc(value: unknown): FaceMaskDocument | undefined {
  if (!isMaskDoc(value)) return undefined;
  return {
    ...value,
    // Canvases have a limit, beyond which every layer would come up empty.
    resolution: Math.min(Math.max(Math.round(value.resolution) || 1024, 1), 4096),
    layers: asList(value.layers).flatMap((layer) => readLayer(layer) ?? []),
  };
}

function readLayer(value: unknown): FaceMaskLayer | undefined {
  if (!isObject(value) || typeof value.id !== 'string') return undefined;
  const look = {
    ...value,
    id: value.id,
    name: stringOr(value.name, 'Layer'),
    visible: value.visible !== false,
    opacity: finiteOr(value.opacity, 1),
    blend: maskBlendModes.find((mode) => mode === value.blend) ?? 'normal',
  };
  if (value.kind === 'base' || value.kind === 'paint') return { ...look, kind: value.kind };
  if (value.kind !== 'image') return undefined;
  return {
    ...look,
    kind: 'image',
    assetId: stringOr(value.assetId),
    x: finiteOr(value.x, 0.5),
    y: finiteOr(value.y, 0.5),
    scale: finiteOr(value.scale, 1),
    rotation: finiteOr(value.rotation, 0),
    flipX: value.flipX === true,
  };
}

export const isMaskPaintLayer = (layer: FaceMaskLayer): layer is MaskPaintLayer =>
  layer.kind === 'paint';
export const isMaskImageLayer = (layer: FaceMaskLayer): layer is MaskArtworkLayer =>
  layer.kind === 'image';

export function findMaskLayer(doc: FaceMaskDocument, id: string | null): FaceMaskLayer | null {
  return doc.layers.find((layer) => layer.id === id) ?? null;
}

/** In the order of the layer list. */
export const maskLayersTopFirst = (doc: FaceMaskDocument) => doc.layers.toReversed();
export const maskPaintLayers = (doc: FaceMaskDocument) => doc.layers.filter(isMaskPaintLayer);
export const maskArtworkLayers = (doc: FaceMaskDocument) => doc.layers.filter(isMaskImageLayer);

export const maskBaseLayer = ({ layers: [bottom] }: FaceMaskDocument) =>
  bottom?.kind === 'base' ? bottom : undefined;

export const isMaskLayerShown = ({ visible, opacity }: FaceMaskLayer) => visible && opacity > 0;

/** An empty paint layer counts. */
export const maskHasVisibleContent = (doc: FaceMaskDocument) => doc.layers.some(isMaskLayerShown);

/** Up is towards the top of the stack. */
export type MaskLayerStep = 1 | -1;

export const firstMovableMaskIndex = (doc: FaceMaskDocument) => (maskBaseLayer(doc) ? 1 : 0);

export function canMoveMaskLayer(doc: FaceMaskDocument, id: string, step: MaskLayerStep): boolean {
  const index = doc.layers.findIndex((layer) => layer.id === id);
  const target = index + step;
  return (
    index >= firstMovableMaskIndex(doc) &&
    target >= firstMovableMaskIndex(doc) &&
    target < doc.layers.length
  );
}

export function withMaskLayerMoved(
  doc: FaceMaskDocument,
  id: string,
  step: MaskLayerStep,
): FaceMaskDocument {
  if (!canMoveMaskLayer(doc, id, step)) return doc;
  const index = doc.layers.findIndex((layer) => layer.id === id);
  const layers = [...doc.layers];
  layers.splice(index + step, 0, ...layers.splice(index, 1));
  return { ...doc, layers };
}

export interface AddedMaskLayer {
  readonly doc: FaceMaskDocument;
  readonly id: string;
}

export function withMaskPaintLayer(
  doc: FaceMaskDocument,
  name = `Paint ${maskPaintLayers(doc).length + 1}`,
): AddedMaskLayer {
  const id = newMaskLayerId(doc, 'paint');
  return withLayerOnTop(doc, { id, kind: 'paint', name, ...newLayerLook });
}

export function withMaskArtworkLayer(
  doc: FaceMaskDocument,
  assetId: string,
  name: string,
): AddedMaskLayer {
  const id = newMaskLayerId(doc, 'img');
  return withLayerOnTop(doc, {
    id,
    kind: 'image',
    name,
    ...newLayerLook,
    assetId,
    ...centredPlacement,
  });
}

/** Where new artwork lies. */
export const centredPlacement = { x: 0.5, y: 0.5, scale: 1, rotation: 0, flipX: false } as const;

const newLayerLook = { visible: true, opacity: 1, blend: 'normal' } as const;

const withLayerOnTop = (doc: FaceMaskDocument, layer: FaceMaskLayer): AddedMaskLayer => ({
  doc: { ...doc, layers: [...doc.layers, layer] },
  id: layer.id,
});

/** Directly above its source. The caller copies the pixels. Null for a base layer. */
export function withMaskLayerDuplicate(
  doc: FaceMaskDocument,
  from: string,
): (AddedMaskLayer & { readonly from: string }) | null {
  const index = doc.layers.findIndex((layer) => layer.id === from);
  const source = doc.layers[index];
  if (!source || source.kind === 'base') return null;
  const id = newMaskLayerId(doc, source.kind === 'paint' ? 'paint' : 'img');
  const copy = { ...source, id, name: `${source.name} copy` };
  return { doc: { ...doc, layers: doc.layers.toSpliced(index + 1, 0, copy) }, id, from };
}

export function withMaskLayerPatch(
  doc: FaceMaskDocument,
  id: string,
  patch: MaskLayerPatch,
): FaceMaskDocument {
  const layers = doc.layers.map((layer) =>
    layer.id === id ? ({ ...layer, ...patch } as FaceMaskLayer) : layer,
  );
  return { ...doc, layers };
}

export function withoutMaskLayer(doc: FaceMaskDocument, id: string): FaceMaskDocument {
  return { ...doc, layers: doc.layers.filter((layer) => layer.id !== id) };
}

export function withMaskResolution(doc: FaceMaskDocument, resolution: number): FaceMaskDocument {
  return { ...doc, resolution };
}

export interface MaskBaseTexture {
  readonly name?: string;
  readonly textureFile?: string;
}

/** Adds the base layer, brings it up to date, or takes it out when there is no base texture. */
export function withBaseLayer(
  doc: FaceMaskDocument,
  base: MaskBaseTexture | undefined,
): FaceMaskDocument {
  const present = maskBaseLayer(doc);
  if (!base) {
    return present ? { ...doc, layers: doc.layers.filter((layer) => layer.kind !== 'base') } : doc;
  }
  const { name = 'Base texture', textureFile } = base;
  const layer: MaskBaseLayer = {
    ...(present ?? { id: 'base', kind: 'base', ...newLayerLook }),
    name,
    textureFile,
  };
  return { ...doc, layers: [layer, ...doc.layers.slice(present ? 1 : 0)] };
}

let layersMade = 0;

/** The count begins anew with every page, so a saved layer may have the id already. */
function newMaskLayerId(doc: FaceMaskDocument, prefix: 'paint' | 'img'): string {
  for (;;) {
    layersMade += 1;
    const time = Math.floor(performance.now()).toString(36);
    const id = `${prefix}_${layersMade.toString(36)}_${time}`;
    if (!findMaskLayer(doc, id)) return id;
  }
}
