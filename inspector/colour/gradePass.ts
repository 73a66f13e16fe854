/*
 * Reads a chain pass as a colour grade and edits it. Both edits begin with readGradePass, which
 * finds the table input, parses the options out of the pass and tells whether its shader was
 * generated. Changing options rewrites a generated shader and leaves any other pass alone.
 * Changing the table repoints the input first, then goes through the same option change to bring
 * in the new layout.
 */
import { asList, asObject, nonEmptyStringOr, ownMember } from '../../base/json';
import type { ChainPass, FilterManifest, ManifestPointer } from '../../document/filterManifest';
import { setPassInputSource } from '../../document/manifest/chainPasses';
import { rewriteLutPass, tableLayout } from '../../document/manifest/lutPasses';
import { getAtPointer } from '../../document/manifest/pointer';
import { findProjectFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import {
  isGeneratedLutPass,
  type LutPassOptions,
  lutPassDefaults,
  parseLutPassOptions,
} from '../../shader/colour/lutPassShader';

export interface GradePass {
  readonly pass: ChainPass;
  /** The input that samples a colour table. */
  readonly input?: { readonly index: number; readonly key: string };
  readonly options: LutPassOptions;
  /** Only a shader that was generated from options can be made anew from others. */
  readonly isGenerated: boolean;
}

export function readGradePass(
  manifest: FilterManifest,
  pointer: ManifestPointer,
): GradePass | undefined {
  const pass = getAtPointer(manifest, pointer) as ChainPass | undefined;
  if (!pass) return undefined;
  const inputs = asList(pass.inputs).map(asObject);
  // The first input whose source is an asset of type lut wins; any later one is ignored.
  const index = inputs.findIndex(
    ({ source }) =>
      typeof source === 'string' && ownMember(ownMember(manifest.assets, source), 'type') === 'lut',
  );
  // With no match the index is -1, so the lookup gives undefined and the default sampler name is
  // used.
  const { source, uniformName } = inputs[index] ?? {};
  const samplerName = nonEmptyStringOr(uniformName, lutPassDefaults.samplerName);
  return {
    pass,
    ...(index >= 0 && { input: { index, key: source as string } }),
    options: parseLutPassOptions(pass, samplerName),
    isGenerated: isGeneratedLutPass(pass),
  };
}

export function changeGrade(
  manifest: FilterManifest,
  pointer: ManifestPointer,
  changes: Partial<LutPassOptions>,
): FilterManifest {
  const grade = readGradePass(manifest, pointer);
  // The changes are spread last, so they override the parsed options and the rest are kept.
  return grade?.isGenerated
    ? rewriteLutPass(manifest, pointer, { ...grade.options, ...changes })
    : manifest;
}

/** Samples another table, whose layout a generated shader must know. */
export function setGradeTable(
  manifest: FilterManifest,
  pointer: ManifestPointer,
  key: string,
  assets: readonly ProjectAsset[],
): FilterManifest {
  const grade = readGradePass(manifest, pointer);
  if (!grade?.input) return manifest;
  const repointed = setPassInputSource(manifest, pointer, grade.input.index, key);
  const table = findProjectFile(manifest, assets, key);
  // Works on the repointed manifest, or the new source would be lost. A table without a readable
  // layout gives no changes: going from a size of 17 to an empty file keeps 17, while a 256-pixel
  // image brings 32.
  return changeGrade(repointed, pointer, (table && tableLayout(table)) ?? {});
}
