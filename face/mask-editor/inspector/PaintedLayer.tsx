/*
 * Tells the user which paint layer receives strokes, or that none does when the active layer is
 * missing or of another kind.
 */
import { findMaskLayer } from '../../mask/maskDocument';
import { useMaskEditor } from '../../mask/maskEditor';
import styles from './MaskInspector.module.css';

/** Names the layer that strokes land on. */
export function PaintedLayer({ doing }: { readonly doing: string }) {
  // The selector returns a string, so only a changed text causes a new render.
  const name = useMaskEditor(({ doc, activeLayerId }) => {
    const layer = findMaskLayer(doc, activeLayerId);
    return layer?.kind === 'paint' ? layer.name : 'nothing — pick a paint layer';
  });
  return (
    <p className={styles.note}>
      {doing} on {name}
    </p>
  );
}
