/*
 * Shows a row of buttons that write the chosen view to the viewport store and mark the current one
 * as pressed. The camera isn't moved here; the controller inside the canvas watches the store and
 * does that.
 */
import { classNames } from '../../../ui/controls/classNames';
import { type AxisView, useViewportStore } from '../viewportStore';
import styles from './AxisViewButtons.module.css';

const buttons: readonly {
  /**
   * Also the React key, so it must be unique.
   */
  readonly label: string;
  /**
   * Null is the free orbit, and that button is pressed when the store holds no axis.
   */
  readonly view: AxisView | null;
  readonly title: string;
}[] = [
  { label: '+X', view: 'right', title: 'Right side (+X)' },
  { label: '−X', view: 'left', title: 'Left side (−X)' },
  { label: '+Y', view: 'top', title: 'Top (+Y)' },
  { label: '−Y', view: 'bottom', title: 'Bottom (−Y)' },
  { label: '+Z', view: 'front', title: 'Front (+Z)' },
  { label: '−Z', view: 'back', title: 'Back (−Z)' },
  { label: 'Free', view: null, title: 'Free orbit / fit to face' },
];

export function AxisViewButtons() {
  const axisView = useViewportStore((view) => view.axisView);
  // Read without subscribing; just a change of axisView renders the buttons again.
  const { setAxisView } = useViewportStore.getState();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out as a grid everywhere
    <div role="group" aria-label="Camera views" className={styles.buttons}>
      {buttons.map(({ label, view, title }) => (
        <button
          key={label}
          type="button"
          title={title}
          aria-pressed={view === axisView}
          className={classNames(styles.button, view === null && styles.wide)}
          onClick={() => setAxisView(view)}
        >
          {label}
        </button>
      ))}
    </div>
  );
}
