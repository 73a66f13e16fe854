import type { ManifestPointer } from '../document/filterManifest';

/** In such an order that deleting one never shifts or removes the target of a later one. */
export function sortPointersForDeletion(pointers: readonly ManifestPointer[]): ManifestPointer[] {
  return [...new Set(pointers)].sort((a, b) => {
    const [some, others] = [a.split('/'), b.split('/')];
    const at = some.findIndex((segment, index) => segment !== others[index]);
    const [one, other] = [some[at], others[at]];
    // One leads to something inside the other.
    if (one === undefined || other === undefined) return others.length - some.length;
    const areIndices = /^\d+$/.test(one) && /^\d+$/.test(other);
    return areIndices ? Number(other) - Number(one) : one < other ? 1 : -1;
  });
}
