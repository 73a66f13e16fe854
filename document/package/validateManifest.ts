/*
 * Checks that a manifest has its basic members and that each asset entry has what its type needs.
 * Problems are gathered as messages rather than thrown, so one call reports them all.
 */
import { asObject } from '../../base/json';
import type { FilterManifest } from '../filterManifest';

export interface ManifestCheck {
  readonly valid: boolean;
  readonly errors: readonly string[];
}

/** A quick structural check; the export rules say far more. */
export function validateManifest(manifest: FilterManifest): ManifestCheck {
  const errors: string[] = [];
  if (!manifest.schemaVersion) errors.push('Missing schemaVersion');
  if (!manifest.name) errors.push('Missing name');
  if (!hasPasses(manifest)) errors.push('Missing or empty filter chain');
  for (const [key, entry] of Object.entries(asObject(manifest.assets))) {
    errors.push(...entryErrors(key, asObject(entry)));
  }
  return { valid: errors.length === 0, errors };
}

function hasPasses(manifest: FilterManifest): boolean {
  const { passes } = asObject(manifest.chain);
  return Array.isArray(passes) && passes.length > 0;
}

function* entryErrors(key: string, entry: Readonly<Record<string, unknown>>): Generator<string> {
  // A sequence is named by its folder and needs no `file`; other types do.
  if (entry.type === 'sequence') {
    if (!entry.folder) yield `Sequence asset '${key}' missing folder path`;
    // Negated so that NaN fails too: a missing count becomes NaN and is reported, while "12"
    // passes.
    if (!(Number(entry.frameCount) > 0)) yield `Sequence asset '${key}' has invalid frame count`;
  } else if (!entry.file) {
    yield `Asset '${key}' missing file path`;
  }
  if (entry.type !== 'model3d') return;
  for (const member of ['position', 'rotation']) {
    const value = entry[member];
    // Both members may be absent, but null or a list of two is reported; the elements themselves
    // aren't looked at.
    if (value !== undefined && !(Array.isArray(value) && value.length === 3)) {
      yield `Asset '${key}' has invalid ${member} array`;
    }
  }
}
