/*
 * Adds, patches and removes parameter declarations, and can derive a new one from the uses of its
 * name. An edit reads the list of one home, builds a new list with normaliseParameter shaping what
 * is added or patched, and hands the whole list to writeParameterDecls. When there is nothing to
 * do, the manifest that was passed in comes back itself, so a caller can tell by identity.
 */
import { asObject } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { deleteAtPointer, merge } from '../manifest/pointer';
import { humanizeId } from '../stack/humanizeId';
import { normaliseParameter } from './normaliseParameter';
import {
  defaultParameterHome,
  findParameterDecl,
  isValidParameterName,
  type ParameterDeclaration,
  type ParameterHome,
  type ParameterPlace,
  parameterDeclsOf,
} from './parameterDeclaration';
import type { ParameterUseIndex } from './parameterUse';

/** Unchanged when the name can't be used or is taken. */
export function addParameter(
  manifest: FilterManifest,
  declaration: ParameterDeclaration,
  place: { readonly home?: ParameterHome; readonly index?: number } = {},
): FilterManifest {
  const { name } = declaration;
  // The lookup covers both homes, so a name in the legacy list also blocks a new one in the
  // metadata.
  if (!isValidParameterName(name) || findParameterDecl(manifest, name)) return manifest;
  const home = place.home ?? defaultParameterHome(manifest);
  const declarations = parameterDeclsOf(manifest, home);
  // toSpliced would count a negative index from the end, so it becomes 0; one past the end
  // appends.
  const index = Math.max(0, place.index ?? declarations.length);
  const added = normaliseParameter(declaration, home);
  return writeParameterDecls(manifest, home, declarations.toSpliced(index, 0, added));
}

/** Lays the patch over a declaration; its name stays, since only a safe rename may change it. */
export function updateParameter(
  manifest: FilterManifest,
  name: string,
  patch: Partial<ParameterDeclaration>,
  place?: ParameterPlace,
): FilterManifest {
  const found = findParameterDecl(manifest, name, place);
  if (!found) return manifest;
  const { decl, home, index } = found;
  const patched = merge(decl, { ...patch, name }) as ParameterDeclaration;
  const updated = normaliseParameter(patched, home, decl);
  // Members that hold undefined are left out of JSON text, so here they count as missing.
  if (JSON.stringify(updated) === JSON.stringify(decl)) return manifest;
  return writeParameterDecls(manifest, home, parameterDeclsOf(manifest, home).with(index, updated));
}

export function removeParameter(
  manifest: FilterManifest,
  name: string,
  place?: ParameterPlace,
): FilterManifest {
  const found = findParameterDecl(manifest, name, place);
  if (!found) return manifest;
  const { home, index } = found;
  // When both homes declare the name and no place is given, the metadata declaration goes and the
  // legacy one stays.
  return writeParameterDecls(manifest, home, parameterDeclsOf(manifest, home).toSpliced(index, 1));
}

/** An empty list takes the member away. */
export function writeParameterDecls(
  manifest: FilterManifest,
  home: ParameterHome,
  declarations: readonly ParameterDeclaration[],
): FilterManifest {
  if (home === 'metadata') {
    return { ...manifest, metadata: withParameters(asObject(manifest.metadata), declarations) };
  }
  return withParameters(manifest, declarations);
}

function withParameters<Holder extends FilterManifest>(
  holder: Holder,
  declarations: readonly ParameterDeclaration[],
): Holder {
  if (declarations.length > 0) return { ...holder, parameters: declarations };
  // A member that isn't an array was never a list of declarations, so it stays.
  return Array.isArray(holder.parameters) ? deleteAtPointer(holder, '/parameters') : holder;
}

/** Declares a name that the filter already uses, as its uses suggest. */
export function declareParameterFromUse(
  manifest: FilterManifest,
  name: string,
  { uses }: ParameterUseIndex,
): FilterManifest {
  // One text use settles the type even if a uniform has the same name; a name without uses becomes
  // a float.
  const isText = uses.get(name)?.some(({ kind }) => kind === 'text-layer' || kind === 'game-ui');
  const displayName = humanizeId(name);
  const declaration = isText
    ? { name, displayName, type: 'string', default: '' }
    : { name, displayName, type: 'float', default: 0, min: 0, max: 1, step: 0.01 };
  // The home is fixed because the legacy one would drop the default and the step.
  return addParameter(manifest, declaration, { home: 'metadata' });
}
