import { type KeyboardEvent, memo, useContext } from 'react';
import type { MediaLayer, Vec2 } from '../../../document/filterManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { type FrameBox, mediaLayerRect, mediaTransform } from '../../store/layoutGeometry';
import { useShellUi } from '../../store/shellUi';
import { moveMedia, nudgeMedia } from './dragLayer';
import styles from './LayoutCanvas.module.css';
import { LayoutMediaPreview } from './LayoutMediaPreview';
import { BeginDragContext } from './layerDragging';
import { mediaName, mediaSelection } from './placedLayers';
import { useMediaAsset, useMediaLayer } from './usePlacedLayers';

interface MediaItemProps {
  readonly index: number;
  readonly id: string;
  readonly isSelected: boolean;
  readonly faceBox: FrameBox;
  readonly frameAspect: number;
}

const blendModes = new Set(['multiply', 'screen']);

const arrows: Readonly<Record<string, Vec2>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};
const fineStep = 0.0025;
const coarseStep = 0.01;

/** A media layer on the canvas: press to select, drag to place. */
export const MediaItem = memo(function MediaItem(props: MediaItemProps) {
  const { index, id, isSelected, faceBox, frameAspect } = props;
  const beginDrag = useContext(BeginDragContext);
  const layer = useMediaLayer(index);
  const asset = useMediaAsset(index);
  if (!layer) return null;
  const { opacity = 1, blendMode = '', source, fit } = layer;

  const nudge = (event: KeyboardEvent) => {
    const arrow = arrows[event.key];
    if (!arrow || !isSelected) return;
    event.preventDefault();
    const step = event.shiftKey ? coarseStep : fineStep;
    replaceLayer(index, nudgeMedia(layer, [arrow[0] * step, arrow[1] * step], frameAspect));
  };

  return (
    <button
      type="button"
      aria-label={mediaName(layer) || id}
      aria-pressed={isSelected}
      tabIndex={isSelected ? 0 : -1}
      className={styles.media}
      style={{
        ...mediaBoxStyle(layer, faceBox),
        opacity,
        mixBlendMode: blendModes.has(blendMode) ? (blendMode as 'multiply') : undefined,
      }}
      onPointerDown={(event) => {
        useShellUi.getState().select(mediaSelection(layer, id));
        beginDrag(event, { layer, index }, moveMedia);
      }}
      onKeyDown={nudge}
    >
      <LayoutMediaPreview asset={asset} hasSource={!!source} stretch={fit === 'stretch'} />
    </button>
  );
});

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

function replaceLayer(index: number, layer: MediaLayer): void {
  const { project, updateManifest } = useProjectStore.getState();
  const layers = project?.manifest.layers;
  if (layers) updateManifest({ ...project.manifest, layers: layers.with(index, layer) });
}
