/*
 * Paints the reshaped face with its guides and turns pointer events into strokes. A press starts a
 * ReshapeGesture, moves feed it, and it hands strokes to the store's addStroke; the changed asset
 * comes back through the store and is warped into an offscreen canvas. A second effect copies that
 * canvas and lays the guides over it, so moving the pointer repaints without warping again.
 */
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import type { Vec2 } from '../../../document/filterManifest';
import { reshapeCanvasSize } from '../faces/referenceFaces';
import { useReshape2dEditor } from '../reshapeEditor';
import { drawBrushRing, drawDragArrow, drawLandmarks, drawSymmetryLine } from './drawReshapeGuides';
import styles from './ReshapeCanvas.module.css';
import { ReshapeGesture } from './reshapeGesture';
import { drawReshapedFace, reshapeContext, useReshapePicture } from './reshapePicture';

const side = reshapeCanvasSize;

/** A reference face under the strokes, which are drawn on it. */
export function ReshapeCanvas() {
  const editor = useReshape2dEditor();
  const { asset, activeFeatureId, reference } = editor;
  const picture = useReshapePicture(reference);
  const canvas = useRef<HTMLCanvasElement>(null);
  const gesture = useRef<ReshapeGesture>(null);
  const [pointer, setPointer] = useState<Vec2 | null>(null);

  // Kept apart from what follows the pointer, because it costs the most by far.
  const [reshaped] = useState(reshapeContext);
  useEffect(() => {
    if (picture) drawReshapedFace(reshaped, picture, asset);
  }, [reshaped, picture, asset]);

  // Must stay below the warping effect: React runs a component's effects in order, so the
  // offscreen canvas is up to date when it is copied.
  useEffect(() => {
    const paint = canvas.current?.getContext('2d');
    if (!paint || !picture) return;
    const { face } = picture;
    paint.clearRect(0, 0, side, side);
    paint.drawImage(reshaped.canvas, 0, 0);
    drawLandmarks(paint, face, editor);
    drawSymmetryLine(paint, face);
    if (pointer) drawBrushRing(paint, face, editor, pointer);
    const drag = gesture.current;
    if (drag?.isDrag) drawDragArrow(paint, drag.start, drag.current);
  }, [reshaped, picture, editor, pointer]);

  const press = (event: PointerEvent<HTMLCanvasElement>) => {
    // Other buttons are ignored, and so is a second finger while a gesture is under way.
    if (!picture || event.button !== 0 || gesture.current) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    const at = pointOf(event);
    gesture.current = new ReshapeGesture(picture.face, editor, at, editor.addStroke);
    // The gesture sits in a ref, which renders nothing by itself; the fresh point brings the
    // repaint.
    setPointer(at);
  };
  const finish = () => {
    // For a drag this may add the last push. Clearing the ref makes a second call do nothing.
    gesture.current?.end();
    gesture.current = null;
  };
  const move = (event: PointerEvent<HTMLCanvasElement>) => {
    const at = pointOf(event);
    // Another window may have had the release.
    if (event.buttons === 0) finish();
    gesture.current?.move(at);
    setPointer(at);
  };
  const release = (event: PointerEvent<HTMLCanvasElement>) => {
    finish();
    setPointer(event.type === 'pointerup' ? pointOf(event) : null);
  };

  return (
    <canvas
      ref={canvas}
      width={side}
      height={side}
      role="img"
      aria-label="The face, with its features at their present intensities"
      data-active-feature={activeFeatureId ?? ''}
      className={styles.canvas}
      onPointerDown={press}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={release}
      onPointerLeave={() => !gesture.current && setPointer(null)}
    />
  );
}

/**
 * Scales from the size on the page to canvas pixels: on a canvas shown 384 wide, a pointer 96 from
 * its left edge is at 96 / 384 * 768 = 192.
 */
function pointOf({ currentTarget, clientX, clientY }: PointerEvent<HTMLCanvasElement>): Vec2 {
  const { left, top, width, height } = currentTarget.getBoundingClientRect();
  return [((clientX - left) / width) * side, ((clientY - top) / height) * side];
}
