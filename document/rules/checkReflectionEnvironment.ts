/*
 * Yields blockers for a custom reflection environment: one for each named baked file that the
 * package lacks, then one when just one of the pair is named.
 */
import { asObject } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue } from '../exportIssue';
import type { ExportSubject } from './exportSubject';
import { blocker, isBlank, isName, jsonPointer } from './finding';

const bakedFiles = ['environmentDiffuseFile', 'environmentSpecularFile'] as const;

export function* checkReflectionEnvironment({
  manifest,
  files,
}: ExportSubject): Generator<ExportIssue> {
  const reflection = asObject(manifest.reflection);
  for (const member of bakedFiles) {
    const file = reflection[member];
    // Only the exact package path counts, so "d" is missing even when "assets/d" ships. Blank and
    // ill-typed members are passed over here.
    if (!isName(file) || files.paths.has(file)) continue;
    yield blocker(
      'reflection.environment.missing',
      { target: 'manifest', pointer: jsonPointer('reflection', member), file },
      prose`Custom HDR environment file "${file}" is not in the package. Re-import the HDR before
        exporting.`,
    );
  }
  const unset = bakedFiles.filter((member) => isBlank(reflection[member]));
  // Both blank means no custom environment, none blank means a full pair. An ill-typed value such
  // as 42 is not blank and so counts as set.
  if (unset.length !== 1) return;
  yield blocker(
    'reflection.environment.missing',
    { target: 'manifest', pointer: jsonPointer('reflection', ...unset) },
    prose`A custom HDR needs both its diffuse and specular baked files. Re-import the HDR before
      exporting.`,
  );
}
