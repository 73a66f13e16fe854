/*
 * Sets where on the hand an object sits and how large it is there. The select applies a whole
 * preset to the entry, and the sliders then adjust single values within `handAnchor`. The select's
 * value is worked out from the stored anchor and not remembered, so it follows edits made
 * elsewhere.
 */
import { asObject, finiteOr, type JsonObject } from '../../base/json';
import {
  applyHandAnchorPreset,
  handAnchorPresets,
  matchHandAnchorPreset,
} from '../../document/manifest/anchors';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import { NoteText } from '../pieces/NoteText';
import type { ModelProps } from './modelProps';

const spots = handAnchorPresets.map(({ id, label }) => ({ value: id, label }));

/** Where on the hand the object is worn. */
export function HandPinFields({ ctx: { edit }, pointer, entry }: ModelProps) {
  // Either value may be missing or not a number. The sliders then show 0.42 and 1, which are not
  // written until the user moves them.
  const { position, scale } = asObject(entry.handAnchor);
  // Sends one key at a time, so moving one slider does not write the fallback shown by the other.
  const change = (patch: JsonObject) =>
    edit((now) => mergeAtPointer(now, joinPointer(pointer, 'handAnchor'), patch));
  const pinTo = (id: string) => {
    const spot = handAnchorPresets.find((preset) => preset.id === id);
    // An id that fits no preset leaves the manifest alone. The preset is applied at the entry's
    // pointer, not at `handAnchor` as the sliders do.
    if (spot) edit((now) => applyHandAnchorPreset(now, pointer, spot));
  };
  return (
    <>
      <SelectRow
        label="Pinned to"
        name="Where on the hand"
        value={matchHandAnchorPreset(entry.handAnchor)?.id}
        placeholder="Choose a spot"
        options={spots}
        onChange={pinTo}
      />
      <SliderRow
        label="Along it"
        name="Position along the segment"
        hint="0 sits at the near end of that segment, 1 at the far end."
        max={1}
        value={finiteOr(position, 0.42)}
        onChange={(next) => change({ position: next })}
      />
      <SliderRow
        label="Hand size"
        name="Size against the hand"
        hint="Scales the object against the hand it is worn on."
        min={0.05}
        max={8}
        value={finiteOr(scale, 1)}
        format={(times) => `${times.toFixed(2)}x`}
        onChange={(next) => change({ scale: next })}
      />
      <NoteText>
        One hand at a time. Which hand is whichever one is in view — choosing a specific hand, or
        both at once, is not something the anchor can say.
      </NoteText>
    </>
  );
}
