/*
 * Sums up an import as four figures: weight, shapes, animation and spring bones. It keeps no
 * state: the counts come from the inspection, the options say whether shapes and animation stay,
 * and the size arrives already measured, still pending or failed. Two helpers turn these into a
 * value with a note, which is spread onto each stat. A warning that removal is final follows as
 * soon as shapes or animation are left out.
 */
import { pluralize } from '../../base/pluralize';
import { formatBytes } from '../../document/packageSize/formatBytes';
import type { ModelInspection } from '../../gltf/inspectGlbModel';
import type { ModelImportOptions } from '../../import/assets/modelImportRequests';
import { ResultStat, ResultStats } from '../../ui/modal/ResultStat';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import styles from './ModelImportDialog.module.css';
import type { ImportSize } from './useImportSizes';

interface ImportResultProps {
  readonly inspection: ModelInspection;
  readonly options: ModelImportOptions;
  /**
   * Undefined means still being measured and null means it failed, so the two must not be merged
   * into one falsy check.
   */
  readonly size: ImportSize;
  readonly fileSize: number | undefined;
}

/** What the choices come to. */
export function ImportResult({ inspection, options, size, fileSize }: ImportResultProps) {
  const { morphCount, namedMorphCount, animationCount, springChains } = inspection;
  const { includeAnimation, includeBlendshapes } = options;
  return (
    <section className={styles.result}>
      <SectionLabel>Result</SectionLabel>
      <ResultStats>
        <ResultStat label="Imports" {...describeSize(size, fileSize)} />
        <ResultStat
          label="Shapes"
          {...describePart(morphCount, includeBlendshapes, {
            kept: `${namedMorphCount} named`,
            dropped: `${morphCount} dropped`,
          })}
        />
        <ResultStat
          label="Animation"
          {...describePart(animationCount, includeAnimation, {
            kept: pluralize(animationCount, 'clip'),
            dropped: `${pluralize(animationCount, 'clip')} dropped`,
          })}
        />
        <ResultStat
          label="Spring bones"
          value={springChains > 0 ? `${springChains}` : 'none'}
          note={springChains > 0 ? pluralize(springChains, 'chain') : 'none detected'}
        />
      </ResultStats>
      {!(includeAnimation && includeBlendshapes) && (
        <p className={styles.caption}>
          Removing rewrites the model. What comes out is gone from the project and from the export,
          and adding the file again is the only way back.
        </p>
      )}
    </section>
  );
}

/**
 * Pending is tested before failure, so a size that has yet to come reads as measuring even when
 * the file's own size is unknown.
 */
function describeSize(size: ImportSize, fileSize: number | undefined) {
  if (size === undefined) return { value: '—', note: 'measuring' };
  if (size === null || fileSize === undefined) return { value: '—', note: 'could not measure' };
  // Rewriting can also leave a file as large as before or larger. With 1000 bytes in and 1200 out,
  // this is -200, and the note says the whole file instead of a negative saving.
  const saved = fileSize - size;
  return {
    value: formatBytes(size),
    note: saved > 0 ? `${formatBytes(saved)} smaller` : 'the whole file',
  };
}

/**
 * The caller words both notes beforehand, and this picks one of them.
 */
function describePart(
  count: number,
  isKept: boolean,
  notes: { readonly kept: string; readonly dropped: string },
) {
  // Zero is settled before the choice is looked at, so a model without clips reads as none, not as
  // 0 kept or as removed.
  if (count === 0) return { value: 'none', note: 'nothing to keep' };
  return isKept
    ? { value: `${count}`, note: notes.kept }
    : { value: 'removed', note: notes.dropped };
}
