/*
 * Runs a fixed list of rules over a manifest and its package's paths, then sorts the findings into
 * blockers and warnings. A manifest that is no object skips the rules and yields a single finding.
 * Otherwise one subject is built and handed to each rule in turn, so the order of the list decides
 * the order of findings within each severity. Warnings alone leave the result ok.
 */
import { isObject } from '../../base/json';
import type { ExportIssue, ExportValidationResult } from '../exportIssue';
import type { FilterManifest } from '../filterManifest';
import { checkAssets } from './checkAssets';
import { checkAudioReferences } from './checkAudioReferences';
import { checkBeautyEffect } from './checkBeautyEffect';
import { checkChainPasses } from './checkChainPasses';
import { checkFaceMask } from './checkFaceMask';
import { checkGameScript } from './checkGameScript';
import { checkHandSurface } from './checkHandSurface';
import { checkManifestBasics } from './checkManifestBasics';
import { checkMediaLayers } from './checkMediaLayers';
import { checkReflectionEnvironment } from './checkReflectionEnvironment';
import { checkSequences } from './checkSequences';
import { checkTextLayers } from './checkTextLayers';
import { type ExportRule, exportSubject } from './exportSubject';
import { blocker } from './finding';

export interface ExportValidationOptions {
  /** Whether to warn of files that are found by their bare name only; on unless false. */
  readonly reportFragileResolution?: boolean;
}

/** In the order in which authors read the findings. */
const exportRules: readonly ExportRule[] = [
  checkManifestBasics,
  checkAssets,
  checkSequences,
  checkFaceMask,
  checkHandSurface,
  checkChainPasses,
  checkAudioReferences,
  checkMediaLayers,
  checkTextLayers,
  checkBeautyEffect,
  checkGameScript,
  checkReflectionEnvironment,
];

/** Checks a built manifest against the files of its package, by what the engine does with them. */
export function validateExport(
  manifest: FilterManifest | null | undefined,
  packagePaths: Iterable<string>,
  { reportFragileResolution = true }: ExportValidationOptions = {},
): ExportValidationResult {
  if (!isObject(manifest)) return verdict([noManifest]);
  const subject = exportSubject(manifest, packagePaths, reportFragileResolution);
  // Spreading lets a rule return any iterable, a generator included, and runs it to its end. A
  // rule that throws ends the whole validation without a verdict.
  return verdict(exportRules.flatMap((check) => [...check(subject)]));
}

/**
 * One shared object goes into each result for a missing manifest, so callers must not change it.
 */
const noManifest = blocker(
  'manifest.name.missing',
  { target: 'manifest', pointer: '' },
  'There is no manifest to export. Open or create a project first.',
);

function verdict(issues: readonly ExportIssue[]): ExportValidationResult {
  const blockers = issues.filter(({ severity }) => severity === 'blocker');
  const warnings = issues.filter(({ severity }) => severity === 'warning');
  // Blockers move ahead while each group keeps its order: warning A, blocker B, warning C become
  // B, A, C.
  return { ok: blockers.length === 0, blockers, warnings, issues: [...blockers, ...warnings] };
}
