/*
 * Starts and stops the live preview for the assistant and hands it single frames. Starting selects
 * the stage and the bundled source, then tries stills until one arrives; observing needs a preview
 * that is already playing and has a capture registered. Both loops use one StillTaker for the
 * whole wait and share a time limit that depends on whether the engine is running. What the engine
 * could not draw travels with the frame as a note.
 */
import { toBase64 } from '../../../base/base64';
import { messageOf } from '../../../base/messageOf';
import { pause } from '../../../base/pause';
import type { AiToolResult } from '../../../bridge/aiRecords';
import type { PreviewCapture } from '../../../engine/previewCapture';
import { usePreviewSource } from '../../../engine/previewSource';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { useShellUi } from '../../../workbench/shellUi';
import { openProject } from '../openFilter';
import { StillTaker } from './stillTaker';

/**
 * Holds while the engine isn't reported as running; once it is, the slow limit takes over.
 */
const startLimitMs = 16_000;
/** For a machine that does draw, but slowly. Local agents give up on a call soon after. */
const slowLimitMs = 24_000;
const startPauseMs = 400;
const frameLimitMs = 12_000;
const settleMs = 500;
const retryPauseMs = 800;

export async function startPreview(): Promise<AiToolResult> {
  if (!openProject()) return { error: 'No project is open. Create or open one first.' };
  useShellUi.getState().setStageView('preview');
  const { chooseBundled, setPlaying } = usePreviewSource.getState();
  // Chosen before playing starts, so a camera selected earlier is not what gets played.
  chooseBundled('sample-video');
  setPlaying(true);
  // Kept across the tries: a capture that outlasts one of them is awaited again by the next
  // instead of being started anew.
  const stills = new StillTaker();
  const start = performance.now();
  while (isWithin(startLimitMs, start)) {
    await pause(startPauseMs);
    // The engine may still be starting.
    const still = await stills.take().catch(() => undefined);
    // Nothing came because the capture failed, took too long or isn't registered yet. All three
    // lead to another try.
    if (!still) continue;
    return {
      ok: true,
      source: 'bundled sample person',
      running: true,
      note: 'Call observe_frame to see it.',
    };
  }
  return {
    error:
      'The preview did not reach a running state. The Preview stage is selected and the bundled source is set, but no frame rendered — check that the Preview tab shows the sample person.',
  };
}

export function stopPreview(): AiToolResult {
  usePreviewSource.getState().setPlaying(false);
  return { ok: true };
}

export async function observeFrame(): Promise<AiToolResult> {
  if (!usePreviewSource.getState().playing) {
    return {
      error:
        'The preview is stopped, so there is no frame to look at. Call start_preview, then observe_frame.',
    };
  }
  if (!useEnginePreview.getState().capture) {
    return {
      error:
        'Cannot capture a frame — the preview is not available. Open the Preview tab and call start_preview first.',
    };
  }
  await pause(settleMs);
  const stills = new StillTaker();
  const start = performance.now();
  let reason = '';
  // Checked only between tries, so a last still and the pause after it can run past the limit.
  while (isWithin(frameLimitMs, start)) {
    if (!usePreviewSource.getState().playing) {
      return {
        error:
          'The preview was stopped while waiting for a frame. Call start_preview, then observe_frame.',
      };
    }
    try {
      const still = await stills.take();
      if (still) return describeStill(still);
      reason = 'the preview is rebuilding';
    } catch (error) {
      // The reason is put in front of a full stop below, so "Gone." becomes "Gone".
      reason = messageOf(error).replace(/\.+$/, '');
      // Waiting doesn't start an engine that isn't running, so this message ends the loop at once.
      // startPreview, in contrast, ignores it, since there the engine may still be coming up.
      if (/start the engine preview/i.test(reason)) {
        return {
          error: 'The engine preview is not running. Call start_preview, then observe_frame.',
        };
      }
    }
    await pause(retryPauseMs);
  }
  return {
    error: `Could not capture a frame after waiting: ${reason}. If you just changed a shader or game the preview may still be rebuilding — call start_preview once, then observe_frame again. Do not loop this more than a couple of times.`,
  };
}

/**
 * Asks for the running state at each check. If the engine comes up during a wait, the limit grows
 * to 24 s, still counted from the same start.
 */
function isWithin(limitMs: number, start: number): boolean {
  const { running } = useEnginePreview.getState();
  return performance.now() - start < (running ? slowLimitMs : limitMs);
}

function describeStill({ width, height, png, hasShortTrails }: PreviewCapture): AiToolResult {
  const { notDrawn, broken } = useEnginePreview.getState();
  // Conditions that don't hold leave null, 0, false or undefined here, which the filter removes.
  const notes = [
    notDrawn?.length &&
      `The preview on this computer cannot draw these parts of the filter, so do not take them for missing: ${notDrawn.join(', ')}.`,
    hasShortTrails &&
      'This computer draws too slowly for the trails and echoes of earlier frames to build up in time, so do not take them for missing or too short.',
  ].filter(Boolean);
  // Errors of broken parts go along with the frame, and the result stays ok because there is a
  // picture to look at.
  return {
    ok: true,
    observed: `A ${width}x${height} frame of the current filter on the sample person.`,
    ...(notes.length > 0 && { note: notes.join(' ') }),
    ...(broken.length > 0 && { errors: broken }),
    __image: { mimeType: 'image/png', dataBase64: toBase64(png) },
  };
}
