import { asList, asObject, isObject, stringOr } from '../../../base/json';
import { fileStem } from '../../../base/paths';
import type {
  FilterLayer,
  FilterManifest,
  MediaLayer,
  TextLayer,
} from '../../../document/filterManifest';
import { parseParamBinding } from '../../../document/manifest/textLayers';
import { layerId } from '../../../document/stack/rows/stackParts';
import type { ShellSelection } from '../../../workbench/shellUi';

export interface PlacedLayer<Layer extends FilterLayer> {
  readonly layer: Layer;
  /** Its place in the manifest's `layers`. */
  readonly index: number;
  /** As the layer stack calls it; layers from other hands may lack one or share it. */
  readonly id: string;
  /** Like the id, but unique. */
  readonly listKey: string;
}

export interface PlacedMedia extends PlacedLayer<MediaLayer> {
  readonly name: string;
}

/** Manifests from other hands may hold anything in this place. */
export function listLayers(layers: FilterManifest['layers']): readonly FilterLayer[] {
  return asList(layers) as readonly FilterLayer[];
}

/** The layers that have a place in the frame, in drawing order. Disabled ones are left out. */
export function placedLayers({ layers, metadata }: Pick<FilterManifest, 'layers' | 'metadata'>) {
  const texts: PlacedLayer<TextLayer>[] = [];
  const media: PlacedMedia[] = [];
  const givenNames = asObject(metadata?.studioLayerNames);
  const knownIds = new Set<string>();
  const place = <Layer extends FilterLayer>(layer: Layer, index: number, prefix?: string) => {
    const id = layerId({ layer, index }, prefix);
    const listKey = knownIds.has(id) ? `${id}#${index}` : id;
    knownIds.add(id);
    return { layer, index, id, listKey };
  };
  listLayers(layers).forEach((layer, index) => {
    if (!isObject(layer) || layer.enabled === false) return;
    if (isTextLayer(layer)) texts.push(place(layer, index));
    else if (isMediaLayer(layer)) {
      const placed = place(layer, index, 'media_');
      const givenName = stringOr(givenNames[`layer:${placed.id}`]);
      media.push({ ...placed, name: givenName || mediaName(layer) || placed.id });
    }
  });
  return { texts, media };
}

export function isMediaLayer(layer: FilterLayer | undefined): layer is MediaLayer {
  return layer?.type === 'media';
}

export function isTextLayer(layer: FilterLayer | undefined): layer is TextLayer {
  return layer?.type === 'text';
}

function mediaName({ name, source }: MediaLayer): string {
  return stringOr(name) || fileStem(stringOr(source));
}

/** The text that the canvas shows: a bound text stands there by its parameter's name. */
export function textLabel({ text }: TextLayer): string {
  const words = stringOr(text);
  return parseParamBinding(words) || words || 'text';
}

export function mediaSelection({ id, name }: Pick<PlacedMedia, 'id' | 'name'>): ShellSelection {
  return { id: `layer:${id}`, name, kind: 'video', anchor: 'none', technicalName: id };
}

export function textSelection(layer: TextLayer, id: string): ShellSelection {
  const name = parseParamBinding(stringOr(layer.text)) || id;
  return { id: `layer:${id}`, name, kind: 'text', anchor: 'none', technicalName: id };
}
