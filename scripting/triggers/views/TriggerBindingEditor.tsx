/*
 * Edits a single trigger: its binding, its signal and the settings that go with the binding. The
 * stored record is first read into a complete set of settings, and all controls show that set.
 * Their changes come back through one report function, which drops those that change nothing and
 * passes the rest to the owner as a patch. The binding decides what is mounted: none shows only
 * the choice itself, while the other two add the signal section and their own settings.
 */
import type { ReactNode } from 'react';
import { Button } from '../../../ui/controls/Button';
import { Field } from '../../../ui/controls/Field';
import { Select, type SelectOption } from '../../../ui/controls/Select';
import {
  type FaceSignalTrigger,
  readTriggerSettings,
  type TriggerBinding,
  type TriggerSettings,
} from '../faceSignalTrigger';
import {
  derivedToBlendshapeSignal,
  isBlendshapeSignal,
  isDerivedSignal,
  otherBlendshapeSignals,
  signalGroups,
  unfedSignalValues,
} from '../signals';
import { ContinuousSettings } from './ContinuousSettings';
import { useClipSignal } from './clipSignal';
import { EventSettings } from './EventSettings';
import { WarningNote } from './Notes';
import { SignalCostNotice } from './SignalCostNotice';
import { SignalRangePreview } from './SignalRangePreview';
import type { TriggerSettingsProps } from './settingsProps';
import styles from './TriggerBindingEditor.module.css';

interface TriggerBindingEditorProps {
  /**
   * May be undefined where no trigger is stored yet; the settings shown are then the defaults of
   * the reader.
   */
  readonly trigger: FaceSignalTrigger | undefined;
  /** Gets what to merge into the stored record. */
  readonly onPatch: (patch: Partial<FaceSignalTrigger>) => void;
  /** The filter asks for the blendshape model. */
  readonly blendshapesRequired: boolean;
  readonly onRequireBlendshapes: (isRequired: true) => void;
  /** What the trigger drives, in a word or two. */
  readonly target?: string;
  /**
   * Replaces the default hint for the binding none, for owners that can say more exactly what
   * happens.
   */
  readonly noneHint?: string;
  /** Shown at the end while anything drives the target. */
  readonly children?: ReactNode;
}

/**
 * Built once, as the signal lists are fixed. The described groups come first, and the remaining
 * blendshapes follow under a heading of their own.
 */
const signalOptions: readonly SelectOption[] = [
  ...signalGroups.flatMap(({ label: group, options }) =>
    options.map(({ name, note }) => ({
      value: name,
      label: note ? `${name} — ${note}` : name,
      group,
    })),
  ),
  ...otherBlendshapeSignals.map((name) => ({
    value: name,
    label: name,
    group: 'Other blendshapes',
  })),
];

/**
 * The binding none is left out because its hint can be set by the owner and so has to be made
 * inside the component.
 */
const bindingHints: Readonly<Record<Exclude<TriggerBinding, 'none'>, (target: string) => string>> =
  {
    continuous: (target) =>
      `Open your mouth halfway and ${target} sits halfway. No threshold to cross by accident, no state machine, nothing to debounce.`,
    event: () =>
      'Stateful: the gesture fires once and a timed transition plays. Needs the debounce settings below to be usable.',
  };

