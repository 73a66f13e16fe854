/*
 * Shows the brush's tip and lets the user import another or go back to the built-in one. The
 * choice lives in the mask editor as `brush.tipId`, where null means the built-in round tip; only
 * the import error is kept locally.
 */
import { useState } from 'react';
import { Button } from '../../../ui/controls/Button';
import { Field } from '../../../ui/controls/Field';
import { loadBrushTip } from '../../mask/brushTips';
import { useMaskEditor } from '../../mask/maskEditor';
import styles from './MaskInspector.module.css';
import { PictureImport } from './PictureImport';

export function TipField() {
  const tipId = useMaskEditor(({ brush }) => brush.tipId);
  const { setBrush } = useMaskEditor.getState();
  const [error, setError] = useState<string>();
  // `PictureImport` also passes a MIME type, which is left out here. It clears the old error
  // before the call and sets one if this returns false.
  const load = async (name: string, bytes: Uint8Array) => {
    const isTip = await loadBrushTip(name, bytes);
    // The file name becomes the tip's id, and only after the tip has loaded, so a failed import
    // leaves the current tip in use.
    if (isTip) setBrush({ tipId: name });
    return isTip;
  };
  return (
    <>
      <Field label="Tip" error={error}>
        <div className={styles.picture}>
          <span aria-hidden className={styles.swatch} />
          <span className={styles.pictureName} title={tipId ?? 'the built-in round tip'}>
            {tipId ?? 'built-in round'}
          </span>
          <PictureImport
            label="Import"
            accept=".png,.kpp,image/png"
            load={load}
            onError={setError}
          />
          {tipId && (
            <Button variant="quiet" onClick={() => setBrush({ tipId: null })}>
              Clear
            </Button>
          )}
        </div>
      </Field>
      <p className={styles.note}>
        PNG tips and .kpp brush files both import — a .kpp’s bitmap is read, its stored spacing and
        flow are not.
      </p>
    </>
  );
}
