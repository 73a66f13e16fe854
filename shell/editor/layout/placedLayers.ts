import type {
  FilterLayer,
  FilterManifest,
  MediaLayer,
  TextLayer,
} from '../../../document/filterManifest';
import { asList, fileStem, isObject, stringOr } from '../../../document/manifest/readers';
import { parseParamBinding } from '../../../document/manifest/textLayers';
import { layerId } from '../../../document/views/rows/stackParts';
import type { ShellSelection } from '../../store/shellUi';

/** A layer that has a place in the frame, without what a drag changes about it. */
export interface PlacedLayer {
  readonly type: 'media' | 'text';
  /** Its place in the manifest's `layers`. */
  readonly index: number;
  /** As the layer stack calls it; layers from other hands may lack one or share it. */
  readonly id: string;
  /** Like the id, but unique. */
  readonly listKey: string;
}

/** Manifests from other hands may hold anything in this place. */
export function listLayers(layers: FilterManifest['layers']): readonly FilterLayer[] {
  return asList(layers) as readonly FilterLayer[];
}

/** In drawing order. Disabled layers are left out. */
export function placedLayers(layers: FilterManifest['layers']): readonly PlacedLayer[] {
  const knownIds = new Set<string>();
  return asList(layers).flatMap((layer, index) => {
    if (!isObject(layer) || layer.enabled === false) return [];
    const { type } = layer;
    if (type !== 'media' && type !== 'text') return [];
    const id = layerId({ layer, index }, type === 'media' ? 'media_' : undefined);
    const listKey = knownIds.has(id) ? `${id}#${index}` : id;
    knownIds.add(id);
    return { type, index, id, listKey };
  });
}

export function areSamePlaces(one: readonly PlacedLayer[], other: readonly PlacedLayer[]): boolean {
  return (
    one.length === other.length &&
    one.every(({ type, index, id }, place) => {
      const counterpart = other[place];
      return counterpart?.index === index && counterpart.id === id && counterpart.type === type;
    })
  );
}

export function isMediaLayer(layer: FilterLayer | undefined): layer is MediaLayer {
  return layer?.type === 'media';
}

export function isTextLayer(layer: FilterLayer | undefined): layer is TextLayer {
  return layer?.type === 'text';
}

export function mediaName({ name, source }: MediaLayer): string {
  return stringOr(name) || fileStem(stringOr(source));
}

/** The text that the canvas shows: a bound text stands there by its parameter's name. */
export function textLabel({ text }: TextLayer): string {
  const words = stringOr(text);
  return parseParamBinding(words) || words || 'text';
}

export function mediaSelection(layer: MediaLayer, id: string): ShellSelection {
  return {
    id: `layer:${id}`,
    name: mediaName(layer) || id,
    kind: 'video',
    anchor: 'none',
    technicalName: id,
  };
}

export function textSelection(layer: TextLayer, id: string): ShellSelection {
  const name = parseParamBinding(stringOr(layer.text)) || id;
  return { id: `layer:${id}`, name, kind: 'text', anchor: 'none', technicalName: id };
}
