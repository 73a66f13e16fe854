import { getNativeBridge } from '../../../bridge/engine/getNativeBridge';
import { drawWarpGrid } from '../drawWarpGrid';
import { buildReshapeWarpGrid, type FaceFit, fitDetectedLandmarks } from '../landmarkWarp';
import { isReshape2dNeutral, type Reshape2dAsset } from '../reshape2dAsset';
import { currentReshape2dAsset } from '../reshapeSession';

const columns = 20;
const rows = 24;

interface CanvasPlace {
  readonly current: HTMLCanvasElement | null;
}

/** Draws the preview's picture once more, warped after the face that the engine tracks. */
export class ReshapeOverlay {
  /** The engine can't tell where the face is, so there is no use in asking again. */
  private isOff = false;

  /** From frame to frame, until the returned function is called. */
  follow(preview: CanvasPlace, overlay: CanvasPlace): () => void {
    let isEnded = false;
    let isReading = false;
    let frame = 0;
    const show = (isShown: boolean) => {
      if (overlay.current) overlay.current.hidden = !isShown;
    };
    const update = async () => {
      isReading = true;
      try {
        const asset = currentReshape2dAsset();
        const fit = await this.findFace(asset, preview.current);
        if (!isEnded) show(fit !== undefined && draw(asset, fit, preview.current, overlay.current));
      } catch {
        // The next frame tries again.
        if (!isEnded) show(false);
      } finally {
        isReading = false;
      }
    };
    const tick = () => {
      if (!isReading) void update();
      frame = requestAnimationFrame(tick);
    };
    frame = requestAnimationFrame(tick);
    return () => {
      isEnded = true;
      cancelAnimationFrame(frame);
      show(false);
    };
  }

  private async findFace(
    asset: Reshape2dAsset,
    preview: HTMLCanvasElement | null,
  ): Promise<FaceFit | undefined> {
    if (this.isOff || !preview?.width || !preview.height || isReshape2dNeutral(asset)) return;
    const bridge = getNativeBridge();
    if (!bridge?.readLandmarks) {
      this.isOff = true;
      return;
    }
    const answer = await bridge.readLandmarks();
    if (!answer.ok) {
      this.isOff = 'unavailable' in answer;
      return;
    }
    const { count, data } = answer;
    if (!count || !data) return;
    return fitDetectedLandmarks(data, count, preview.width, preview.height);
  }
}

function draw(
  asset: Reshape2dAsset,
  fit: FaceFit,
  preview: HTMLCanvasElement | null,
  overlay: HTMLCanvasElement | null,
): boolean {
  const paint = overlay?.getContext('2d');
  if (!overlay || !paint || !preview) return false;
  // Setting a size clears the canvas, even to the same.
  if (overlay.width !== preview.width || overlay.height !== preview.height) {
    overlay.width = preview.width;
    overlay.height = preview.height;
  }
  paint.clearRect(0, 0, overlay.width, overlay.height);
  drawWarpGrid(paint, preview, buildReshapeWarpGrid(asset, fit, columns, rows));
  return true;
}
