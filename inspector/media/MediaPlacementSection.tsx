/*
 * Draws the numbers that place a media layer, with a switch that ties its height to its width.
 * Each number is described by a constant record that can read its value from a layer and write it
 * into a manifest. The section picks the position records by the layer's attachment, reads the
 * values while drawing and hands each to a memoised row. A change runs the record's write on the
 * manifest that edit passes in, not on the layer that was drawn.
 */
import { memo } from 'react';
import { finiteOr, ownMember } from '../../base/json';
import type {
  FilterManifest,
  ManifestPointer,
  MediaLayer,
  Vec2,
} from '../../document/filterManifest';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import type { NumberFieldProps } from '../../ui/controls/NumberField';
import { SwitchRow } from '../fields/SwitchRow';
import type { InspectorContext } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import {
  type Attachment,
  attachmentOf,
  keepProportions,
  keepsProportions,
  mediaBoxOf,
  mediaLayerAt,
  setMediaSide,
} from './mediaBox';

interface MediaPlacementSectionProps {
  readonly layer: Partial<MediaLayer>;
  readonly pointer: ManifestPointer;
  readonly ctx: InspectorContext;
}

/**
 * The limits and the step go straight to the number field; read and write are what ties the field
 * to the manifest.
 */
interface PlacementNumber extends Pick<NumberFieldProps, 'step' | 'min' | 'max' | 'suffix'> {
  readonly label: string;
  readonly name: string;
  readonly hint?: string;
  readonly read: (layer: Partial<MediaLayer>) => number;
  readonly write: (
    manifest: FilterManifest,
    layer: ManifestPointer,
    value: number,
  ) => FilterManifest;
}

/**
 * Only the lower limit varies with the attachment; the upper one is 2 for both.
 */
const placeField = (axis: 0 | 1, min: number, hint: string): PlacementNumber => ({
  ...(axis === 0
    ? { label: 'Across', name: 'Media position across' }
    : { label: 'Down', name: 'Media position down' }),
  hint,
  step: 0.01,
  min,
  max: 2,
  read: (layer) => mediaBoxOf(layer).position[axis],
  // A position is stored as a pair, so the other coordinate is read from the current manifest and
  // written back with it. On a frame layer without a position, setting Across to 0.3 stores [0.3,
  // 0.5]. The with method copies the array and leaves the one that was read untouched.
  write: (manifest, pointer, value) => {
    const { position } = mediaBoxOf(mediaLayerAt(manifest, pointer));
    return writeTransform(manifest, pointer, {
      position: position.with(axis, value) as unknown as Vec2,
    });
  },
});

const sideField = (side: 0 | 1, label: string, name: string): PlacementNumber => ({
  label,
  name,
  step: 0.01,
  min: 0.01,
  max: 3,
  read: (layer) => mediaBoxOf(layer).size[side],
  // Goes through setMediaSide and not writeTransform, because the other side may have to follow.
  write: (manifest, pointer, value) => setMediaSide(manifest, pointer, side, value),
});

/**
 * The same two numbers mean different things here: 0.5 is the middle of a frame, but half a face
 * width away from the face's origin. Hence the separate hints and limits.
 */
const placeFields: Readonly<Record<Attachment, readonly PlacementNumber[]>> = {
  frame: [
    placeField(0, -1, 'Centre across the frame.'),
    placeField(1, -1, 'Centre down the frame.'),
  ],
  face: [
    placeField(0, -2, 'Offset in face-width units.'),
    placeField(1, -2, 'Offset in face-height units.'),
  ],
};

const shapeFields: readonly PlacementNumber[] = [
  sideField(0, 'Width', 'Media width'),
  sideField(1, 'Height', 'Media height'),
  {
    label: 'Rotation',
    name: 'Media rotation',
    step: 1,
    min: -180,
    max: 180,
    suffix: '°',
    // A layer without a usable rotation shows 0, the same value that placeMedia stores for it.
    read: ({ transform }) => finiteOr(ownMember(transform, 'rotation'), 0),
    write: (manifest, pointer, rotation) => writeTransform(manifest, pointer, { rotation }),
  },
];

/**
 * Merges into the transform, so members that the patch doesn't name keep their values.
 */
function writeTransform(manifest: FilterManifest, layer: ManifestPointer, patch: object) {
  return mergeAtPointer(manifest, joinPointer(layer, 'transform'), patch);
}

export function MediaPlacementSection({ layer, pointer, ctx }: MediaPlacementSectionProps) {
  const { assets, edit } = ctx;
  const isKept = keepsProportions(layer);
  // The value is read here and passed as a plain number, and the field records are constants of
  // the module. That lets the row's memo see that nothing changed; records built during drawing
  // would defeat it.
  const numberRow = (field: PlacementNumber) => (
    <NumberRow
      key={field.label}
      field={field}
      value={field.read(layer)}
      pointer={pointer}
      edit={edit}
    />
  );
  return (
    <InspectorSection title="Placement" keys="transform">
      {placeFields[attachmentOf(layer)].map(numberRow)}
      <SwitchRow
        label="Keep proportions"
        hint={
          isKept
            ? 'Width and height change together, and the picture keeps its shape in any frame.'
            : 'Width and height are free, and the picture stretches to fill its box.'
        }
        checked={isKept}
        onChange={(isOn) => edit((now) => keepProportions(now, pointer, isOn, assets))}
      />
      {shapeFields.map(numberRow)}
    </InspectorSection>
  );
}

interface NumberRowProps {
  readonly field: PlacementNumber;
  readonly value: number;
  readonly pointer: ManifestPointer;
  readonly edit: InspectorContext['edit'];
}

/** A drag on the canvas redraws only the numbers that it changes. */
const NumberRow = memo(({ field, value, pointer, edit }: NumberRowProps) => {
  // Takes out what the number field doesn't know, so that rules holds just the step, the limits
  // and the suffix.
  const { label, name, hint, read: _, write, ...rules } = field;
  return (
    <FieldRow label={label} name={name} hint={hint}>
      <ExactNumberField
        {...rules}
        value={value}
        onChange={(next) => edit((now) => write(now, pointer, next))}
      />
    </FieldRow>
  );
});
