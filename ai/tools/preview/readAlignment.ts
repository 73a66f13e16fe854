/*
 * Measures the tracked face in the running engine and sets the numbers beside the transforms of
 * the project's models, so that the assistant can place things by calculation. The engine's flat
 * landmark list is reduced to eight named points, and from four of these come the center, the size
 * and the crown. Coordinates run from 0 to 1 with y down, rounded to three decimals. Each way of
 * having no usable face gets its own error, telling the assistant what to try next.
 */
import { messageOf } from '../../../base/messageOf';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { getNativeBridge } from '../../../bridge/engine/getNativeBridge';
import { anchorPresetId } from '../../../document/manifest/faceAnchorPresets';
import { findModelEntry } from '../../../document/manifest/modelEntries';
import { assetNameOf } from '../assetNames';
import { modelTransformOf } from '../modelTransform';
import { openProject } from '../openFilter';

type Point = readonly [number, number];

/** Indices in the face mesh. */
const alignmentLandmarks = {
  forehead: 10,
  chin: 152,
  leftCheek: 234,
  rightCheek: 454,
  nose: 1,
  betweenBrows: 168,
  leftEye: 33,
  rightEye: 263,
} as const;

/**
 * A point is null when the engine delivered fewer landmarks than its index needs.
 */
type Landmarks = Readonly<Record<keyof typeof alignmentLandmarks, Point | null>>;

export async function readAlignment(): Promise<AiToolResult> {
  const bridge = getNativeBridge();
  // An engine without this method can't be helped by a retry, so the answer points to
  // observe_frame.
  if (!bridge?.readLandmarks) return withoutLandmarks;
  let read: Awaited<ReturnType<typeof bridge.readLandmarks>>;
  try {
    read = await bridge.readLandmarks();
  } catch (error) {
    return { error: `landmark read failed: ${messageOf(error)}` };
  }
  if (!read.ok) {
    return {
      error:
        'Landmarks unavailable — call start_preview first and make sure the preview is running.',
    };
  }
  const { count, data } = read;
  // Written as a negated comparison so that a missing count or NaN is turned away along with 0.
  if (!(count > 0) || !data) {
    return {
      error: 'No face is currently tracked in the preview. Let start_preview settle, then retry.',
    };
  }
  const face = measureFace(pointsIn(data, count));
  return face
    ? { ok: true, note: howToAlign, face, models: describeModels() }
    : { error: 'Core face landmarks are missing from this frame.' };
}

const withoutLandmarks: AiToolResult = {
  error: 'Live landmarks are unavailable on this engine build — use observe_frame instead.',
};

/**
 * Also hides floating-point remainders: 0.7 - 0.3 is not exactly 0.4 before it is rounded.
 */
const round3 = (value: number) => Math.round(value * 1000) / 1000;

/**
 * The data holds x and y in turn, so landmark 152 is found at 304 and 305. The count is in
 * landmarks, not in numbers.
 */
function pointsIn(data: Float32Array, count: number): Landmarks {
  const points = Object.entries(alignmentLandmarks).map(([name, index]) => [
    name,
    index < count ? [round3(data[index * 2]!), round3(data[index * 2 + 1]!)] : null,
  ]);
  return Object.fromEntries(points) as Landmarks;
}

/**
 * Needs all four outline points and gives undefined without them. The nose, brow and eye points
 * may be null and are passed on like that.
 */
function measureFace(points: Landmarks) {
  const { forehead, chin, leftCheek, rightCheek } = points;
  if (!forehead || !chin || !leftCheek || !rightCheek) return undefined;
  // Works out one formula for x and then for y.
  const perAxis = (value: (axis: 0 | 1) => number): Point => [round3(value(0)), round3(value(1))];
  // The center is the mean of these four, not the nose. Cheeks at x 0.3 and 0.7 with forehead and
  // chin at 0.5 give 0.5.
  const outline = [forehead, chin, leftCheek, rightCheek];
  return {
    center: perAxis((axis) => outline.reduce((sum, point) => sum + point[axis], 0) / 4),
    faceWidth: distance(leftCheek, rightCheek),
    faceHeight: distance(forehead, chin),
    ...points,
    // The mesh ends at the forehead; the head goes on.
    crown: perAxis((axis) => forehead[axis] + 0.6 * (forehead[axis] - chin[axis])),
  };
}

const distance = (a: Point, b: Point) => round3(Math.hypot(a[0] - b[0], a[1] - b[1]));

/**
 * The face can be measured without an open project; the list is then empty.
 */
function describeModels() {
  const project = openProject();
  if (!project) return [];
  const { manifest, assets } = project;
  return assets
    .filter(({ type }) => type === 'model')
    .map((model) => ({
      id: assetNameOf(manifest, model),
      transform: modelTransformOf(manifest, model),
      attachedTo: anchorPresetId(findModelEntry(manifest, model)?.entry.faceAnchor) ?? null,
    }));
}

/**
 * Speaks of crown, nose and center by the names of the fields in the result, so these have to
 * change together.
 */
const howToAlign =
  'All face coordinates are 0..1 with y down (0 is the top). A hat sits at crown, glasses at nose or between the eyes, a mask covers center. Make one set_model_transform change from these numbers, then check with read_alignment or a single observe_frame. Pin whatever must ride a moving part of the face with attachTo first: mustache "philtrum", beard or goatee "chin", glasses "noseBridge", monocle "eyeLeft" or "eyeRight". Its position and rotation then become small offsets from that point.';
