/*
 * Edits how a model moves: the playback of its own clip and the springs on its chains. Both halves
 * read the manifest entry and merge small patches back, so values shown as defaults are not stored
 * until they are changed. The clip half hands its pointer on to the trigger controls, which write
 * to the same `animation` object. The joint sliders go through the spring helpers instead of a
 * plain merge, because the two values are written together.
 */
import { asList, asObject, booleanOr, finiteOr, type JsonObject, stringOr } from '../../base/json';
import { pluralize } from '../../base/pluralize';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import {
  readSpringJointParams,
  type SpringJointParams,
  setSpringJointParams,
} from '../../document/manifest/springBones';
import { InspectorText } from '../fields/InspectorText';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ClipTriggerControls } from './ClipTriggerControls';
import { clipNamesOf } from './modelNames';
import type { ModelProps } from './modelProps';

/** The object's own clip, and what swings on it. */
export function MotionTab(props: ModelProps) {
  return (
    <InspectorSection title="Movement" keys="animation · springBones">
      <ClipFields {...props} />
      <SpringFields {...props} />
    </InspectorSection>
  );
}

function ClipFields({ ctx, pointer, entry, asset }: ModelProps) {
  const animation = asObject(entry.animation);
  const at = joinPointer(pointer, 'animation');
  // Names serve as the option values, so clips that share a name have to collapse into one option.
  const clips = [...new Set(clipNamesOf(asset).value)];
  const change = (patch: JsonObject) => ctx.edit((now) => mergeAtPointer(now, at, patch));
  // `String` also accepts a clip that is stored as a number: 2 shows as “2”. A missing clip
  // becomes blank, and the placeholder then says that the first one plays.
  const clip = String(animation.clip ?? '');
  // With no clip names to offer, a text field replaces the select, so a name can be typed before
  // the model's data is there. Autoplay, if not stored, shows as on unless the older `trigger`
  // word is set. Speed reads `speed`, then `playbackSpeed`, then 1: with only `playbackSpeed: 2`
  // it shows 2.00x, and moving it to 1.5 writes 1.5 under both names. A clip named in the manifest
  // is enough to offer the trigger controls.
  return (
    <>
      {clips.length > 0 ? (
        <SelectRow
          label="Clip"
          name="Animation clip"
          hint="Which animation in the model to play."
          value={clip}
          placeholder="the first clip"
          options={clips.map((name) => ({ value: name, label: name }))}
          onChange={(name) => change({ clip: name || undefined })}
        />
      ) : (
        <FieldRow
          label="Clip"
          hint={
            asset?.data
              ? 'This model declares no animations.'
              : 'A clip name from the model, or leave it blank to use the first one.'
          }
        >
          <InspectorText
            mono
            placeholder="the first clip"
            value={clip}
            onCommit={(name) => change({ clip: name.trim() || undefined })}
          />
        </FieldRow>
      )}
      <SwitchRow
        label="Autoplay"
        hint="Starts with the filter."
        checked={booleanOr(animation.autoplay, stringOr(animation.trigger) === '')}
        onChange={(autoplay) => change({ autoplay })}
      />
      <SwitchRow
        label="Repeat"
        name="Loop the clip"
        checked={animation.loop !== false}
        onChange={(loop) => change({ loop })}
      />
      <SwitchRow
        label="At the end"
        name="Hold the last pose"
        hint="Hold the last pose, or drop back to the rest pose."
        checked={animation.holdLastFrame === true}
        onChange={(holdLastFrame) => change({ holdLastFrame })}
      />
      <SliderRow
        label="Speed"
        name="Playback speed"
        min={0.1}
        max={4}
        step={0.05}
        value={finiteOr(animation.speed, finiteOr(animation.playbackSpeed, 1))}
        format={(times) => `${times.toFixed(2)}x`}
        onChange={(speed) =>
          // Where a filter also has the other name for it, that one would win.
          change({ speed, ...('playbackSpeed' in animation && { playbackSpeed: speed }) })
        }
      />
      <ClipTriggerControls
        pointer={at}
        animation={animation}
        hasClips={clips.length > 0 || stringOr(animation.clip) !== ''}
        ctx={ctx}
      />
    </>
  );
}

function SpringFields({ ctx, pointer, entry }: ModelProps) {
  const springBones = asObject(entry.springBones);
  // Chains are only counted here, not created. At zero the switch is disabled and the sliders are
  // left out, even if `enabled` is stored as true.
  const chains = asList(springBones.chains).length;
  // Patches hold just `enabled` or `driverScale`. The joint values take another path, through
  // `JointFields`.
  const change = (patch: JsonObject) =>
    ctx.edit((now) => mergeAtPointer(now, joinPointer(pointer, 'springBones'), patch));
  return (
    <>
      <SwitchRow
        label="Spring motion"
        hint={
          chains > 0
            ? `${pluralize(chains, 'spring chain')} in this rig.`
            : 'No spring chains authored on this model yet.'
        }
        checked={springBones.enabled === true}
        disabled={chains === 0}
        onChange={(enabled) => change({ enabled })}
      />
      {chains > 0 && (
        <>
          <JointFields ctx={ctx} pointer={pointer} />
          <SliderRow
            label="How much it feels"
            name="Driver scale"
            hint="Lower it when tracking jitter shows up as chain jitter."
            max={2}
            value={finiteOr(springBones.driverScale, 1)}
            onChange={(driverScale) => change({ driverScale })}
          />
        </>
      )}
    </>
  );
}

/** One spring for every joint. */
function JointFields({ ctx, pointer }: Pick<ModelProps, 'ctx' | 'pointer'>) {
  // These values are for display. `authored` only decides whether the note about raw coefficients
  // appears and is not written back.
  const { frequencyHz, dampingRatio, authored } = readSpringJointParams(ctx.manifest, pointer);
  const change = (patch: SpringJointParams) =>
    ctx.edit((now) => {
      // Reads again from the manifest being edited, since it may be newer than the one this render
      // saw. Using the values above could undo a change made in between.
      const current = readSpringJointParams(now, pointer);
      // Both values are written even when one slider moves. The patch is spread last so that it
      // wins: with 2 Hz and 0.5 stored, a patch of 0.8 for damping writes 2 Hz and 0.8.
      return setSpringJointParams(now, pointer, {
        frequencyHz: current.frequencyHz,
        dampingRatio: current.dampingRatio,
        ...patch,
      });
    });
  return (
    <>
      <SliderRow
        label="Swing speed"
        name="Swing speed in hertz"
        hint="Hair reads at 1 to 2.5. Higher is a twitch, lower is a slow float."
        min={0.1}
        max={12}
        step={0.1}
        value={frequencyHz}
        format={(hertz) => `${hertz.toFixed(1)} Hz`}
        onChange={(next) => change({ frequencyHz: next })}
      />
      <SliderRow
        label="Settle"
        name="Damping ratio"
        hint="Low keeps wobbling; 1 stops dead with no overshoot."
        min={0.05}
        max={1.5}
        value={dampingRatio}
        onChange={(next) => change({ dampingRatio: next })}
      />
      {!authored && (
        <NoteText>
          These chains were authored as raw coefficients. Moving either slider writes the readable
          form beside them, which is what a current runtime reads.
        </NoteText>
      )}
    </>
  );
}
