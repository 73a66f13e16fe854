/*
 * Shows the settings of a trigger that follows its signal continuously: the input range and the
 * smoothing. Each slider reports a patch with its own setting alone, and the values come back
 * through the shown settings.
 */
import { WarningNote } from './Notes';
import { ShareSlider } from './ShareSlider';
import type { TriggerSettingsProps } from './settingsProps';
import styles from './TriggerBindingEditor.module.css';

export function ContinuousSettings({ shown, report }: TriggerSettingsProps) {
  // The check includes equality: 0.5 and 0.5 bring up the warning, 0.49 and 0.5 do not.
  const { inputLo, inputHi, smoothing } = shown;
  return (
    <>
      <ShareSlider label="Input low" value={inputLo} onChange={(v) => report({ inputLo: v })} />
      <ShareSlider label="Input high" value={inputHi} onChange={(v) => report({ inputHi: v })} />
      {inputLo >= inputHi && (
        <WarningNote>
          Input low is not below input high — the mapping collapses to a hard on/off step, which is
          the exact behaviour continuous binding exists to avoid.
        </WarningNote>
      )}
      <div>
        <ShareSlider
          label="Smoothing"
          unit="s"
          value={smoothing}
          onChange={(v) => report({ smoothing: v })}
        />
        <p className={styles.hint}>
          One-pole low-pass. Blendshape scores are noisy frame to frame; 0 will jitter.
        </p>
      </div>
    </>
  );
}
