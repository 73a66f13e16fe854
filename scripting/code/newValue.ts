/*
 * Adds a float parameter to a manifest in one of two forms, chosen by the manifest's default home
 * for parameters. The form without a 'metadata' home is bound to a layer, whose id comes from the
 * loosely typed layer list.
 */
import { asList, asObject, stringOr } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { addParameter } from '../../document/parameters/editParameters';
import { defaultParameterHome } from '../../document/parameters/parameterDeclaration';

/** A new value for apps to set; in an older beauty filter it drives a layer. */
export function addValue(manifest: FilterManifest, name: string): FilterManifest {
  if (defaultParameterHome(manifest) === 'metadata') {
    const range = { default: 0, min: 0, max: 1, step: 0.01 };
    return addParameter(manifest, { name, type: 'float', ...range });
  }
  // Ids come in layer order, so the first layer with a usable id gets the binding.
  const layerId = layerIdsOf(manifest)[0] ?? '';
  const binding = { layerId, property: 'opacity', min: 0, max: 1 };
  return addParameter(manifest, { name, type: 'float', ...binding });
}

/**
 * Entries without an id drop out and the rest keep their order: ids 'a', '', 'b' give ['a', 'b'].
 */
export function layerIdsOf({ layers }: FilterManifest): string[] {
  return asList(layers)
    .map((layer) => stringOr(asObject(layer).id))
    .filter((id) => id !== '');
}
