/*
 * Shows four sliders that place an overlay within the frame, or a note where the pass doesn't
 * declare both placement pairs. The sliders come from one table, in which a row names a uniform
 * and the axis of its pair. Values are read through overlayPair and written through placeOverlay,
 * which gets the manifest as it is at the time of the edit and not the one that was rendered.
 */
import type { ChainPass, ManifestPointer } from '../../document/filterManifest';
import { SliderRow } from '../fields/SliderRow';
import type { InspectorContext } from '../inspectorContext';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import {
  hasOverlayPlacement,
  overlayPair,
  type PlacementUniform,
  placeOverlay,
} from './overlayPlacement';

interface OverlayPlacementSectionProps {
  readonly pass: ChainPass;
  readonly passPointer: ManifestPointer;
  readonly edit: InspectorContext['edit'];
}

interface PlacementSlider {
  readonly uniform: PlacementUniform;
  /**
   * Index into the pair: 0 is horizontal, 1 is vertical.
   */
  readonly axis: 0 | 1;
  readonly label: string;
  /**
   * Must differ from row to row, since it is also the React key.
   */
  readonly name: string;
  readonly hint: string;
  /**
   * Keeps a size above zero, so the overlay can't be shrunk to nothing; the centre rows leave it
   * out.
   */
  readonly min?: number;
}

const sliders: readonly PlacementSlider[] = [
  {
    uniform: 'overlayCentre',
    axis: 0,
    label: 'Across',
    name: 'Overlay centre across',
    hint: 'Centre of the overlay, across the frame.',
  },
  {
    uniform: 'overlayCentre',
    axis: 1,
    label: 'Down',
    name: 'Overlay centre down',
    hint: 'Centre of the overlay, down the frame.',
  },
  {
    uniform: 'overlaySize',
    axis: 0,
    label: 'Width',
    name: 'Overlay width',
    hint: "How much of the frame's width it spans.",
    min: 0.01,
  },
  {
    uniform: 'overlaySize',
    axis: 1,
    label: 'Height',
    name: 'Overlay height',
    hint: "How much of the frame's height it spans.",
    min: 0.01,
  },
];

/** Where an overlay lies that a shader draws over the whole frame. */
export function OverlayPlacementSection(props: OverlayPlacementSectionProps) {
  const { pass, passPointer, edit } = props;
  // A stored share of 0.333 reads as 33%, but only the shown text is rounded, not the value that
  // goes to the manifest.
  return (
    <InspectorSection title="Placement" keys="uniforms · vec2">
      {hasOverlayPlacement(pass) ? (
        <>
          {sliders.map(({ uniform, axis, ...row }) => (
            <SliderRow
              key={row.name}
              {...row}
              max={1}
              value={overlayPair(pass, uniform)?.pair[axis] ?? 0.5}
              format={(share) => `${Math.round(share * 100)}%`}
              onChange={(value) =>
                edit((now) => placeOverlay(now, passPointer, uniform, axis, value))
              }
            />
          ))}
          <NoteText>
            Percentages of the frame, so the overlay lands the same at any output size.
          </NoteText>
        </>
      ) : (
        <NoteText>
          This overlay predates placement, so its shader has nothing to move. Add the overlay again
          to get the controls.
        </NoteText>
      )}
    </InspectorSection>
  );
}
