/*
 * Shows the output frame as a flat canvas on which layers are pressed, dragged and nudged. The
 * canvas reads layers and files from the project store and the selection from the shell store, and
 * hands them down to the items and to the one frame with handles. Items and handles start drags
 * through a function passed by context, which is bound to the canvas element; edits go into the
 * project store, and the canvas draws again from there. Arrow keys take a shorter way and replace
 * the selected layer directly.
 */
import {
  Activity,
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  useMemo,
  useRef,
} from 'react';
import type { Vec2 } from '../../../document/filterManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { layoutFaceBox } from '../../../scene/geometry/layoutGeometry';
import { keyNames } from '../../../ui/keyNames';
import { useShellUi } from '../../../workbench/shellUi';
import type { StageTool } from '../rail/stageTools';
import { nudgeMedia } from './dragLayer';
import { FaceSilhouette } from './FaceSilhouette';
import styles from './LayoutCanvas.module.css';
import { BeginDragContext, useLayerDragging } from './layerDragging';
import { MediaFrame } from './MediaFrame';
import { MediaItem } from './MediaItem';
import { placedLayers } from './placedLayers';
import { replaceLayer } from './replaceLayer';
import { TextGeometryLog } from './TextGeometryLog';
import { TextFrame, TextItem } from './TextItem';
import { useFrameAspect, useOutputHeight } from './useFrameAspect';
import { useLayerFonts } from './useLayerFonts';
import { useMediaAspectFit } from './useMediaAspectFit';

/**
 * One shared array for the time without a project. A new one on each read would look like a
 * changed value to the store hook and make it render again.
 */
const noAssets: readonly ProjectAsset[] = [];

/**
 * Directions on the screen, with y growing downwards: ArrowUp lowers y.
 */
const arrows: Readonly<Record<string, Vec2>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};
/**
 * A tool that is missing here falls back to the words for placing.
 */
const dragNotes: Readonly<Partial<Record<StageTool, string>>> = {
  rotate: 'Drag to rotate',
  resize: 'Drag to resize',
};
const handlesNote =
  'corners resize and keep the shape (hold ⌘ to reshape the box) · the top handle rotates';

interface LayoutCanvasProps {
  readonly tool?: StageTool;
}

/**
 * Fractions, not pixels: one fine step takes a picture in the frame from 0.5 to 0.5025, one coarse
 * step to 0.51.
 */
const fineStep = 0.0025;
const coarseStep = 0.01;

/** The output frame, flat, where the author places pictures and texts by hand. */
export function LayoutCanvas({ tool = 'select' }: LayoutCanvasProps) {
  const isShown = useShellUi((shell) => shell.stageView === 'layout');
  // Called outside the Activity, whose hidden mode takes down the effects within it, so hiding the
  // canvas does not stop the fitting.
  useMediaAspectFit();
  // Hidden, the canvas keeps its state but lets go of pictures, fonts and timers.
  return (
    <Activity mode={isShown ? 'visible' : 'hidden'}>
      <Canvas tool={tool} />
    </Activity>
  );
}

const deselect = () => useShellUi.getState().select(null);

/**
 * A press bubbles up to here from items and handles too. They are buttons, and the press may land
 * on a child such as the picture, hence the search upwards; without it the selection just made on
 * the item would be cleared again.
 */
function pressBeside({ target }: PointerEvent): void {
  if (!(target as Element).closest('button')) deselect();
}

function Canvas({ tool }: Required<LayoutCanvasProps>) {
  const canvas = useRef<HTMLElement>(null);
  const beginDrag = useLayerDragging(canvas);
  const layers = useProjectStore(({ project }) => project?.manifest.layers);
  const metadata = useProjectStore(({ project }) => project?.manifest.metadata);
  const entries = useProjectStore(({ project }) => project?.manifest.assets);
  const assets = useProjectStore(({ project }) => project?.assets ?? noAssets);
  const selectedId = useShellUi((shell) => shell.selection?.id);
  const frameAspect = useFrameAspect();
  const outputHeight = useOutputHeight();
  // Kept while the aspect stays the same: the box goes to memoized components, which a new object
  // on each render would make draw again.
  const faceBox = useMemo(() => layoutFaceBox(frameAspect), [frameAspect]);
  const fonts = useLayerFonts();

  // The index that comes with a placed layer is its place in the manifest's list, not in the split
  // lists, and edits are addressed by it.
  const { texts, media } = placedLayers({ layers, metadata });
  // The shell stores the id with a prefix, such as "layer:photo" for "photo". The search takes the
  // first match and the items below compare indexes, so if two pictures share an id, one of them
  // shows as selected.
  const isSelected = ({ id }: { readonly id: string }) => selectedId === `layer:${id}`;
  const selectedText = texts.find(isSelected);
  const selectedMedia = media.find(isSelected);

  // A text has no angle: it is moved then, too.
  const dragNote = selectedText && tool === 'rotate' ? undefined : dragNotes[tool];

  // Here and not on the item, which a press on its handles takes the focus from.
  const handleKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape') deselect();
    const arrow = arrows[event.key];
    // Arrows act on a selected picture alone. With a text or nothing selected the key keeps its
    // usual effect in the browser.
    if (!arrow || !selectedMedia) return;
    // Otherwise the arrow could scroll the page as well.
    event.preventDefault();
    const step = event.shiftKey ? coarseStep : fineStep;
    const { layer, index } = selectedMedia;
    replaceLayer(index, () => nudgeMedia(layer, [arrow[0] * step, arrow[1] * step], frameAspect));
  };

  return (
    <BeginDragContext value={beginDrag}>
      <div className={styles.view} onPointerDown={pressBeside}>
        <div className={styles.room}>
          <section
            ref={canvas}
            aria-label="Media layout canvas"
            className={styles.canvas}
            style={{ '--aspect': frameAspect } as CSSProperties}
            onKeyDown={handleKey}
          >
            <FaceSilhouette box={faceBox} />
            <div className={styles.safeArea} />
            {texts.map(({ listKey, ...text }) => (
              <TextItem
                key={listKey}
                {...text}
                isSelected={text.index === selectedText?.index}
                tool={tool}
                fonts={fonts}
                outputHeight={outputHeight}
              />
            ))}
            {media.map(({ listKey, ...item }) => (
              <MediaItem
                key={listKey}
                {...item}
                isSelected={item.index === selectedMedia?.index}
                tool={tool}
                faceBox={faceBox}
                entries={entries}
                assets={assets}
              />
            ))}
            {selectedText && (
              <TextFrame
                layer={selectedText.layer}
                index={selectedText.index}
                fonts={fonts}
                outputHeight={outputHeight}
              />
            )}
            {selectedMedia && (
              <MediaFrame
                layer={selectedMedia.layer}
                index={selectedMedia.index}
                name={selectedMedia.name}
                faceBox={faceBox}
              />
            )}
          </section>
        </div>
        <p className={styles.note}>{keyNames(`${dragNote ?? 'Drag to place'} · ${handlesNote}`)}</p>
      </div>
      {!!globalThis.KELVRA_TEXT_DEBUG && <TextGeometryLog />}
    </BeginDragContext>
  );
}
