/*
 * Shows the settings of a trigger that fires on a gesture: the gesture and its eye, what happens
 * on firing, the timing and the debounce. The component holds no state. Every control reads from
 * the shown settings and reports a patch with the one setting it edits, and the new value arrives
 * with the next render. Which fields, hints and warnings appear depends on the combination of
 * gesture, mode and signal.
 */
import { Field } from '../../../ui/controls/Field';
import { Select, type SelectOption } from '../../../ui/controls/Select';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import type {
  TriggerEye,
  TriggerGesture,
  TriggerMode,
  TriggerSettings,
} from '../faceSignalTrigger';
import { isBlinkSignal } from '../signals';
import { MillisecondsField } from './MillisecondsField';
import { WarningNote } from './Notes';
import { ShareSlider } from './ShareSlider';
import type { TriggerSettingsProps } from './settingsProps';

interface EventSettingsProps extends TriggerSettingsProps {
  /**
   * Names what the trigger drives, for the hints of Attack and Release.
   */
  readonly target: string;
}

/**
 * The values must match the members of TriggerGesture exactly. The change handler casts the picked
 * text to that type, so the compiler does not notice a misspelt value here. The eye and mode lists
 * below depend on the same kind of cast.
 */
const gestureOptions: readonly SelectOption[] = [
  { value: 'wink', label: 'Wink — never involuntary (recommended)' },
  { value: 'longBlink', label: 'Long blink — held past hold time (recommended)' },
  { value: 'doubleBlink', label: 'Double blink — two quick blinks in a window' },
  { value: 'raw', label: 'Raw — fires on natural blinks, not recommended' },
];

const eyeOptions: readonly SelectOption[] = [
  { value: 'either', label: 'Either eye' },
  { value: 'left', label: 'Left only' },
  { value: 'right', label: 'Right only' },
];

/**
 * The mode also changes the meaning of other fields: pingPong turns Hold into a dwell, and
 * momentary gets a hint when paired with doubleBlink.
 */
const modeOptions: readonly SelectOption[] = [
  { value: 'toggle', label: 'Toggle — flip on / off' },
  { value: 'momentary', label: 'Momentary — on while held' },
  { value: 'oneShot', label: 'One shot — play in and stay' },
  { value: 'pingPong', label: 'Ping-pong — in, hold, back out' },
];

/** Natural blinks keep the eyes closed for 100 to 150 ms. */
const shortestDeliberateHoldMs = 250;

export function EventSettings(props: EventSettingsProps) {
  const { shown, report } = props;
  // Changing the gesture reports the gesture alone. Fields that disappear with it, such as the eye
  // of a wink, keep their stored value and show it again when the gesture returns. The signal is
  // read only to decide on the raw warning, which needs a blink signal; raw on jawOpen, say, is no
  // reason to warn.
  const { gesture, signal, eye, mode } = shown;
  return (
    <>
      <Field label="Gesture" layout="stacked">
        <Select
          value={gesture}
          onChange={(value) => report({ gesture: value as TriggerGesture })}
          options={gestureOptions}
        />
      </Field>
      {gesture === 'raw' && isBlinkSignal(signal) && (
        <WarningNote>
          <span>
            <b>Raw fires on involuntary blinks.</b> People blink 15-20 times a minute without
            meaning to, so this will fire roughly every 3-4 seconds on its own and the effect will
            read as broken rather than magic. Use Wink or Long blink unless the signal is something
            nobody does by accident.
          </span>
        </WarningNote>
      )}
      {gesture === 'wink' && (
        <Field
          label="Eye"
          layout="stacked"
          hint={
            eye === 'either'
              ? undefined
              : 'Left/right are LANDMARK sides, and the Android preview is mirrored — the eye the user sees closing is the opposite one. Confirm on device before shipping a single-eye wink.'
          }
        >
          <Select
            value={eye}
            onChange={(value) => report({ eye: value as TriggerEye })}
            options={eyeOptions}
          />
        </Field>
      )}
      <Field
        label="On fire"
        layout="stacked"
        hint={
          mode === 'momentary' && gesture === 'doubleBlink'
            ? 'A double blink is an instant, not a pose, so the runtime degrades Momentary to Toggle for this pair (material_trigger)'
            : undefined
        }
      >
        <Select
          value={mode}
          onChange={(value) => report({ mode: value as TriggerMode })}
          options={modeOptions}
        />
      </Field>
      <Timing {...props} />
      <Debounce {...props} />
    </>
  );
}