/** Edits one trigger, wherever it is kept. */
export function TriggerBindingEditor(props: TriggerBindingEditorProps) {
  const { trigger, onPatch, target = 'progress', children } = props;
  // Reading also evens out spelling: a stored WINK is shown as wink.
  const shown = readTriggerSettings(trigger);
  const { binding } = shown;
  const noneHint =
    props.noneHint ??
    `The SDK skips this trigger entirely, and ${target} keeps whatever value it already had.`;

  // Leaving a box reports its value, too, and must not become an edit.
  const report = (patch: Partial<TriggerSettings>) => {
    // Compares with the settings shown, not with the raw record. Picking wink again over a stored
    // WINK is therefore no edit, and the record keeps its spelling. One setting that differs is
    // enough to send the whole patch.
    const changes = Object.entries(patch).some(
      ([setting, value]) => value !== shown[setting as keyof TriggerSettings],
    );
    if (changes) onPatch(patch);
  };

  // Switching to none reports the binding alone, so the hidden signal and settings stay in the
  // record and return with the next binding.
  return (
    <div className={styles.editor}>
      <Field
        label="Binding"
        layout="stacked"
        hint={binding === 'none' ? noneHint : bindingHints[binding]?.(target)}
      >
        <Select
          value={binding}
          onChange={(value) => report({ binding: value as TriggerBinding })}
          options={[
            { value: 'none', label: `None — nothing drives ${target}` },
            {
              value: 'continuous',
              label: `Continuous — signal scrubs ${target} (recommended)`,
            },
            { value: 'event', label: 'Event — a gesture starts a timed transition' },
          ]}
        />
      </Field>
      {binding !== 'none' && (
        <>
          <SignalSettings {...props} shown={shown} report={report} />
          {binding === 'continuous' && <ContinuousSettings shown={shown} report={report} />}
          {binding === 'event' && <EventSettings shown={shown} target={target} report={report} />}
          {children}
        </>
      )}
    </div>
  );
}

/**
 * Shows the choice of signal with its cost, its warnings and the preview. Being a component of its
 * own, it is mounted only while a binding is active, and so is the clip hook it calls. The cost
 * notice gets the same report function, so its buttons pass the check for real changes too.
 */
function SignalSettings(props: TriggerBindingEditorProps & TriggerSettingsProps) {
  const { shown, report, blendshapesRequired, onRequireBlendshapes } = props;
  const { signal, binding, gesture, inputLo, inputHi } = shown;
  // Filled only for signals that the runtime leaves at a constant; the text of that constant goes
  // into the warning.
  const unfedValue = unfedSignalValues.get(signal);
  const proxy = derivedToBlendshapeSignal.get(signal);
  // Finds the blendshape a clip can show. A derived signal with a counterpart uses that one and is
  // marked as a proxy. A derived signal without one, or no signal, gives undefined, and a
  // blendshape such as jawOpen stands for itself.
  const source = proxy ?? (isDerivedSignal(signal) || signal === '' ? undefined : signal);
  // Called on every render, even with no source, since React needs hooks to run in the same order
  // each time.
  const clip = useClipSignal(source);

  return (
    <>
      <Field label="Signal" layout="stacked">
        <Select
          value={signal}
          placeholder={signal || 'None'}
          onChange={(value) => report({ signal: value })}
          options={signalOptions}
        />
      </Field>
      <SignalCostNotice signal={signal} binding={binding} gesture={gesture} onPatch={report} />
      {unfedValue && (
        <WarningNote>
          <span>
            <b>{signal}</b> is not wired up in this SDK yet. The snapshot that feeds triggers fills
            the eye and face-tracking terms and leaves head pose and face scale at their defaults,
            so this resolves to a constant <b>{unfedValue}</b> every frame — the trigger will run
            and nothing will move. Pick another signal until it is plumbed through.
          </span>
        </WarningNote>
      )}
      {isBlendshapeSignal(signal) && !blendshapesRequired && (
        <WarningNote>
          <span>
            {signal} is a blendshape, and this filter does not request blendshape inference. Current
            SDK builds switch it on for you at load; older ones do not, and there the score reads 0
            and the effect never moves. Declare it.
          </span>
          <Button onClick={() => onRequireBlendshapes(true)}>
            Enable blendshapes for this filter
          </Button>
        </WarningNote>
      )}
      {signal !== '' && (
        <SignalRangePreview
          signal={signal}
          source={source}
          clip={clip}
          isProxy={proxy !== undefined}
          lo={inputLo}
          hi={inputHi}
          isContinuous={binding === 'continuous'}
        />
      )}
    </>
  );
}
