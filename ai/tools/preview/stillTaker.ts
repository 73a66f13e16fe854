import type { CapturePreview, PreviewCapture } from '../../../engine/previewCapture';
import { useEnginePreview } from '../../../engine/useEnginePreview';

const limitMs = 4_000;

/** Takes a still of the preview, however long the machine needs for one. */
export class StillTaker {
  private pending:
    | { readonly by: CapturePreview; readonly still: Promise<PreviewCapture> }
    | undefined;

  /**
   * Gives up the wait after some seconds, but not the capture: the next call waits for the same one,
   * since another would only queue up behind it. Undefined while no preview can be captured.
   */
  async take(): Promise<PreviewCapture | undefined> {
    const { capture } = useEnginePreview.getState();
    if (!capture) return undefined;
    if (this.pending?.by !== capture) {
      const still = capture({ durationSeconds: 0, posterTimeSeconds: 0 });
      this.pending = { by: capture, still };
      const forget = () => {
        if (this.pending?.still === still) this.pending = undefined;
      };
      still.then(forget, forget);
    }
    let timer: ReturnType<typeof setTimeout> | undefined;
    const limit = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error('the capture did not return within 4 s')), limitMs);
    });
    return Promise.race([this.pending.still, limit]).finally(() => clearTimeout(timer));
  }
}
