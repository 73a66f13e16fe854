import { finiteOr, ownMember } from '../../base/json';
import type { ManifestPointer, MediaLayer, Vec2 } from '../../document/filterManifest';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { Switch } from '../../ui/controls/Switch';
import { InspectorNumber } from '../fields/InspectorNumber';
import type { InspectorContext } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import {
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

const sides = [
  { label: 'Width', name: 'Media width' },
  { label: 'Height', name: 'Media height' },
] as const;

export function MediaPlacementSection({ layer, pointer, ctx }: MediaPlacementSectionProps) {
  const { assets, edit } = ctx;
  const { position, size } = mediaBoxOf(layer);
  const isOnFace = attachmentOf(layer) === 'face';
  const isKept = keepsProportions(layer);
  const changeTransform = (patch: object) =>
    edit((now) => mergeAtPointer(now, joinPointer(pointer, 'transform'), patch));
  const move = (axis: 0 | 1, value: number) =>
    edit((now) => {
      const current = mediaBoxOf(mediaLayerAt(now, pointer)).position;
      const moved = current.with(axis, value) as unknown as Vec2;
      return mergeAtPointer(now, joinPointer(pointer, 'transform'), { position: moved });
    });
  const places = [
    {
      label: 'Across',
      name: 'Media position across',
      hint: isOnFace ? 'Offset in face-width units.' : 'Centre across the frame.',
    },
    {
      label: 'Down',
      name: 'Media position down',
      hint: isOnFace ? 'Offset in face-height units.' : 'Centre down the frame.',
    },
  ];
  return (
    <InspectorSection title="Placement" keys="transform">
      {places.map((place, axis) => (
        <FieldRow key={place.label} {...place}>
          <InspectorNumber
            step={0.01}
            min={isOnFace ? -2 : -1}
            max={2}
            value={position[axis as 0 | 1]}
            onChange={(value) => move(axis as 0 | 1, value)}
          />
        </FieldRow>
      ))}
      <FieldRow
        label="Keep proportions"
        hint={
          isKept
            ? 'Width and height change together, and the picture keeps its shape in any frame.'
            : 'Width and height are free, and the picture stretches to fill its box.'
        }
      >
        <Switch
          checked={isKept}
          onChange={(isOn) => edit((now) => keepProportions(now, pointer, isOn, assets))}
        />
      </FieldRow>
      {sides.map((side, index) => (
        <FieldRow key={side.label} {...side}>
          <InspectorNumber
            step={0.01}
            min={0.01}
            max={3}
            value={size[index as 0 | 1]}
            onChange={(length) => edit((now) => setMediaSide(now, pointer, index as 0 | 1, length))}
          />
        </FieldRow>
      ))}
      <FieldRow label="Rotation" name="Media rotation">
        <InspectorNumber
          step={1}
          min={-180}
          max={180}
          suffix="°"
          value={finiteOr(ownMember(layer.transform, 'rotation'), 0)}
          onChange={(rotation) => changeTransform({ rotation })}
        />
      </FieldRow>
    </InspectorSection>
  );
}
