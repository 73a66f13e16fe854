import { type RefObject, useEffect, useRef } from 'react';
import styles from './Reshape2dPreviewOverlay.module.css';
import { ReshapeOverlay } from './reshapeOverlay';

interface Reshape2dPreviewOverlayProps {
  /** The canvas with the engine's picture. */
  readonly canvasRef: RefObject<HTMLCanvasElement | null>;
  /** The preview runs. */
  readonly active: boolean;
}

/** Shows the face warp over the preview of an engine that can't warp by itself. */
export function Reshape2dPreviewOverlay({ canvasRef, active }: Reshape2dPreviewOverlayProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const overlay = useRef<ReshapeOverlay>(null);
  useEffect(() => {
    // Outlives the runs: what the engine lacks, it still lacks in the next one.
    overlay.current ??= new ReshapeOverlay();
    return active ? overlay.current.follow(canvasRef, canvas) : undefined;
  }, [canvasRef, active]);
  return (
    <div className={styles.layer}>
      <canvas ref={canvas} hidden className={styles.canvas} />
    </div>
  );
}
