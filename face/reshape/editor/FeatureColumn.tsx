/*
 * Lists the reshape features as numbered cards and lets the user add one. It subscribes to the
 * asset and the active feature's id, and passes both down, so that the cards need no subscription
 * of their own.
 */
import { Button } from '../../../ui/controls/Button';
import { isReshape2dNeutral, type Reshape2dFeature } from '../reshape2dAsset';
import { activeReshapeFeature, useReshape2dEditor } from '../reshapeEditor';
import { FeatureCard } from './FeatureCard';
import styles from './FeatureColumn.module.css';

/** The features, each with its slider. */
export function FeatureColumn() {
  const asset = useReshape2dEditor((editor) => editor.asset);
  // Selecting the bare id keeps other changes to the editor, such as a new brush radius, from
  // rendering the list again.
  const activeId = useReshape2dEditor((editor) => activeReshapeFeature(editor)?.id);
  const { addFeature } = useReshape2dEditor.getState();
  return (
    <aside aria-label="Features" className={styles.column}>
      <header className={styles.header}>
        <h3 className={styles.title}>Features</h3>
        <Button onClick={() => addFeature()}>+ Add custom feature</Button>
      </header>
      {asset.features.length === 0 && (
        <p className={styles.note}>
          No features yet. Add one, then draw bloat / shrink / drag strokes on the template. Each
          feature becomes its own 0–100 slider.
        </p>
      )}
      <ol className={styles.list}>
        {asset.features.map((feature, index) => (
          <FeatureCard
            key={keyOf(asset.features, index)}
            feature={feature}
            number={index + 1}
            isActive={feature.id === activeId}
          />
        ))}
      </ol>
      {!isReshape2dNeutral(asset) && (
        <p className={styles.note}>
          The preview shows every feature combined at its current intensity.
        </p>
      )}
    </aside>
  );
}

/** A feature's card stays its own when others go. Ids from elsewhere may be there twice. */
function keyOf(features: readonly Reshape2dFeature[], index: number): string {
  // The number counts equal ids before this one: a, b, a give "a 0", "b 0" and "a 1". Removing b
  // leaves the other two keys as they were, which keys made from the index would not.
  const { id } = features[index]!;
  return `${id} ${features.slice(0, index).filter((other) => other.id === id).length}`;
}
