/*
 * Sums up the built texture in one card: whether it exists, whether it still matches the layers,
 * its resolution, its size in bytes and its age. The button starts a rebuild marked as asked for,
 * and the store's rebuild phase then comes back as the button's working state.
 */
import { Button } from '../../ui/controls/Button';
import { useMaskEditor } from '../mask/maskEditor';
import { isBuildFailed } from '../mask/maskEditorState';
import styles from './inspector/MaskInspector.module.css';
import { MaskCheckIcon } from './maskIcons';
import { formatBuiltAge, formatMaskBytes } from './maskLabels';

/** The one texture that is built from all layers. */
export function MaskRuntimeTextureCard() {
  // Empty until a first build, which gives "Not built yet" and hides the age. The age is reckoned
  // at render time, so its text moves on when the card renders again.
  const built = useMaskEditor((editor) => editor.built);
  // A failed build counts as out of date too, so the check mark can't stand beside a texture that
  // the last attempt failed to renew.
  const isOutdated = useMaskEditor((editor) => editor.isOutdated || isBuildFailed(editor));
  const isRunning = useMaskEditor(({ rebuild }) => rebuild.phase === 'running');
  return (
    <section aria-label="Runtime texture" className={styles.card}>
      <p className={styles.strong}>
        {built ? (
          <>
            {!isOutdated && <MaskCheckIcon className={styles.good} />}{' '}
            {isOutdated ? 'Out of date' : 'Up to date'} — {built.resolution}² ·{' '}
            {formatMaskBytes(built.png.byteLength)}
          </>
        ) : (
          'Not built yet'
        )}
      </p>
      <p className={styles.note}>
        Studio keeps your editable mask layers in the project and builds one runtime texture from
        them, for the preview and for export. Nothing you paint is thrown away.
      </p>
      <div className={styles.buttons}>
        <Button
          working={isRunning}
          onClick={() => void useMaskEditor.getState().runRebuild({ isAsked: true })}
        >
          {isRunning ? 'Rebuilding' : 'Rebuild it'}
        </Button>
        {built?.at && (
          <span className={styles.note}>rebuilt {formatBuiltAge(built.at, Date.now())}</span>
        )}
      </div>
    </section>
  );
}
