/*
 * Puts one media layer on the canvas as a button that holds its picture. A press selects the layer
 * and starts a drag, whose kind depends on the tool; the changed layer comes back as a new prop.
 * The function that turns a layer into CSS is shared with the selection frame.
 */
import { memo, useContext } from 'react';
import { stringOr } from '../../../base/json';
import type { FilterManifest, MediaLayer } from '../../../document/filterManifest';
import { findProjectFile } from '../../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import {
  type FrameBox,
  mediaLayerRect,
  mediaTransform,
} from '../../../scene/geometry/layoutGeometry';
import { useShellUi } from '../../../workbench/shellUi';
import type { StageTool } from '../rail/stageTools';
import { moveMedia, resizeMedia, turnMedia } from './dragLayer';
import styles from './LayoutCanvas.module.css';
import { LayoutMediaPreview } from './LayoutMediaPreview';
import { BeginDragContext } from './layerDragging';
import { mediaSelection } from './placedLayers';

interface MediaItemProps {
  readonly layer: MediaLayer;
  readonly index: number;
  readonly id: string;
  readonly name: string;
  readonly isSelected: boolean;
  readonly tool: StageTool;
  readonly faceBox: FrameBox;
  /**
   * Just this part of the manifest and not the whole, which is replaced with each edit and would
   * make every memoized item draw again.
   */
  readonly entries: FilterManifest['assets'];
  readonly assets: readonly ProjectAsset[];
}

/** Gripped anywhere, a picture is resized as a text is: down or to the right makes it larger. */
const resizeHere: typeof moveMedia = (start, layer) => resizeMedia(start, layer, 'br');

/**
 * Tools that are not listed move the picture.
 */
const toolDrags: Readonly<Partial<Record<StageTool, typeof moveMedia>>> = {
  rotate: turnMedia,
  resize: resizeHere,
};

/**
 * Another mode in the manifest is drawn as normal blending. The cast further down merely satisfies
 * the type, since "screen" passes through it as well.
 */
const blendModes = new Set(['multiply', 'screen']);

/** A media layer on the canvas: press to select, drag to place, or as the tool says. */
export const MediaItem = memo(function MediaItem(props: MediaItemProps) {
  const { layer, index, id, name, isSelected, tool, faceBox, entries, assets } = props;
  const { opacity = 1, blendMode = '', source, fit } = layer;
  const beginDrag = useContext(BeginDragContext);
  const asset = findProjectFile({ assets: entries }, assets, stringOr(layer.source));
  return (
    <button
      type="button"
      aria-label={name}
      aria-pressed={isSelected}
      tabIndex={isSelected ? 0 : -1}
      className={styles.media}
      style={{
        ...mediaBoxStyle(layer, faceBox),
        opacity,
        mixBlendMode: blendModes.has(blendMode) ? (blendMode as 'multiply') : undefined,
      }}
      onPointerDown={(event) => {
        // Selecting happens on the press rather than on the click, so a drag also selects what it
        // moves.
        useShellUi.getState().select(mediaSelection({ id, name }));
        beginDrag(event, { layer, index }, toolDrags[tool] ?? moveMedia);
      }}
    >
      <LayoutMediaPreview
        key={asset?.id}
        asset={asset}
        hasSource={!!source}
        stretch={fit === 'stretch'}
      />
    </button>
  );
});

/**
 * Turns the centre and size, in fractions of the frame, into the corner that CSS needs: a centre
 * of 0.5 and a width of 0.4 give left 30% and width 40%. CSS rotates about the middle of the box
 * by default, so the angle leaves the centre in place.
 */
export function mediaBoxStyle(layer: MediaLayer, faceBox: FrameBox) {
  const { cx, cy, w, h } = mediaLayerRect(layer, faceBox);
  return {
    left: `${(cx - w / 2) * 100}%`,
    top: `${(cy - h / 2) * 100}%`,
    width: `${w * 100}%`,
    height: `${h * 100}%`,
    rotate: `${mediaTransform(layer).rotation}deg`,
  };
}
