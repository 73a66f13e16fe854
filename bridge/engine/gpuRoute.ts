/*
 * Moves each picture through WebGL2 capture, engine upload, optional face tracking and engine
 * rendering, then reads the result back and paints it when the canvas needs it. `createGpuRoute`
 * builds the route only when both the capture and the presenter exist. The route owns those two
 * and one reusable output buffer, while the counters belong to the caller and record why a draw
 * painted nothing. The steps inside `draw` depend on their order, since each works on what the one
 * before left in the engine.
 */
import { type CanvasPresenter, createPresenter } from './canvasPresenter';
import {
  type BackgroundEngine,
  type CoreFunctions,
  type EngineLibrary,
  type GpuFrameFunctions,
  unpackSize,
} from './engineLibrary';
import { createCapture, type FrameCapture } from './frameCapture';
import {
  type FrameRoute,
  ignoreFailure,
  type LoopFrame,
  type NoFrameCounters,
  renderFailure,
  type SourcePicture,
} from './frameRoute';
import { type StageTimes, timeStage } from './loopStats';
import { inferenceSize } from './sourceGeometry';

/** Gives a route, or which part of WebGL2 frame transport is missing. */
export function createGpuRoute(
  { core, background }: EngineLibrary,
  gpu: GpuFrameFunctions,
  canvas: HTMLCanvasElement,
  frame: LoopFrame,
  counters: NoFrameCounters,
): GpuRoute | { readonly hasCapture: boolean } {
  const capture = createCapture(frame);
  const presenter = capture && createPresenter(canvas, frame);
  // The presenter is tried only once a capture exists, so `hasCapture: true` in the other result
  // means that the presenter is what could not be made. The capture is then disposed, as no route
  // will own it.
  if (capture && presenter)
    return new GpuRoute(core, gpu, capture, presenter, frame, counters, background);
  capture?.dispose();
  return { hasCapture: capture !== null };
}

/** Pictures are captured and painted with WebGL2, one frame behind, so that nothing waits. */
export class GpuRoute implements FrameRoute {
  readonly path = 'gpu';
  private readonly inference;
  private output: Uint8Array;

  constructor(
    private readonly core: CoreFunctions,
    private readonly gpu: GpuFrameFunctions,
    private readonly capture: FrameCapture,
    private readonly presenter: CanvasPresenter,
    private readonly frame: LoopFrame,
    private readonly counters: NoFrameCounters,
    private readonly background: BackgroundEngine | undefined,
  ) {
    this.inference = inferenceSize(frame);
    // Four bytes for each pixel: a 1280 by 720 frame takes 3,686,400 bytes. `paintOutput` replaces
    // the buffer when the engine's output turns out larger.
    this.output = new Uint8Array(frame.width * frame.height * 4);
  }

  draw(picture: SourcePicture, times: StageTimes, toCanvas: boolean): boolean {
    const { gpu, inference } = this;
    const { width, height, infer } = this.frame;
    const { mediaTime } = picture;
    const pixels = timeStage(times, 'grab', () => this.grab(picture));
    // Nothing has reached the engine yet, so giving up here leaves its last picture untouched.
    if (!pixels) {
      this.counters.noFrame += 1;
      return false;
    }
    timeStage(times, 'upload', () => gpu.kelvra_upload_frame(pixels, width, height));
    if (infer) {
      // Tracking runs before the render with the same media time. If it throws, the picture is
      // still rendered.
      timeStage(times, 'infer', () =>
        ignoreFailure(() => gpu.kelvra_face_process(inference.width, inference.height, mediaTime)),
      );
    }
    const isRendered = timeStage(times, 'render', () =>
      gpu.kelvra_render_texture_frame(width, height, mediaTime),
    );
    if (!isRendered) throw renderFailure(this.core);
    return toCanvas ? this.paintOutput(times) : true;
  }

  /** The capture always holds one back. */
  get picturesUnderWay(): number {
    return 1 + (this.background?.picturesUnderWay ?? 0);
  }

  clear(): void {
    this.presenter.clear();
  }

  dispose(): void {
    this.capture.dispose();
    this.presenter.dispose();
  }

  private grab({ source, sourceSize: { width, height }, crop, target }: SourcePicture) {
    // The crop becomes fractions of the source, so the capture needs no source size: x 240 of a
    // 1920 wide source gives 0.125.
    const part = { x: crop.x / width, y: crop.y / height, w: crop.w / width, h: crop.h / height };
    return this.capture.read(source, part, target);
  }

  private paintOutput(times: StageTimes): boolean {
    const { gpu, counters } = this;
    const size = timeStage(times, 'read', () => {
      const packed = gpu.kelvra_read_output_begin();
      // A positive value carries the size of the picture to be read; otherwise the loop's own size
      // is used.
      const { width, height } = packed > 0 ? unpackSize(packed) : this.frame;
      const needed = width * height * 4;
      // The buffer grows but never shrinks, so it can be longer than the picture. That is why the
      // size is handed to the presenter along with the bytes.
      if (this.output.length < needed) this.output = new Uint8Array(needed);
      counters.lastQueued = packed;
      counters.lastGot = gpu.kelvra_read_output_end(this.output, width, height);
      return { width, height };
    });
    // Nothing was read back, so painting now would show old bytes from the buffer.
    if (counters.lastGot <= 0) {
      counters.noOutput += 1;
      return false;
    }
    timeStage(times, 'paint', () => this.presenter.paint(this.output, size.width, size.height));
    return true;
  }
}
