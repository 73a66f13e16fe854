/*
 * Edits how a model's clip starts, repeats and how fast it runs. The form holds no state: every
 * edit lays a patch over the given config and hands the result to onChange, and the fields show it
 * once the parent passes it back in. Saving is a separate call that carries no data, so the parent
 * has to keep the latest config itself. Two edits touch more than one field: a speed is written
 * under both of its names, and a trigger also decides about autoplay.
 */
import type { JsonObject } from '../../../base/json';
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { ControlSlider } from '../../../ui/controls/ControlSlider';
import { Field } from '../../../ui/controls/Field';
import { NumberInput } from '../../../ui/controls/NumberInput';
import { Select } from '../../../ui/controls/Select';
import { TextInput } from '../../../ui/controls/TextInput';
import styles from './AnimationTriggerConfig.module.css';
import { formatSeconds } from './formatClock';
import type { AnimationClipInfo } from './playbackStore';

/** How a model's clip plays on device. */
export interface AnimationSettings extends JsonObject {
  /**
   * A clip's name; without one the form shows the default, the first clip.
   */
  readonly clip?: string;
  readonly trigger?: string;
  readonly type?: string;
  /**
   * Read before `speed`, which only fills in when this one is absent.
   */
  readonly playbackSpeed?: number;
  readonly speed?: number;
  /**
   * Absent counts as on; only false clears the box. The same holds for autoplay.
   */
  readonly loop?: boolean;
  readonly autoplay?: boolean;
}

interface AnimationTriggerConfigProps {
  readonly config: AnimationSettings;
  /**
   * The choice of clip appears only when there are at least two.
   */
  readonly availableClips?: readonly AnimationClipInfo[];
  readonly onChange: (config: AnimationSettings) => void;
  readonly onSave: () => void;
}

/** As far as the slider goes. */
const [slowest, fastest] = [0.1, 3];

/**
 * The config may hold a trigger that isn't listed here; the form then adds a text field for it.
 */
const triggers = [
  { value: '', label: 'None (Autoplay)' },
  { value: 'blink', label: 'Blink' },
  { value: 'mouthOpen', label: 'Mouth Open' },
  { value: 'tap', label: 'Tap/Touch' },
  { value: 'expression', label: 'Expression' },
  { value: 'timer', label: 'Timer' },
];

/**
 * Offered only while a trigger is set. Clearing the trigger hides the choice but leaves `type` in
 * the config.
 */
const behaviours = [
  { value: '', label: 'None' },
  { value: 'toggle_direction', label: 'Toggle Direction' },
];

/** The classic editor's form for how the filter plays a model's clip. */
export function AnimationTriggerConfig(props: AnimationTriggerConfigProps) {
  const { config, availableClips = [], onChange, onSave } = props;
  const { clip, trigger, type, loop, autoplay } = config;
  // With only speed: 2 this is 2; with playbackSpeed: 1.5 beside it, 1.5 wins. The next edit makes
  // both equal.
  const speed = config.playbackSpeed ?? config.speed ?? 1;
  // Starting from the whole config keeps the keys that this form doesn't know.
  const change = (patch: Partial<AnimationSettings>) => onChange({ ...config, ...patch });
  const setSpeed = (value: number) => change({ playbackSpeed: value, speed: value });
  // Choosing "tap" when there was no trigger sets autoplay to false. Going from "tap" to "blink"
  // keeps an autoplay of true, and turns an absent one into false. Removing the trigger sets it to
  // true, since nothing else would start the clip.
  const setTrigger = (chosen: string) => {
    // With its first trigger a clip waits for that one, though it has started by itself until now.
    change({ trigger: chosen, autoplay: chosen ? Boolean(trigger && autoplay) : true });
  };
  // True for a trigger such as "smile". Typing a listed name such as "tap" into the text field
  // makes this false, so the field goes away and the select shows the choice.
  const isCustom = Boolean(trigger) && !triggers.some(({ value }) => value === trigger);
  // The number field and the slider edit the same speed, but the field reaches 5 where the slider
  // ends at 3. The 1.0x mark is placed by the slider's range: (1 - 0.1) / (3 - 0.1) is about 31%
  // of its width.
  return (
    <div className={styles.form}>
      {availableClips.length > 1 && (
        <Field label="Animation Clip">
          <Select
            value={clip ?? ''}
            options={[
              { value: '', label: 'Default (First)' },
              ...availableClips.map(({ name, duration }) => ({
                value: name,
                label: `${name} (${formatSeconds(duration)})`,
              })),
            ]}
            onChange={(name) => change({ clip: name || undefined })}
          />
        </Field>
      )}
      <Checkbox
        label="Loop animation"
        checked={loop !== false}
        onChange={(isLooping) => change({ loop: isLooping })}
      />
      <Checkbox
        label={trigger ? 'Autoplay on load (disabled with trigger)' : 'Autoplay on load'}
        disabled={Boolean(trigger)}
        checked={autoplay !== false}
        onChange={(plays) => change({ autoplay: plays })}
      />
      <Field label="Trigger" hint="When to start animation playback">
        <Select value={trigger ?? ''} options={triggers} onChange={setTrigger} />
      </Field>
      {trigger && (
        <Field
          label="Behavior"
          hint={
            type === 'toggle_direction'
              ? 'Reverses playback direction on each trigger'
              : 'Animation behavior on trigger'
          }
        >
          <Select
            value={type ?? ''}
            options={behaviours}
            onChange={(behaviour) => change({ type: behaviour })}
          />
        </Field>
      )}
      <Field label="Speed">
        <NumberInput value={speed} step={0.1} min={0.1} max={5} onChange={setSpeed} />
      </Field>
      <ControlSlider
        label="Playback speed"
        value={speed}
        min={slowest}
        max={fastest}
        step={0.1}
        onChange={setSpeed}
      />
      <div className={styles.marks}>
        <span>0.1x</span>
        <span style={{ left: `${((1 - slowest) / (fastest - slowest)) * 100}%` }}>1.0x</span>
        <span>3.0x</span>
      </div>
      {isCustom && (
        <Field label="Custom Trigger">
          <TextInput
            value={trigger}
            placeholder="e.g., mouthOpen, smile"
            onChange={(event) => setTrigger(event.target.value)}
          />
        </Field>
      )}
      <Button onClick={onSave}>Save to Manifest</Button>
      <p className={styles.note}>
        <strong>Triggers:</strong> blink, mouthOpen, tap, expression, timer
        <br />
        <strong>Behaviors:</strong> toggle_direction (reverses playback on trigger)
      </p>
    </div>
  );
}
