/*
 * Paints one frame of the flat view: the composited mask, its border, the optional face guide, the
 * handles of the active picture and the brush ring. Later parts cover earlier ones, so the order
 * of the calls is the stacking order. Positions pass through the frame from texture coordinates to
 * the screen, and the caller has already set the transform to CSS pixels. It keeps no state of its
 * own; the scene argument carries the editor, the colours and the pointer.
 */
import {
  CANONICAL_FACE_TRIANGLES,
  CANONICAL_FACE_UVS,
} from '../../scene/geometry/canonicalFaceMesh';
import { LANDMARK_GROUPS, type LandmarkGroup } from '../../scene/geometry/faceLandmarks';
import { getMaskCompositeCanvas } from '../mask/composite';
import { isBrushTool } from '../mask/maskBrush';
import { findMaskLayer } from '../mask/maskDocument';
import type { useMaskEditor } from '../mask/maskEditor';
import { pictureSize } from './pictureSize';
import {
  type ArtworkHandles,
  artworkHandles,
  maskHandleSize,
  type ScreenPoint,
  shownSide,
  toScreen,
  type UvFrame,
} from './uvFrame';

/**
 * The view passes this list to the hook that reads the CSS variables, and the colour type is made
 * from it, so a colour must be added here before it can be drawn with.
 */
export const uvViewColours = ['--edge', '--accent', '--stage', '--knob'] as const;
type Colours = Readonly<Record<(typeof uvViewColours)[number], string>>;

interface UvScene {
  readonly frame: UvFrame;
  readonly colours: Colours;
  readonly editor: ReturnType<typeof useMaskEditor.getState>;
  readonly pointer: ScreenPoint | null;
}

/**
 * Scale at which the triangle mesh joins the guide; below it the lines would crowd together.
 */
const wireframeFrom = 2.5;

/** Draws the mask, flat, with what helps to find one's way on it. */
export function drawUvView(context: CanvasRenderingContext2D, scene: UvScene): void {
  const { frame, colours, editor, pointer } = scene;
  context.clearRect(0, 0, frame.width, frame.height);
  // The texture's origin gives the top left corner, and one side length is enough because the
  // texture is square.
  const { x, y } = toScreen(frame, { u: 0, v: 0 });
  const side = shownSide(frame);
  context.imageSmoothingQuality = 'high';
  context.drawImage(getMaskCompositeCanvas(editor.doc.resolution), x, y, side, side);
  context.strokeStyle = colours['--edge'];
  context.lineWidth = 1;
  context.strokeRect(x, y, side, side);

  if (editor.faceGuide) drawGuide(context, frame, colours);
  const active = findMaskLayer(editor.doc, editor.activeLayerId);
  // Handles follow the active layer, not the tool, so they also show while a brush is chosen.
  if (active?.kind === 'image') {
    drawHandles(context, artworkHandles(frame, active, pictureSize(active)), colours['--accent']);
  }
  if (pointer && isBrushTool(editor.tool)) drawBrushRing(context, scene, pointer);
}

const outlines: readonly LandmarkGroup[] = [
  'FACE_OVAL',
  'LEFT_EYE',
  'RIGHT_EYE',
  'LIPS_OUTER',
  'LIPS_INNER',
];
/**
 * Filled with the stage colour so that the eyes and the mouth read as holes in the face.
 */
const openings: readonly LandmarkGroup[] = ['LEFT_EYE', 'RIGHT_EYE', 'LIPS_INNER'];
const dots: readonly LandmarkGroup[] = [
  'NOSE',
  'LEFT_CHEEK',
  'RIGHT_CHEEK',
  'FOREHEAD',
  'LEFT_EYEBROW',
  'RIGHT_EYEBROW',
];

