/*
 * Edits the placement of a 3D object: what it is pinned to, then its position, rotation and size,
 * then what can cover it. Values are read from `entry`, while changes go through `ctx.edit` as
 * functions of the manifest they are given, so they build on that one and not on what was
 * rendered. Whether the entry is anchored to a hand picks the pin fields and is passed on to the
 * visibility section.
 */
import { type JsonObject, vec3Or } from '../../base/json';
import { isHandAnchored, setHandAttachment } from '../../document/manifest/anchors';
import { readEntryScale, writeEntryScale } from '../../document/manifest/modelEntries';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { startScale } from '../../document/manifest/startScale';
import { Button } from '../../ui/controls/Button';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { InspectorSegments } from '../fields/InspectorSegments';
import { InspectorVector } from '../fields/InspectorVector';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection, useShowsManifestKeys } from '../pieces/InspectorSection';
import { FacePinFields } from './FacePinFields';
import { HandPinFields } from './HandPinFields';
import type { ModelProps } from './modelProps';
import { VisibilitySection } from './VisibilitySection';

/**
 * The values must stay `face` and `hand`, because the change handler casts the chosen string to
 * just these two.
 */
const attachments = [
  { value: 'face', label: 'A face' },
  { value: 'hand', label: 'A hand' },
];

/** Where the object sits, how large it is and what can hide it. */
export function TransformTab(props: ModelProps) {
  const { ctx, pointer, entry } = props;
  // Derived from the entry on each render and not kept as state, so the segments, the pin fields
  // and the visibility section can't disagree.
  const isOnHand = isHandAnchored(entry);
  return (
    <>
      <InspectorSection
        title="Where it sits"
        keys={isOnHand ? 'handAnchor · transform' : 'faceAnchor · transform'}
      >
        <FieldRow label="Sticks to" name="What it sticks to">
          <InspectorSegments
            value={isOnHand ? 'hand' : 'face'}
            items={attachments}
            onChange={(target) =>
              ctx.edit((now) => setHandAttachment(now, pointer, target as 'hand' | 'face'))
            }
          />
        </FieldRow>
        {isOnHand ? <HandPinFields {...props} /> : <FacePinFields {...props} />}
        <PlacementFields {...props} />
      </InspectorSection>
      <VisibilitySection {...props} isOnHand={isOnHand} />
    </>
  );
}

/**
 * Serves both as the value shown when an entry has no position or rotation and as the value that a
 * reset writes.
 */
const origin = [0, 0, 0] as const;

function PlacementFields({ ctx, pointer, entry, asset }: ModelProps) {
  // Merges only the named keys into the entry, so a new position leaves rotation, scale and the
  // anchors alone.
  const change = (patch: JsonObject) => ctx.edit((now) => mergeAtPointer(now, pointer, patch));
  // The reset puts all three values in one patch and so makes one edit. Its scale comes from
  // `startScale(asset)` and depends on the model's file, so it needn't be 1.
  return (
    <>
      <FieldRow label="Position">
        <InspectorVector
          label="Position"
          value={vec3Or(entry.position, origin)}
          onChange={(position) => change({ position })}
        />
      </FieldRow>
      <FieldRow label="Rotation">
        <InspectorVector
          label="Rotation"
          step={1}
          value={vec3Or(entry.rotation, origin)}
          onChange={(rotation) => change({ rotation })}
        />
      </FieldRow>
      <SizeField ctx={ctx} pointer={pointer} entry={entry} />
      <div>
        <Button
          variant="quiet"
          onClick={() => change({ position: origin, rotation: origin, scale: startScale(asset) })}
        >
          Reset all three
        </Button>
      </div>
    </>
  );
}

/**
 * Shared by both forms of the size field, so they accept the same range; the minimum stays above
 * zero.
 */
const sizeRange = { min: 0.001, max: 1_000_000, step: 0.1 };

function SizeField({ ctx, pointer, entry }: Pick<ModelProps, 'ctx' | 'pointer' | 'entry'>) {
  // Hooks must run in the same order on every render, so this one is called before the early
  // return.
  const isByAxis = useShowsManifestKeys();
  // Read as one number per axis, whichever form the entry stores: the vector field shows them all,
  // the single field only the first.
  const scale = readEntryScale(entry);
  if (isByAxis) {
    return (
      <FieldRow
        label="Size"
        hint="Per-axis scale (X/Y/Z). Equal values export as one uniform number; a stretch exports as [x,y,z]. Typed, not a slider — scale can span orders of magnitude."
      >
        <InspectorVector
          label="Size"
          {...sizeRange}
          value={scale}
          onChange={(next) => ctx.edit((now) => writeEntryScale(now, pointer, next))}
        />
      </FieldRow>
    );
  }
  // Shows X only. For a stretched scale of [2, 3.33333, 2] the field reads 2, and entering 3 sets
  // all three axes to 3, which ends the stretch. Until something is entered, the stretch stays as
  // stored.
  return (
    <FieldRow
      label="Size"
      hint="One number, all three axes. Switch to Everything mode for per-axis X/Y/Z."
    >
      <ExactNumberField
        {...sizeRange}
        suffix="x"
        value={scale[0]}
        onChange={(next) => ctx.edit((now) => writeEntryScale(now, pointer, next))}
      />
    </FieldRow>
  );
}
