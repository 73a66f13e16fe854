import { Activity, type CSSProperties, useMemo, useRef } from 'react';
import { layoutFaceBox } from '../../store/layoutGeometry';
import { useShellUi } from '../../store/shellUi';
import { FaceSilhouette } from './FaceSilhouette';
import styles from './LayoutCanvas.module.css';
import { BeginDragContext, useLayerDragging } from './layerDragging';
import { MediaAspectFit } from './MediaAspectFit';
import { MediaFrame } from './MediaFrame';
import { MediaItem } from './MediaItem';
import { TextGeometryLog } from './TextGeometryLog';
import { TextFrame, TextItem } from './TextItem';
import { useFrameAspect, useOutputHeight } from './useFrameAspect';
import { useLayerFonts } from './useLayerFonts';
import { usePlacedLayers } from './usePlacedLayers';

/** The output frame, flat, where the author places pictures and texts by hand. */
export function LayoutCanvas() {
  const isShown = useShellUi((shell) => shell.stageView === 'layout');
  return (
    <>
      <MediaAspectFit />
      {/* Hidden, the canvas keeps its state but lets go of pictures, fonts and timers. */}
      <Activity mode={isShown ? 'visible' : 'hidden'}>
        <Canvas />
      </Activity>
    </>
  );
}

function Canvas() {
  const canvas = useRef<HTMLElement>(null);
  const beginDrag = useLayerDragging(canvas);
  const layers = usePlacedLayers();
  const selectedId = useShellUi((shell) => shell.selection?.id);
  const frameAspect = useFrameAspect();
  const outputHeight = useOutputHeight();
  const faceBox = useMemo(() => layoutFaceBox(frameAspect), [frameAspect]);
  const fonts = useLayerFonts();

  const selected = layers.find(({ id }) => selectedId === `layer:${id}`);
  const texts = layers.filter(({ type }) => type === 'text');
  const media = layers.filter(({ type }) => type === 'media');

  return (
    <BeginDragContext value={beginDrag}>
      <div className={styles.view}>
        <div className={styles.room}>
          <section
            ref={canvas}
            aria-label="Media layout canvas"
            className={styles.canvas}
            style={{ '--aspect': frameAspect } as CSSProperties}
          >
            <FaceSilhouette box={faceBox} />
            <div className={styles.safeArea} />
            {texts.map((text) => (
              <TextItem
                key={text.listKey}
                index={text.index}
                id={text.id}
                isSelected={text === selected}
                fonts={fonts}
                outputHeight={outputHeight}
              />
            ))}
            {media.map((item) => (
              <MediaItem
                key={item.listKey}
                index={item.index}
                id={item.id}
                isSelected={item === selected}
                faceBox={faceBox}
                frameAspect={frameAspect}
              />
            ))}
            {selected?.type === 'text' && (
              <TextFrame index={selected.index} fonts={fonts} outputHeight={outputHeight} />
            )}
            {selected?.type === 'media' && (
              <MediaFrame index={selected.index} id={selected.id} faceBox={faceBox} />
            )}
          </section>
        </div>
        <p className={styles.note}>
          Drag to place · corners resize and keep the shape (hold ⌘ to reshape the box) · the top
          handle rotates
        </p>
      </div>
      {!!globalThis.KELVRA_TEXT_DEBUG && <TextGeometryLog />}
    </BeginDragContext>
  );
}