function drawGuide(context: CanvasRenderingContext2D, frame: UvFrame, colours: Colours): void {
  const at = (landmark: number) => {
    // A landmark without coordinates falls back to the texture's origin instead of failing.
    const [u, v] = CANONICAL_FACE_UVS[landmark] ?? [0, 0];
    return toScreen(frame, { u, v });
  };
  // Joins the groups into one path, so one fill or stroke covers them all at a single opacity.
  const outline = (groups: readonly LandmarkGroup[]) => {
    const path = new Path2D();
    for (const group of groups) path.addPath(polygon(LANDMARK_GROUPS[group].map(at)));
    return path;
  };
  // Keeps the lowered opacity from leaking into the handles and the brush ring, which are drawn
  // afterwards.
  context.save();
  context.fillStyle = colours['--accent'];
  context.strokeStyle = colours['--accent'];
  // Each fill or stroke takes the opacity set just before it, so these pairs have to move
  // together.
  context.globalAlpha = 0.06;
  context.fill(outline(['FACE_OVAL']));
  context.globalAlpha = 0.3;
  context.fillStyle = colours['--stage'];
  context.fill(outline(openings));
  context.globalAlpha = 0.75;
  context.lineWidth = 1.25;
  context.stroke(outline(outlines));

  context.globalAlpha = 0.55;
  context.fillStyle = colours['--accent'];
  // Dots grow with the zoom within limits: scale 1 gives 1.1, scale 0.5 is lifted to 0.8 and scale
  // 3 is held at 2.4.
  const radius = Math.min(Math.max(1.1 * frame.scale, 0.8), 2.4);
  for (const landmark of dots.flatMap((group) => LANDMARK_GROUPS[group])) {
    drawDot(context, at(landmark), radius);
  }
  if (frame.scale >= wireframeFrom) {
    context.globalAlpha = 0.1;
    context.lineWidth = 0.5;
    const wires = new Path2D();
    // The mesh is a flat list with three landmark indices for each triangle, hence the step of 3.
    // All triangles go into one path, so an edge shared by two of them isn't drawn twice as
    // strong.
    for (let at3 = 0; at3 < CANONICAL_FACE_TRIANGLES.length; at3 += 3) {
      wires.addPath(polygon(CANONICAL_FACE_TRIANGLES.slice(at3, at3 + 3).map(at)));
    }
    context.stroke(wires);
  }
  context.restore();
}

function drawHandles(
  context: CanvasRenderingContext2D,
  { corners, top, rotation }: ArtworkHandles,
  colour: string,
): void {
  context.strokeStyle = colour;
  context.fillStyle = colour;
  context.lineWidth = 1.5;
  context.stroke(polygon(corners));
  // Dot sizes derive from the shared handle size and not from the zoom, so handles stay equally
  // large on screen.
  for (const corner of corners) drawDot(context, corner, 0.6 * maskHandleSize);
  context.beginPath();
  context.moveTo(top.x, top.y);
  context.lineTo(rotation.x, rotation.y);
  context.stroke();
  drawDot(context, rotation, 0.7 * maskHandleSize);
}

function drawBrushRing(
  context: CanvasRenderingContext2D,
  { editor, colours, frame }: UvScene,
  pointer: ScreenPoint,
): void {
  const erases = editor.tool === 'eraser';
  // Size is a share of the texture's side, so the ring grows with the zoom: 0.1 on a side shown
  // 600 wide gives a radius of 30.
  const { size } = erases ? editor.eraser : editor.brush;
  const radius = Math.trunc((size / 2) * shownSide(frame));
  if (radius <= 0) return;
  context.strokeStyle = erases ? colours['--knob'] : editor.brush.color;
  context.lineWidth = 1.25;
  context.beginPath();
  context.arc(pointer.x, pointer.y, Math.max(2, radius), 0, 2 * Math.PI);
  context.stroke();
}

/**
 * The first lineTo on an empty path only sets the starting point, so no moveTo is needed. The
 * points must come in drawing order, as the path is closed from the last to the first.
 */
function polygon(points: readonly ScreenPoint[]): Path2D {
  const path = new Path2D();
  for (const { x, y } of points) path.lineTo(x, y);
  path.closePath();
  return path;
}

function drawDot(context: CanvasRenderingContext2D, { x, y }: ScreenPoint, radius: number): void {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.fill();
}
