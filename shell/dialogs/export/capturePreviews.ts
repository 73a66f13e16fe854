import { pause } from '../../../base/pause';
import { usePreviewSource } from '../../../engine/previewSource';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import type { ExportRequest } from './exportRequest';

const readinessLimitMs = 45_000;
const pollMs = 100;

/** Has the engine preview record what the wanted outputs need; nothing when they need nothing. */
export async function capturePreviews(request: ExportRequest) {
  const { outputs, durationSeconds, posterTimeSeconds, previewQuality, onProgress } = request;
  const isRecording = outputs.mp4 || outputs.webp || outputs.gif;
  if (!isRecording && !outputs.png) return undefined;
  onProgress({
    label: 'Preparing preview engine',
    detail: 'Loading the selected video',
    value: 0.15,
  });
  await startPreviewSource();
  const capture = await readyCapture();
  const report = (fraction: number) =>
    onProgress({
      label: isRecording ? 'Recording filtered preview' : 'Capturing poster frame',
      detail: isRecording
        ? `${Math.min(durationSeconds, fraction * durationSeconds).toFixed(1)} of ${durationSeconds} sec`
        : `${posterTimeSeconds.toFixed(1)} sec`,
      value: 0.2 + 0.36 * fraction,
    });
  // The engine first changes its picture's size, which takes a while and tells nothing.
  report(0);
  return capture({
    durationSeconds: isRecording ? durationSeconds : 0,
    posterTimeSeconds,
    quality: previewQuality,
    onProgress: report,
  });
}

/** A live camera can't be recorded the same way twice: the sample video takes its place, and stays. */
async function startPreviewSource(): Promise<void> {
  const source = usePreviewSource.getState();
  if (source.kind === 'camera') {
    useEnginePreview.getState().stop?.();
    source.setPlaying(false);
    source.chooseBundled('sample-video');
    // Lets the panel see the new source before it is told to play.
    await pause();
    // The camera's run must not pass for the one to capture.
    await readiness(() => !useEnginePreview.getState().running || undefined);
  }
  if (!usePreviewSource.getState().playing) source.setPlaying(true);
}

function readyCapture() {
  return readiness(() => {
    const { running, capture } = useEnginePreview.getState();
    return running && capture ? capture : undefined;
  });
}

async function readiness<Found>(look: () => Found | undefined): Promise<Found> {
  const end = performance.now() + readinessLimitMs;
  for (;;) {
    const found = look();
    if (found !== undefined) return found;
    if (performance.now() >= end) break;
    await pause(pollMs);
  }
  throw new Error(
    'The engine preview did not become ready. Open Preview and check its error before exporting previews.',
  );
}
