/*
 * Runs the export against a stubbed `window` that holds the host, while the project, preview
 * source and engine preview stores are the app's own. The fake writer sends progress through
 * `listener` in the middle of its call, so the tests see both how events are mapped and whether
 * the export stops listening. Timers are faked because the waits for a preview would otherwise
 * take real seconds, and a new project with a camera as source is set up before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ExportDeliverablesRequest, ExportProgressEvent } from '../../../bridge/hostRecords';
import { useProjectStore } from '../../../document/store/projectStore';
import { usePreviewSource } from '../../../engine/previewSource';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { exportMetadataDefaults } from './exportMetadata';
import { exportProject } from './exportProject';
import type { ExportDialogProgress } from './exportRequest';

const nothing = { metadata: false, mp4: false, webp: false, gif: false, png: false };

/**
 * Set while an export listens and undefined once it has unsubscribed, so it also shows whether the
 * export cleaned up.
 */
let listener: ((event: ExportProgressEvent) => void) | undefined;
const writeExportDeliverables = vi.fn(async ({ jobId }: ExportDeliverablesRequest) => {
  // Must be dropped for its foreign job id; if it got through, the bar would show 0.58 + 0.42 ×
  // 0.9, about 96 percent.
  listener?.({ jobId: 'other', label: 'Not ours', value: 0.9 });
  listener?.({ jobId, label: 'Encoding MP4', value: 0.5 });
  return { outputDirectory: '/out/x', files: ['x.kelvra'] };
});

const checkExportTarget = vi.fn(async () => {});
const setPaused = vi.fn(async () => {});

/**
 * Every output is off unless a test turns it on. The project is read at the moment of the call, so
 * a project has to be open by then.
 */
function run(outputs: Partial<typeof nothing>, progress: ExportDialogProgress[] = []) {
  return exportProject({
    metadata: exportMetadataDefaults(useProjectStore.getState().project!),
    outputs: { ...nothing, ...outputs },
    durationSeconds: 6,
    posterTimeSeconds: 3,
    previewQuality: 'high',
    parentDirectory: '/out',
    overwrite: false,
    sourceVideoName: 'model-video.mp4',
    onProgress: (step) => progress.push(step),
  });
}

beforeEach(() => {
  vi.useFakeTimers();
  const onExportProgress = (callback: typeof listener) => {
    listener = callback;
    return () => (listener = undefined);
  };
  vi.stubGlobal('window', {
    kelvraNative: { setPaused },
    hostApi: { checkExportTarget, writeExportDeliverables, onExportProgress },
  });
  useProjectStore.getState().createNewProject('hat');
  usePreviewSource.getState().chooseCamera();
});

afterEach(() => {
  useEnginePreview.getState().unregister();
  writeExportDeliverables.mockClear();
  setPaused.mockClear();
  vi.useRealTimers();
});

test('a package alone needs no preview, and the host fills the rest of the bar', async () => {
  const progress: ExportDialogProgress[] = [];
  await run({ metadata: true }, progress);
  // Building gives 3, encrypting 10 and preparing 58; the host's own 0.5 becomes 0.58 + 0.42 × 0.5
  // = 0.79. The foreign event adds no fifth step.
  expect(progress.map(({ value }) => Math.round(value * 100))).toEqual([3, 10, 58, 79]);
  expect(usePreviewSource.getState().kind).toBe('camera');
  expect(listener).toBeUndefined();
});

test('a camera gives way to the sample video, whose own run is recorded', async () => {
  const { register, unregister, registerCapture, registerControls } = useEnginePreview.getState();
  const captured: string[] = [];
  const capture = vi.fn(async () => {
    captured.push(usePreviewSource.getState().kind);
    const bytes = new Uint8Array(1);
    return { webm: bytes, png: bytes, width: 1, height: 1, durationSeconds: 6 };
  });
  registerCapture(capture);
  // Stopping takes the panel a moment, and so does the next start.
  registerControls(
    async () => {},
    () => void setTimeout(unregister, 250),
  );
  register(async () => {});
  const exporting = run({ gif: true });
  await vi.waitFor(() => expect(usePreviewSource.getState().playing).toBe(true));
  // The sample video has been asked to play, but a recording now could still show the camera's
  // run. Nothing may be captured until the next `register` announces a new run.
  expect(captured).toEqual([]);
  register(async () => {});
  await vi.advanceTimersByTimeAsync(200);
  await exporting;
  expect(captured).toEqual(['sample-video']);
  expect(capture).toHaveBeenCalledWith(expect.objectContaining({ durationSeconds: 6 }));
});

test('a preview that never starts ends the export before anything is written', async () => {
  const exporting = run({ png: true });
  // The expectation is attached before the clock moves, because a rejection that nobody handles
  // yet would be reported as an error of its own.
  const failure = expect(exporting).rejects.toThrow('The engine preview did not become ready.');
  await vi.waitFor(() => expect(usePreviewSource.getState().playing).toBe(true));
  await vi.advanceTimersByTimeAsync(46_000);
  await failure;
  expect(writeExportDeliverables).not.toHaveBeenCalled();
});

test('files that are in the way end the export before the previews are made', async () => {
  checkExportTarget.mockRejectedValueOnce(new Error('Already exists: x.'));
  await expect(run({ gif: true })).rejects.toThrow('Already exists: x.');
  // Recording would have set the source playing, so this shows that the target is checked first.
  expect(usePreviewSource.getState().playing).toBe(false);
});

test('a blocker ends the export with its message, and a failing host lets the preview go on', async () => {
  const { updateManifest, project } = useProjectStore.getState();
  writeExportDeliverables.mockRejectedValueOnce(new Error('Already exists: x.'));
  await expect(run({})).rejects.toThrow('Already exists: x.');
  expect(listener).toBeUndefined();
  // The engine is paused once and resumed once, although the write failed in between.
  expect(setPaused.mock.calls).toEqual([[true], [false]]);
  // The export doesn't validate the metadata itself, so this message comes from building the
  // package out of the nameless manifest.
  updateManifest({ ...project!.manifest, name: '' });
  await expect(run({})).rejects.toThrow(/name/i);
});