/**
 * Picks the meaning of Hold for the current pair. The order matters: a longBlink with pingPong
 * gets the long blink text, because the first check returns before the mode is looked at. A wink
 * with pingPong gets the dwell text, and a wink with toggle the general one.
 */
function holdHint({ gesture, mode }: TriggerSettings): string {
  if (gesture === 'longBlink') return 'how long the blink must be held to count';
  if (mode === 'pingPong') return 'dwell at full before reversing';
  return 'min hold to fire, and the ping-pong dwell';
}

/**
 * Renders the four durations that every gesture has. The warning on short holds is limited to
 * longBlink, since only there does the hold tell a deliberate blink from a natural one. The limit
 * itself passes: 249 ms warns, 250 ms does not.
 */
function Timing({ shown, target, report }: EventSettingsProps) {
  return (
    <>
      <SectionLabel>Timing</SectionLabel>
      <MillisecondsField
        label="Attack"
        hint={`time to reach full ${target}`}
        value={shown.attackMs}
        onChange={(attackMs) => report({ attackMs })}
      />
      <MillisecondsField
        label="Release"
        hint={`time to fall back to zero ${target}`}
        value={shown.releaseMs}
        onChange={(releaseMs) => report({ releaseMs })}
      />
      <MillisecondsField
        label="Hold"
        hint={holdHint(shown)}
        value={shown.holdMs}
        onChange={(holdMs) => report({ holdMs })}
      />
      <MillisecondsField
        label="Delay"
        hint="wait before the transition starts — stagger several assets off one gesture"
        value={shown.delayMs}
        onChange={(delayMs) => report({ delayMs })}
      />
      {shown.gesture === 'longBlink' && shown.holdMs < shortestDeliberateHoldMs && (
        <WarningNote>
          A hold under ~250 ms does not separate a deliberate long blink from a natural one (100-150
          ms closed). 400 ms is the tested default.
        </WarningNote>
      )}
    </>
  );
}

/**
 * Renders the two thresholds and the refractory time, and for doubleBlink also the window and the
 * longest blink. Those last two keep their stored values while another gesture hides them.
 */
function Debounce({ shown, report }: EventSettingsProps) {
  // The sliders are independent, so neither pushes the other along and an inverted pair can be
  // entered. Equality warns as well: on 0.5 with off 0.5 shows the note, off 0.49 does not,
  // because a gap is what keeps a resting signal from flickering.
  const { onThreshold, offThreshold } = shown;
  return (
    <>
      <SectionLabel>Debounce</SectionLabel>
      <ShareSlider
        label="On threshold"
        value={onThreshold}
        onChange={(value) => report({ onThreshold: value })}
      />
      <ShareSlider
        label="Off threshold"
        value={offThreshold}
        onChange={(value) => report({ offThreshold: value })}
      />
      {offThreshold >= onThreshold && (
        <WarningNote>
          Off threshold must sit below on threshold. Equal values are a single threshold, which
          chatters whenever the signal rests near it — the Schmitt gap is the whole point. The SDK
          rewrites an inverted pair to on-0.15 at load, so what ships will not be what you set here.
        </WarningNote>
      )}
      <MillisecondsField
        label="Refractory"
        hint="ignore re-triggers after firing — stops one messy gesture firing three times"
        value={shown.refractoryMs}
        onChange={(refractoryMs) => report({ refractoryMs })}
      />
      {shown.gesture === 'doubleBlink' && (
        <>
          <MillisecondsField
            label="Window"
            hint="both blinks must land inside this"
            value={shown.windowMs}
            onChange={(windowMs) => report({ windowMs })}
          />
          <MillisecondsField
            label="Max blink"
            hint="each blink must be shorter than this to count"
            value={shown.maxBlinkMs}
            onChange={(maxBlinkMs) => report({ maxBlinkMs })}
          />
        </>
      )}
    </>
  );
}
