/*
 * Lays an outline with a name, a rotate handle and four corner handles over the selected picture.
 * It takes its box from the same function as the picture, so both stay together, turned or not. A
 * press on a handle passes the layer, its index and the matching kind of drag to the function from
 * the context, whatever tool is chosen.
 */
import { type PointerEvent, useContext } from 'react';
import type { MediaLayer } from '../../../document/filterManifest';
import type { FrameBox } from '../../../scene/geometry/layoutGeometry';
import { type Corner, resizeMedia, rotateMedia } from './dragLayer';
import styles from './LayoutCanvas.module.css';
import { BeginDragContext } from './layerDragging';
import { mediaBoxStyle } from './MediaItem';

interface MediaFrameProps {
  readonly layer: MediaLayer;
  readonly index: number;
  readonly name: string;
  readonly faceBox: FrameBox;
}

const corners: readonly Corner[] = ['tl', 'tr', 'bl', 'br'];

/** Outline and handles of the selected media layer, above everything else on the canvas. */
export function MediaFrame({ layer, index, name, faceBox }: MediaFrameProps) {
  const beginDrag = useContext(BeginDragContext);
  // Makes one press handler per corner. The corner gripped follows the pointer while the opposite
  // one stays: with "tl" the bottom right is fixed.
  const resize = (corner: Corner) => (event: PointerEvent) =>
    beginDrag(event, { layer, index }, (start, media) => resizeMedia(start, media, corner));

  return (
    <div className={styles.frame} style={mediaBoxStyle(layer, faceBox)}>
      <span className={styles.tag}>{name}</span>
      <button
        type="button"
        tabIndex={-1}
        aria-label="Rotate media"
        className={styles.rotate}
        onPointerDown={(event) => beginDrag(event, { layer, index }, rotateMedia)}
      />
      {corners.map((corner) => (
        <button
          key={corner}
          type="button"
          tabIndex={-1}
          aria-label={`Resize from ${corner}`}
          data-corner={corner}
          className={styles.handle}
          onPointerDown={resize(corner)}
        />
      ))}
    </div>
  );
}
