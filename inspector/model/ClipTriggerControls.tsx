/*
 * Lets the user tie a model's clip to a named trigger, or leave its start to autoplay. The
 * animation's `when` decides the view: with a name the trigger's fields appear, and without one an
 * older `trigger` word brings up a conversion form. What the trigger does to the clip is stored
 * with the animation, but the trigger itself stands under `/triggers`, so edits here go to two
 * places in the manifest.
 */
import { type JsonObject, nonEmptyStringOr, ownMember, stringOr } from '../../base/json';
import type { ManifestPointer } from '../../document/filterManifest';
import { setBlendshapesRequired } from '../../document/manifest/modelEntries';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import type { FaceSignalTrigger } from '../../scripting/triggers/faceSignalTrigger';
import {
  namedTriggersOf,
  noNamedTriggersReason,
  takesNamedTriggers,
} from '../../scripting/triggers/namedTriggers';
import { TriggerBindingEditor } from '../../scripting/triggers/views/TriggerBindingEditor';
import { SelectRow } from '../fields/SelectRow';
import { SwitchRow } from '../fields/SwitchRow';
import type { InspectorContext } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { NoteText } from '../pieces/NoteText';
import { useWantedField } from '../pieces/useWantedField';
import { ValueText } from '../pieces/ValueText';
import { CLIP_TRIGGER_ACTIONS, startClipOnLoad, startClipOnTrigger } from './clipTrigger';

interface ClipTriggerControlsProps {
  /** Where the model's `animation` is. */
  readonly pointer: ManifestPointer;
  readonly animation: JsonObject;
  /**
   * The caller also sets this when the manifest names a clip although the model lists none, so it
   * does not promise that the model's clips could be read.
   */
  readonly hasClips: boolean;
  readonly ctx: InspectorContext;
}

/** Starts a model's clip when the face does something. */
export function ClipTriggerControls(props: ClipTriggerControlsProps) {
  const { pointer, animation, hasClips, ctx } = props;
  const { manifest, edit } = ctx;
  // An empty `when`, or one that is not text, counts as no trigger at all, which turns the switch
  // off.
  const when = nonEmptyStringOr(animation.when, undefined);
  // Hooks have to run in the same order on every render, so this one stands above the early
  // returns although only the last view uses its ref.
  const startField = useWantedField<HTMLButtonElement>(pointer);
  // Doubles as the message under the switch and as the flag that blocks attaching; undefined means
  // that the filter takes named triggers.
  const refusal = takesNamedTriggers(manifest) ? undefined : noNamedTriggersReason;
  if (!hasClips) {
    return (
      <NoteText>
        This model declares no animation, so there is nothing for a trigger to start.
      </NoteText>
    );
  }
  const attach = () => edit((now) => startClipOnTrigger(now, pointer));
  // The older form shows only while there is no `when`. An animation that has both goes by `when`
  // and gets the usual switch.
  if (when === undefined && stringOr(animation.trigger) !== '') {
    return <OlderForm animation={animation} refusal={refusal} onConvert={attach} />;
  }
  // A refusal disables the switch only while it is off. A clip that already has a trigger can
  // still be detached in a filter that takes no named triggers.
  return (
    <>
      <SwitchRow
        ref={startField}
        label="Starts on"
        name="Start this clip on a trigger"
        hint={when === undefined ? 'Off: the clip follows Autoplay above.' : undefined}
        error={refusal}
        checked={when !== undefined}
        disabled={when === undefined && refusal !== undefined}
        onChange={(isOn) => (isOn ? attach() : edit((now) => startClipOnLoad(now, pointer)))}
      />
      {when !== undefined && <TriggerFields {...props} when={when} />}
    </>
  );
}

interface OlderFormProps {
  readonly animation: JsonObject;
  readonly refusal?: string;
  readonly onConvert: () => void;
}

/**
 * The switch here is fixed at off, because this form appears only while no `when` is set. Turning
 * it on runs the same edit as the usual switch.
 */
function OlderForm({ animation, refusal, onConvert }: OlderFormProps) {
  const word = stringOr(animation.trigger);
  // Optional: 'blink' with the type 'double' shows as “blink · double”, and without a type the
  // word stands alone.
  const type = stringOr(animation.type);
  return (
    <>
      <FieldRow label="Starts on" hint="Set by hand, in the older form.">
        <ValueText mono>{type ? `${word} · ${type}` : word}</ValueText>
      </FieldRow>
      <NoteText>
        {word === 'blink'
          ? 'A plain blink fires 15–20 times a minute without meaning to, so this clip re-triggers every few seconds. Switching moves it to a long blink, which cannot happen by accident.'
          : `“${word}” was never implemented in the engine — this clip has no working trigger. Switching gives it one.`}
      </NoteText>
      <SwitchRow
        label=""
        name="Use a trigger for this clip"
        error={refusal}
        checked={false}
        disabled={refusal !== undefined}
        onChange={onConvert}
      />
    </>
  );
}

/**
 * Takes `when` as a separate prop because the caller has already ruled out undefined. A name with
 * no entry among the named triggers passes undefined to the editor. Patches go to the trigger
 * under that name, so anything else that refers to the same name sees the change too.
 */
function TriggerFields(props: ClipTriggerControlsProps & { readonly when: string }) {
  const { pointer, animation, when, ctx } = props;
  const { manifest, edit } = ctx;
  // A missing action is shown as 'playPause' but is not written until the user chooses one.
  const action = nonEmptyStringOr(animation.action, 'playPause');
  return (
    <>
      <SelectRow
        label="Does"
        name="What the trigger does to the clip"
        hint={
          action === 'reverse'
            ? 'Each trigger flips the direction of play, so the clip runs backwards and then forwards again.'
            : undefined
        }
        value={action}
        options={CLIP_TRIGGER_ACTIONS}
        onChange={(choice) => edit((now) => mergeAtPointer(now, pointer, { action: choice }))}
      />
      {takesNamedTriggers(manifest) && (
        <TriggerBindingEditor
          target="the clip"
          trigger={ownMember(namedTriggersOf(manifest), when) as FaceSignalTrigger | undefined}
          onPatch={(patch) =>
            edit((now) => mergeAtPointer(now, joinPointer('/triggers', when), patch))
          }
          blendshapesRequired={manifest.metadata?.blendshapesRequired === true}
          onRequireBlendshapes={(isRequired) =>
            edit((now) => setBlendshapesRequired(now, isRequired))
          }
        />
      )}
    </>
  );
}
