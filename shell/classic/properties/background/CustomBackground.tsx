/*
 * Edits the text of a background shader and lists what the linter finds in it. The template
 * button, the file import and typing all end in one setter, which stores the text through
 * writeSegmentation; the full-frame checkbox patches only its own field. No draft is held here:
 * the text area shows what customBackdropShader reads from the config prop, and the same text goes
 * to the findings below it.
 */
import { useDeferredValue, useMemo } from 'react';
import {
  type BackgroundSegmentationConfig,
  customBackdropShader,
  gradedShader,
} from '../../../../document/manifest/backdrop';
import { Button } from '../../../../ui/controls/Button';
import { Checkbox } from '../../../../ui/controls/Checkbox';
import { lintBackgroundShader, starterBackgroundShader } from '../../shader/lintBackgroundShader';
import styles from '../section.module.css';
import { TextFileButton } from '../TextFileButton';
import { BackgroundPreset } from './BackgroundPreset';
import { writeSegmentation } from './segmentation';

/** A background shader of the author's own, written by hand or by the preset. */
export function CustomBackground({ config }: { readonly config: BackgroundSegmentationConfig }) {
  const shader = customBackdropShader(config);
  // Any other text is no longer the combination that a grade was generated into.
  const setShader = (customShader: string) =>
    writeSegmentation({ customShader, lutCombine: customShader === gradedShader(config) });
  return (
    <>
      <BackgroundPreset config={config} />
      <div className={styles.row}>
        <span className={styles.caption}>Background Shader</span>
        <Button onClick={() => setShader(starterBackgroundShader)}>Load template</Button>
        <TextFileButton
          label="Import file: Background Shader"
          accept=".glsl,.frag,.fs,.txt"
          onText={setShader}
        />
      </div>
      <Checkbox
        label="Full-frame — run the shader on the whole image (face included); keeps the real background (no black-out)"
        checked={config.fullFrame === true}
        onChange={(fullFrame) => writeSegmentation({ fullFrame })}
      />
      <textarea
        aria-label="Background Shader"
        rows={12}
        spellCheck={false}
        className={styles.code}
        placeholder="Click 'Load template' to start from a working example…"
        value={shader}
        onChange={(event) => setShader(event.target.value)}
      />
      <p className={styles.note}>
        Provided each frame: <code>inputImageTexture</code>, <code>segmentationMask</code>{' '}
        (r=person), <code>u_hasSegmentationMask</code>, <code>iTime</code>, <code>iResolution</code>
        . Output <code>fragColor</code>. Real preview shows only on a device (Run).
      </p>
      <Findings shader={shader} />
    </>
  );
}

function Findings({ shader }: { readonly shader: string }) {
  // Linting works on a deferred copy, so typing stays responsive and the findings may trail the
  // text by a render.
  const checked = useDeferredValue(shader);
  const { errors, warnings } = useMemo(() => lintBackgroundShader(checked), [checked]);
  // Blank text gets neither findings nor the all-clear, which would otherwise appear if the linter
  // returned nothing for it.
  if (checked.trim() === '') return null;
  if (errors.length + warnings.length === 0) {
    return <p className={styles.good}>✓ No issues detected — test on a device with Run.</p>;
  }
  // Errors come before warnings. The message itself is the list key, so messages within one list
  // need to differ.
  return (
    <ul className={styles.stack}>
      {errors.map((error) => (
        <li key={error} className={styles.error}>
          ⛔ {error}
        </li>
      ))}
      {warnings.map((warning) => (
        <li key={warning} className={styles.warning}>
          ⚠️ {warning}
        </li>
      ))}
    </ul>
  );
}
