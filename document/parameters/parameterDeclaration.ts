import { asList, asObject, isObject, type JsonObject } from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../filterManifest';
import { joinPointer } from '../manifest/pointer';

/** A named value that an app, or the filter's own script, sets while the filter runs. */
export interface ParameterDeclaration extends JsonObject {
  /** What the engine binds by: shaders, texts and scripts use the same name. */
  readonly name: string;
  readonly type: string;
  readonly default?: unknown;
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  readonly displayName?: string;
  /** In the legacy home: the layer whose property the value drives. */
  readonly layerId?: string;
  readonly property?: string;
}

/** `metadata.parameters`, or the top-level `parameters` of older beauty filters. */
export type ParameterHome = 'metadata' | 'legacy';

export interface DeclaredParameter {
  readonly decl: ParameterDeclaration;
  readonly home: ParameterHome;
  readonly index: number;
  readonly pointer: ManifestPointer;
}

const homePointers: Readonly<Record<ParameterHome, ManifestPointer>> = {
  metadata: '/metadata/parameters',
  legacy: '/parameters',
};

export function parameterDeclsOf(
  manifest: FilterManifest,
  home: ParameterHome,
): ParameterDeclaration[] {
  const holder = home === 'legacy' ? manifest : asObject(manifest.metadata);
  return asList(holder.parameters).filter(isObject) as ParameterDeclaration[];
}

/** Every declaration with a name; those of the legacy home come last. */
export function listParameterDecls(manifest: FilterManifest): DeclaredParameter[] {
  return (['metadata', 'legacy'] as const).flatMap((home) =>
    parameterDeclsOf(manifest, home)
      .map((decl, index) => ({
        decl,
        home,
        index,
        pointer: joinPointer(homePointers[home], index),
      }))
      .filter(({ decl }) => typeof decl.name === 'string' && decl.name !== ''),
  );
}

/** Tells apart declarations that share a name. */
export type ParameterPlace = Pick<DeclaredParameter, 'pointer'>;

/** The first declaration of the name, or the one at the given place. */
export function findParameterDecl(
  manifest: FilterManifest,
  name: string,
  place?: ParameterPlace,
): DeclaredParameter | undefined {
  return listParameterDecls(manifest).find(
    ({ decl, pointer }) => decl.name === name && (!place || pointer === place.pointer),
  );
}

export function isValidParameterName(name: string): boolean {
  return /^[A-Za-z_][A-Za-z0-9_]*$/.test(name);
}

/** Where a new declaration goes. */
export function defaultParameterHome(manifest: FilterManifest): ParameterHome {
  const hasOnlyLegacy =
    parameterDeclsOf(manifest, 'legacy').length > 0 &&
    parameterDeclsOf(manifest, 'metadata').length === 0;
  return manifest.type === 'beauty_effect' || hasOnlyLegacy ? 'legacy' : 'metadata';
}

/** The base itself while it is free, else the next of value2, value3, … */
export function uniqueParameterName(manifest: FilterManifest, base = 'value'): string {
  const taken = new Set(listParameterDecls(manifest).map(({ decl }) => decl.name));
  if (!taken.has(base)) return base;
  for (let number = 2; number < 500; number += 1) {
    if (!taken.has(`${base}${number}`)) return `${base}${number}`;
  }
  return `${base}${Date.now()}`;
}
