/*
 * Edits an entry's `faceAnchor`, which is either absent, the word 'canonical' or an object that
 * names a preset point. The select and the origin control replace or delete that value as a whole,
 * while the skin switches merge single keys into the object. The skin switches appear only while a
 * known point is set; otherwise the choice between the two origins takes their place.
 */
import { asObject, type JsonObject } from '../../base/json';
import { anchorPresetId, FACE_ANCHOR_PRESETS } from '../../document/manifest/faceAnchorPresets';
import {
  deleteAtPointer,
  joinPointer,
  mergeAtPointer,
  setAtPointer,
} from '../../document/manifest/pointer';
import { followsSurfaceTilt, missingGlueDefaults } from '../../scene/geometry/faceAnchor';
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { SelectRow } from '../fields/SelectRow';
import { SwitchRow } from '../fields/SwitchRow';
import { FieldRow } from '../pieces/FieldRow';
import { useWantedField } from '../pieces/useWantedField';
import type { ModelProps } from './modelProps';

/**
 * The empty value stands for no point. Choosing it deletes the anchor, and the control for the
 * origin then appears.
 */
const pointOptions = [
  { value: '', label: 'None — use origin below' },
  ...FACE_ANCHOR_PRESETS.map(({ id, label, hint }) => ({
    value: id,
    label: hint ? `${label} · ${hint}` : label,
  })),
];

/**
 * Only 'canonical' is ever stored as a word. The nose tip is what holds when the key is absent, so
 * choosing 'nose' deletes the anchor.
 */
const origins = [
  { value: 'nose', label: 'Nose tip' },
  { value: 'canonical', label: 'Face centre' },
];

/** The point of the face that the object is pinned to, and how it moves with the skin. */
export function FacePinFields({ ctx: { edit }, pointer, entry }: ModelProps) {
  const { faceAnchor } = entry;
  const anchor = joinPointer(pointer, 'faceAnchor');
  const point = anchorPresetId(faceAnchor);
  const pinField = useWantedField<HTMLButtonElement>(anchor);
  // Any falsy value deletes the key: an empty preset arrives as '' and the nose origin as false. A
  // real preset such as 'chin' arrives as { preset: 'chin' } and replaces the anchor outright, so
  // the follow, glue and tilt settings of the former point are dropped with it.
  const pinTo = (value: unknown) =>
    edit((now) => (value ? setAtPointer(now, anchor, value) : deleteAtPointer(now, anchor)));
  return (
    <>
      <SelectRow
        ref={pinField}
        label="Pin to"
        name="Face point"
        hint={pinHint(faceAnchor)}
        value={point}
        placeholder="No face point (origin below)"
        options={pointOptions}
        onChange={(preset) => pinTo(preset && { preset })}
      />
      {point ? (
        <SkinFields
          anchor={asObject(faceAnchor)}
          onChange={(patch) => edit((now) => mergeAtPointer(now, anchor, patch))}
        />
      ) : (
        <FieldRow label="" name="Face origin">
          {/* An anchor of another make shows as the nose tip, too; choosing that replaces it. */}
          <SegmentedControl
            aria-label="Face origin"
            value={faceAnchor === 'canonical' ? 'canonical' : 'nose'}
            items={origins}
            onChange={(origin) => pinTo(origin === 'canonical' && origin)}
          />
        </FieldRow>
      )}
    </>
  );
}

interface SkinFieldsProps {
  readonly anchor: JsonObject;
  /**
   * Takes only the keys that change. The parent merges them, which keeps the preset in place.
   */
  readonly onChange: (patch: JsonObject) => void;
}

function SkinFields({ anchor, onChange }: SkinFieldsProps) {
  // Following is on unless it is stored as false, while glue is on only if it is stored as true. A
  // fresh anchor that holds just a preset therefore follows the skin without being glued to it.
  const follows = anchor.follow !== false;
  // Turning “Follow the skin” off hides the glue switch but leaves a stored `glue` as it is, so it
  // shows again as before when following returns. Turning glue on also writes the defaults that
  // the anchor lacks; turning it off writes `glue: false` and nothing else, since spreading false
  // adds no keys.
  return (
    <>
      <SwitchRow
        label="Follow the skin"
        hint="Move with the tracked point as the face moves — a beard follows the jaw, a mustache rides the lip. Off keeps it fixed to the head pose."
        checked={follows}
        onChange={(follow) => onChange({ follow })}
      />
      {follows && (
        <SwitchRow
          label="Glue to the skin"
          hint="Stretch the model with the skin instead of moving it as one piece — right for beards, mustaches and stickers, wrong for glasses or anything rigid."
          checked={anchor.glue === true}
          onChange={(glue) => onChange({ glue, ...(glue && missingGlueDefaults(anchor)) })}
        />
      )}
      <SwitchRow
        label="Follow surface tilt"
        hint="Rotate the model into the skin's orientation at that point, so it leans with the chin or forehead. Off keeps the authored rotation."
        checked={followsSurfaceTilt(anchor)}
        onChange={(tilts) => onChange({ orientation: tilts ? 'positionAndDirection' : 'position' })}
      />
    </>
  );
}

function pinHint(faceAnchor: unknown): string {
  const id = anchorPresetId(faceAnchor);
  // Without a known preset id this finds nothing, and the text falls through to the two origins.
  const point = FACE_ANCHOR_PRESETS.find((preset) => preset.id === id);
  if (point) {
    return `Pinned to the ${point.label.toLowerCase()}. Position and rotation are offsets from that point, so it rides along as the face moves.`;
  }
  // An anchor of any other form gets the nose tip's text, in line with what the origin control
  // shows for it.
  return faceAnchor === 'canonical'
    ? 'The canonical face origin. For full-face meshes; stops pitch drift.'
    : 'The nose tip. What accessories have always used. Pick a face point to pin a mustache, beard or glasses where they belong.';
}
