/*
 * Draws one source picture at a time on a 2D canvas, with the engine in between. A picture is
 * cropped, mirrored and placed on a hidden canvas of the frame's size, its bytes go to the engine,
 * and the engine's answer is painted on the visible canvas. When inference is on, a smaller copy
 * goes to face tracking before the render. The hidden canvases and the output buffer are made once
 * and reused for each picture.
 */
import {
  type BackgroundEngine,
  type CoreFunctions,
  type EngineLibrary,
  type FrameSize,
  packSize,
} from './engineLibrary';
import {
  type FrameRoute,
  ignoreFailure,
  type LoopFrame,
  renderFailure,
  type SourcePicture,
} from './frameRoute';
import { type StageTimes, timeStage } from './loopStats';
import { inferenceSize } from './sourceGeometry';

/** Uses only what every engine has. Gives null when the canvas can't be drawn on in 2D. */
export function createCanvasRoute(
  { core, background }: EngineLibrary,
  canvas: HTMLCanvasElement,
  frame: LoopFrame,
): FrameRoute | null {
  // Null also when the canvas already holds a context of another kind, such as WebGL.
  const screen = canvas.getContext('2d');
  return screen && new CanvasRoute(core, screen, frame, background);
}

class CanvasRoute implements FrameRoute {
  readonly path = 'canvas2d';
  private readonly grabbed;
  private readonly small;
  private readonly output: ImageData;
  private readonly outputBytes: Uint8Array;

  constructor(
    private readonly core: CoreFunctions,
    private readonly screen: CanvasRenderingContext2D,
    private readonly frame: LoopFrame,
    private readonly background: BackgroundEngine | undefined,
  ) {
    this.grabbed = createReadableCanvas(frame);
    this.small = createReadableCanvas(inferenceSize(frame));
    this.output = new ImageData(frame.width, frame.height);
    // A view of the ImageData's own memory: what the engine writes here is what putImageData
    // paints, with no copy between.
    this.outputBytes = new Uint8Array(this.output.data.buffer);
  }

  /**
   * Gives false when nothing was painted, and throws when the engine reports a failed render.
   */
  draw(picture: SourcePicture, times: StageTimes): boolean {
    const { core } = this;
    const { width, height, infer } = this.frame;
    const pixels = timeStage(times, 'grab', () => this.grab(picture));
    if (infer) timeStage(times, 'infer', () => ignoreFailure(() => this.trackFace()));
    const isRendered = timeStage(times, 'render', () =>
      core.kelvra_render_frame(pixels, width, height),
    );
    if (!isRendered) throw renderFailure(core);
    // The buffer fits exactly one frame of this size, so output of another size is left unread.
    if (core.kelvra_output_size() !== packSize(this.frame)) return false;
    const isRead = timeStage(times, 'read', () =>
      core.kelvra_read_output(this.outputBytes, width, height),
    );
    if (!isRead) return false;
    timeStage(times, 'paint', () => this.screen.putImageData(this.output, 0, 0));
    return true;
  }

  get picturesUnderWay(): number {
    return this.background?.picturesUnderWay ?? 0;
  }

  clear(): void {
    this.screen.fillStyle = 'black';
    this.screen.fillRect(0, 0, this.frame.width, this.frame.height);
  }

  dispose(): void {}

  private grab({ source, crop, target }: SourcePicture): Uint8Array {
    const { grabbed, frame } = this;
    // Black covers the previous picture wherever the target leaves bars, and keeps each pixel
    // opaque.
    grabbed.fillStyle = 'black';
    grabbed.fillRect(0, 0, frame.width, frame.height);
    grabbed.save();
    // Mirroring turns x into width - x: in a frame 720 wide, a target from 100 to 300 lands on 420
    // to 620. Without the restore below, the flip would carry over to the next picture.
    if (frame.mirror) {
      grabbed.translate(frame.width, 0);
      grabbed.scale(-1, 1);
    }
    const from = [crop.x, crop.y, crop.w, crop.h] as const;
    grabbed.drawImage(source, ...from, target.x, target.y, target.w, target.h);
    grabbed.restore();
    return readPixels(grabbed);
  }

  private trackFace(): void {
    const { small, grabbed, core } = this;
    const { width, height } = small.canvas;
    // Copied from the grabbed canvas, not from the source, so the face is found in the same crop
    // and mirroring that the engine renders.
    small.drawImage(grabbed.canvas, 0, 0, width, height);
    core.kelvra_face_process_pixels(readPixels(small), width, height, performance.now() / 1000);
  }
}

function createReadableCanvas({ width, height }: FrameSize): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('this page can draw on no 2D canvas');
  return context;
}

function readPixels(context: CanvasRenderingContext2D): Uint8Array {
  const { width, height } = context.canvas;
  return new Uint8Array(context.getImageData(0, 0, width, height).data.buffer);
}
