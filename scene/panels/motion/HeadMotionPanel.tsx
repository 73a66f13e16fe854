/*
 * Renders the controls of the simulated head movement and prints the pose they lead to. The panel
 * holds no state of its own: it shows what the motion preview store holds and hands a changed
 * value to one of the store's setters, and the store's change renders it again. Nothing here moves
 * the progress on by itself; that is the work of the store's advance.
 */
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { ControlSlider } from '../../../ui/controls/ControlSlider';
import { Field } from '../../../ui/controls/Field';
import { Select } from '../../../ui/controls/Select';
import styles from './HeadMotionPanel.module.css';
import { headMotionPresets } from './headMotion';
import { currentHeadMotion, useMotionPreviewStore } from './motionPreviewStore';

/**
 * Built once when the module loads, since the preset list is constant; the id becomes the value
 * that setPreset receives.
 */
const presetOptions = headMotionPresets.map(({ id, label }) => ({ value: id, label }));

/** Moves the reference head, to see what a filter's models do on it. */
export function HeadMotionPanel() {
  // Called without a selector, so a change to any member of the store renders the panel again. The
  // readout depends on this, because currentHeadMotion subscribes to nothing.
  const motion = useMotionPreviewStore();
  const { enabled, playing, preset } = motion;
  // Reads the store a second time, outside React's subscription. With the simulation off this is
  // the rest pose, so the readout shows zeros whatever the sliders say.
  const { rotation, position } = currentHeadMotion();
  // Fixed decimals keep the text from jumping in length: [0, 12, 0] with one decimal reads "[0.0,
  // 12.0, 0.0]".
  const readout = (values: readonly number[], decimals: number) =>
    `[${values.map((value) => value.toFixed(decimals)).join(', ')}]`;
  return (
    <div className={styles.panel}>
      <Checkbox
        label="Simulate head movement in viewport"
        checked={enabled}
        onChange={motion.setEnabled}
      />
      <div className={styles.buttons}>
        <Button variant={playing ? 'secondary' : 'primary'} onClick={motion.togglePlay}>
          {playing ? 'Pause' : 'Play'}
        </Button>
        <Button onClick={motion.reset}>Reset</Button>
      </div>
      <Field
        label="Motion preset"
        hint={headMotionPresets.find(({ id }) => id === preset)?.description}
      >
        <Select
          disabled={!enabled}
          value={preset}
          options={presetOptions}
          onChange={motion.setPreset}
        />
      </Field>
      <ControlSlider
        label="Rotation amplitude (°)"
        {...{ min: 0, max: 35, step: 0.5 }}
        disabled={!enabled}
        value={motion.amplitude}
        onChange={motion.setAmplitude}
      />
      <ControlSlider
        label="Translation sway (cm)"
        {...{ min: 0, max: 4, step: 0.1 }}
        disabled={!enabled}
        value={motion.sway}
        onChange={motion.setSway}
      />
      <ControlSlider
        label="Speed (cycles/sec)"
        {...{ min: 0.1, max: 2, step: 0.05 }}
        disabled={!enabled}
        value={motion.speed}
        onChange={motion.setSpeed}
      />
      <ControlSlider
        label="Playback progress"
        {...{ min: 0, max: 1, step: 0.01 }}
        disabled={!enabled}
        value={motion.progress}
        onChange={motion.setProgress}
      />
      <p className={styles.readout}>
        Rotation: {readout(rotation, 1)}
        <br />
        Offset (cm): {readout(position, 2)}
      </p>
    </div>
  );
}
