/*
 * Lists what the parts of a filter cost, one bar per row, or a sentence when there is nothing to
 * measure. The first row's weight is handed down as the common scale, so the bars can be compared
 * with each other.
 */
import styles from './LayerCosts.module.css';
import type { CostKind, CostRow } from './layerCostRows';
import { PerformanceSection } from './PerformanceSection';
import { ShareBar } from './ShareBar';

/**
 * The record type demands an entry for each kind, so a new `CostKind` fails to compile until it
 * has a label here and a colour below.
 */
const costKindLabels: Readonly<Record<CostKind, string>> = {
  shader: 'Shader pass',
  model: '3D model',
  texture: 'Texture',
  beauty: 'Beauty',
  background: 'Background',
};

const costKindColours: Readonly<Record<CostKind, string>> = {
  shader: 'var(--accent)',
  model: 'var(--accent)',
  texture: 'var(--t-colour)',
  beauty: 'var(--t-beauty)',
  background: 'var(--t-bg)',
};

export function LayerCosts({ rows }: { readonly rows: readonly CostRow[] }) {
  // Relies on the rows arriving heaviest first; they are not sorted here. With weights 8, 4 and 2
  // the bars all get the scale 8, but in another order some weight would exceed its scale. The 0
  // for an empty list reaches no bar.
  const heaviest = rows[0]?.weight ?? 0;
  return (
    <PerformanceSection
      title="By layer"
      note="what each authored piece contributes · heaviest first"
    >
      {rows.length === 0 ? (
        <p className={styles.empty}>
          This filter has no shaders, models, textures or beauty to measure.
        </p>
      ) : (
        <ul className={styles.list}>
          {rows.map((row) => (
            <LayerCostBar key={row.id} row={row} heaviest={heaviest} />
          ))}
        </ul>
      )}
    </PerformanceSection>
  );
}

interface LayerCostBarProps {
  readonly row: CostRow;
  readonly heaviest: number;
}

/**
 * The dot and the bar share the colour of the row's kind. Label, summary and details repeat their
 * text as a tooltip.
 */
function LayerCostBar({ row, heaviest }: LayerCostBarProps) {
  const { kind, label, summary, weight } = row;
  const colour = costKindColours[kind];
  const details = row.details.join(' · ');
  return (
    <li className={styles.row}>
      <span aria-hidden className={styles.dot} style={{ background: colour }} />
      <span className={styles.label} title={label}>
        {label}
      </span>
      <span className={styles.kind}>{costKindLabels[kind]}</span>
      <span className={styles.summary} title={summary}>
        {summary}
      </span>
      <span className={styles.details} title={details}>
        {details}
      </span>
      <span className={styles.bar}>
        <ShareBar value={weight} scale={heaviest} colour={colour} />
      </span>
    </li>
  );
}
