/*
 * Shows one of six axis views in the 3D viewport and returns it as a PNG with hints on how to
 * judge it. The call switches the stage to the scene, waits for a capture function to appear in
 * the viewport store, then for the shown models to load, and shoots last. The stage and the axis
 * are set through shared stores, and the capture function is read from one as well.
 */
import { type JsonObject, stringOr } from '../../../base/json';
import { messageOf } from '../../../base/messageOf';
import { pause } from '../../../base/pause';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { listShownModels } from '../../../scene/viewport/models/shownModels';
import {
  type AxisView,
  useViewportStore,
  type ViewportCapture,
} from '../../../scene/viewport/viewportStore';
import { useShellUi } from '../../../workbench/shellUi';
import { noProject, openProject } from '../openFilter';

const axes: readonly AxisView[] = ['front', 'back', 'left', 'right', 'top', 'bottom'];
/**
 * Spent up to twice in a call: once waiting for a capture function, once for the models.
 */
const waitMs = 6_000;
const lookAgainMs = 200;
const cameraMs = 400;

export async function observe3d(args: JsonObject): Promise<AiToolResult> {
  if (!openProject()) return noProject;
  // Lowercased before the lookup, so "LEFT" is accepted and reported back as "left".
  const wanted = stringOr(args.axis).toLowerCase();
  const axis = axes.find((known) => known === wanted);
  if (!axis) return { error: `axis must be one of: ${axes.join(', ')}.` };
  useShellUi.getState().setStageView('scene');
  useViewportStore.getState().setAxisView(axis);
  if (!(await findCapture())) {
    return {
      error: 'The 3D viewport is not available to capture. Open the Scene (3D) view and try again.',
    };
  }
  await modelsOnStage();
  // A viewport that came up meanwhile has its camera elsewhere.
  useViewportStore.getState().setAxisView(axis);
  await pause(cameraMs);
  let picture: string;
  try {
    // Read from the store again, because the viewport may have gone during the waits. In that case
    // the picture stays empty and ends in the empty-frame error.
    const view = await useViewportStore.getState().viewportCapture?.();
    picture = view ? await onGround(view) : '';
  } catch (error) {
    return { error: `viewport capture failed: ${messageOf(error)}` };
  }
  // Keeps what follows the comma of a data URL. An empty picture has no comma: indexOf gives -1,
  // the slice starts at 0 and the result is empty too.
  const dataBase64 = picture.slice(picture.indexOf(',') + 1);
  if (!dataBase64) return { error: 'The viewport returned an empty frame.' };
  return {
    ok: true,
    axis,
    observed: `Orthographic-style ${axis} view of the model on the reference head.`,
    note: 'front/back → judge X (left-right) and Y (up-down); left/right → judge Z (depth) and Y; top/bottom → judge X and Z. Adjust set_model_transform, then re-check from the axis that shows the error.',
    __image: { mimeType: 'image/png', dataBase64 },
  };
}

async function findCapture(): Promise<ViewportCapture | null> {
  const end = performance.now() + waitMs;
  while (true) {
    const { viewportCapture } = useViewportStore.getState();
    // The store is read before the clock, so even the last look can still succeed; past the limit
    // this returns null.
    if (viewportCapture || performance.now() > end) return viewportCapture;
    await pause(lookAgainMs);
  }
}

/** A model that was just added takes a moment to be read. */
async function modelsOnStage(): Promise<void> {
  const project = openProject();
  if (!project) return;
  const { whenModelLoaded } = await import('../../../scene/viewport/models/useLoadedModel');
  const loading = listShownModels(project).map(
    ({ asset }) => asset.data && whenModelLoaded(asset.data),
  );
  // A model that loads too slowly doesn't hold up the picture: after the limit it is taken without
  // it. Assets without data count as loaded at once.
  await Promise.race([Promise.all(loading), pause(waitMs)]);
}

/** Dark models on a transparent ground are lost on the black that some readers put there. */
async function onGround(view: string): Promise<string> {
  const image = new Image();
  image.src = view;
  // Without the decode, the size read below could still be 0.
  await image.decode();
  const canvas = document.createElement('canvas');
  canvas.width = image.naturalWidth;
  canvas.height = image.naturalHeight;
  const context = canvas.getContext('2d')!;
  // The ground has to be painted before the image, which is laid over it.
  context.fillStyle = '#7d8794';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0);
  return canvas.toDataURL('image/png');
}
