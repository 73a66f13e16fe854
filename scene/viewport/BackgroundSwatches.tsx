/*
 * Offers a button for each preset background and a colour field for a free choice, and writes
 * either to the viewport store. The button whose value equals the stored background is marked as
 * pressed. The field can show hex colours only, so for any other stored value it falls back to a
 * fixed grey.
 */
import { classNames } from '../../ui/controls/classNames';
import styles from './BackgroundSwatches.module.css';
import { VIEWPORT_BACKGROUNDS } from './backgrounds';
import { useViewportStore } from './viewportStore';

export function BackgroundSwatches({ className }: { readonly className?: string }) {
  const background = useViewportStore((view) => view.viewportBackground);
  // Only the background needs a subscription; the action is merely called.
  const { setViewportBackground } = useViewportStore.getState();
  return (
    <div className={classNames(styles.swatches, className)}>
      {VIEWPORT_BACKGROUNDS.map(({ label, value, swatch }) => (
        <button
          key={value}
          type="button"
          title={label}
          aria-label={label}
          aria-pressed={value === background}
          className={styles.swatch}
          style={{ background: swatch }}
          onClick={() => setViewportBackground(value)}
        />
      ))}
      <label title="Custom color" className={classNames(styles.swatch, styles.custom)}>
        <input
          type="color"
          aria-label="Custom color"
          value={background.startsWith('#') ? background : '#2b2b2b'}
          onChange={(event) => setViewportBackground(event.target.value)}
        />
      </label>
    </div>
  );
}
