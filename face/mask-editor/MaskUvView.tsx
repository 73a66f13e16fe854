/*
 * Shows the mask flat on a canvas and turns pointer and wheel input into panning, zooming,
 * painting and moving artwork. The frame, the pointer and the running drag are kept in refs, so
 * input redraws the canvas without rendering React. A press picks a drag, moves feed it and a
 * release ends it. Store changes, new composites and input all ask for a redraw through one shared
 * function that draws at most once per animation frame.
 */
import { type PointerEvent, useEffect, useEffectEvent, useRef } from 'react';
import { useCssVariables } from '../../ui/theme/cssVariables';
import { onMaskComposite } from '../mask/composite';
import { isBrushTool } from '../mask/maskBrush';
import { findMaskLayer } from '../mask/maskDocument';
import { paintObstacle, useMaskEditor } from '../mask/maskEditor';
import { drawUvView, uvViewColours } from './drawUvView';
import styles from './MaskViews.module.css';
import { pictureSize } from './pictureSize';
import { useSpaceHeld } from './useSpaceHeld';
import { artworkDrag, paintDrag, panDrag, type UvDrag } from './uvDrags';
import { artworkAt, gripAt, type ScreenPoint, toTexture, type UvFrame, zoomAbout } from './uvFrame';

interface MaskUvViewProps {
  /** Every change shows the whole texture again. */
  readonly fitNonce: number;
  /** Hears the zoom in percent. */
  readonly onZoom: (percent: number) => void;
}

/**
 * Smallest width and height for the frame, in CSS pixels, so a collapsed canvas still leaves a
 * usable box to reckon with.
 */
const smallestBox = 64;
/**
 * Stands in until the resize observer first reports the real box. Scale 1 without an offset is the
 * fitted view.
 */
const fitted: UvFrame = { width: 640, height: 640, scale: 1, tx: 0, ty: 0 };
/**
 * Share of zoom for one unit of wheel delta, used as an exponent below.
 */
const zoomPerWheelStep = 0.0015;

/** The mask, flat, in the layout of the canonical face. */
export function MaskUvView({ fitNonce, onZoom }: MaskUvViewProps) {
  const canvasRef = useRef<HTMLCanvasElement>(null);
  // Replaced with a new object on each change rather than altered in place, so a drag can keep the
  // frame it started with.
  const frameRef = useRef(fitted);
  const pointerRef = useRef<ScreenPoint | null>(null);
  // Holds the one drag under way, or null. Presses and the wheel check it before they act.
  const dragRef = useRef<UvDrag | null>(null);
  const space = useSpaceHeld();
  const colours = useCssVariables(uvViewColours);
  const resolution = useMaskEditor((editor) => editor.doc.resolution);
  const paints = useMaskEditor(({ tool }) => isBrushTool(tool));
  const obstacle = useMaskEditor(paintObstacle);

  // An effect event, so the subscriptions set up once below still draw with the newest colours.
  const draw = useEffectEvent(() => {
    const context = canvasRef.current?.getContext('2d');
    if (!context) return;
    const { width, height } = frameRef.current;
    // Capped at 2 to limit the pixels to fill: a box 640 wide on a screen with ratio 3 gets 1280
    // canvas pixels, not 1920.
    const density = Math.min(window.devicePixelRatio, 2);
    // Must come before setTransform, because resizing a canvas resets its context. With the
    // transform set, all drawing is in CSS pixels, the same units as the pointer.
    fitCanvas(context.canvas, Math.round(width * density), Math.round(height * density));
    context.setTransform(density, 0, 0, density, 0, 0);
    const pointer = pointerRef.current;
    drawUvView(context, {
      frame: frameRef.current,
      colours,
      editor: useMaskEditor.getState(),
      pointer,
    });
  });
  // Does nothing until the effect below fills it. That effect must stay ahead of the others that
  // call it, as effects run in the order they are written.
  const redrawRef = useRef(() => {});
  useEffect(() => {
    let planned = 0;
    const redraw = () => {
      // Many requests in one frame share a single draw. The id is cleared before drawing, so a
      // request made during the draw plans another frame instead of getting lost.
      planned ||= requestAnimationFrame(() => {
        planned = 0;
        draw();
      });
    };
    redrawRef.current = redraw;
    const endings = [onMaskComposite(redraw), useMaskEditor.subscribe(redraw)];
    return () => {
      cancelAnimationFrame(planned);
      for (const end of endings) end();
    };
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the new colours are drawn
  useEffect(() => redrawRef.current(), [colours]);

  const tellZoom = useEffectEvent((scale: number) => onZoom(Math.round(scale * 100)));
  // Given to pan drags to put a new frame in place; the percentage is reported only when the scale
  // has changed.
  const show = (frame: UvFrame) => {
    const { scale } = frameRef.current;
    frameRef.current = frame;
    if (frame.scale !== scale) onZoom(Math.round(frame.scale * 100));
    redrawRef.current();
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the number only asks for a fit
  useEffect(() => {
    // Width and height are kept, as they belong to the resize observer. This also runs on mount,
    // which sets the parent's percentage back to 100.
    frameRef.current = { ...frameRef.current, scale: 1, tx: 0, ty: 0 };
    tellZoom(1);
    redrawRef.current();
  }, [fitNonce]);

  useEffect(() => {
    const canvas = canvasRef.current;
    if (!canvas) return;
    const observer = new ResizeObserver(([entry]) => {
      const { width = 0, height = 0 } = entry?.contentRect ?? {};
      frameRef.current = {
        ...frameRef.current,
        width: Math.max(width, smallestBox),
        height: Math.max(height, smallestBox),
      };
      redrawRef.current();
    });
    observer.observe(canvas);
    // React listens to the wheel passively, which would let the page scroll along.
    const zoom = (event: WheelEvent) => {
      event.preventDefault();
      // The drag reckons with the frame that it began in.
      if (dragRef.current) return;
      // The exponential makes opposite steps cancel out: a delta of 100 gives about 0.86 and -100
      // about 1.16, whose product is 1.
      const factor = Math.exp(-event.deltaY * zoomPerWheelStep);
      const { x, y } = pointIn(canvas, event);
      // The pointer's position is passed along as the point to zoom about.
      frameRef.current = zoomAbout(frameRef.current, { x, y }, factor);
      tellZoom(frameRef.current.scale);
      redrawRef.current();
    };
    canvas.addEventListener('wheel', zoom, { passive: false });
    return () => {
      observer.disconnect();
      canvas.removeEventListener('wheel', zoom);
    };
  }, []);

  const press = (event: PointerEvent<HTMLCanvasElement>) => {
    // A second pointer can't replace a drag that is still running, which would leave the first
    // without its end.
    if (dragRef.current) return;
    const point = pointIn(event.currentTarget, event);
    const drag = beginDrag(frameRef.current, point, event.button, space.isHeld(), show);
    if (!drag) return;
    if (space.isHeld()) space.markUsed();
    // Capture keeps moves and the release coming when the pointer leaves the canvas.
    event.currentTarget.setPointerCapture(event.pointerId);
    dragRef.current = drag;
  };

  const release = () => {
    // One release can arrive twice, as pointer up and then as lost capture. Clearing the ref makes
    // the second call do nothing.
    dragRef.current?.end?.();
    dragRef.current = null;
  };

  const move = (event: PointerEvent<HTMLCanvasElement>) => {
    const canvas = event.currentTarget;
    pointerRef.current = pointIn(canvas, event);
    // Another window may have had the release.
    if (event.buttons === 0) release();
    const drag = dragRef.current;
    if (drag) {
      // The browser may fold several pointer samples into one event. Feeding them in one by one
      // keeps fast strokes from turning angular; if the list is empty, the event itself is used.
      const events = event.nativeEvent.getCoalescedEvents();
      for (const step of events.length > 0 ? events : [event.nativeEvent]) {
        drag.move(pointIn(canvas, step), event.shiftKey);
      }
    }
    redrawRef.current();
  };
  // Leaving the view in the middle of a drag still ends it.
  useEffect(() => () => dragRef.current?.end?.(), []);

  return (
    <div className={styles.view}>
      <canvas
        ref={canvasRef}
        role="img"
        aria-label="The mask, flat, in the canonical face UV atlas"
        data-paints={paints || undefined}
        className={styles.flat}
        onPointerDown={press}
        onPointerMove={move}
        onPointerUp={release}
        onPointerCancel={release}
        onLostPointerCapture={release}
        onPointerLeave={() => {
          pointerRef.current = null;
          redrawRef.current();
        }}
        onContextMenu={(event) => event.preventDefault()}
      />
      <span className={styles.topLabel}>{(paints && obstacle) || `flat UV · ${resolution}²`}</span>
      <span className={styles.bottomLabel}>MediaPipe canonical layout</span>
    </div>
  );
}

function pointIn(
  element: HTMLElement,
  { clientX, clientY }: { readonly clientX: number; readonly clientY: number },
): ScreenPoint {
  const { left, top } = element.getBoundingClientRect();
  return { x: clientX - left, y: clientY - top };
}

/**
 * Even assigning the same size clears a canvas, so each side is set only when it differs.
 */
function fitCanvas(canvas: HTMLCanvasElement, width: number, height: number): void {
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
}

/** Null when the press means nothing. */
function beginDrag(
  frame: UvFrame,
  point: ScreenPoint,
  button: number,
  isSpaceHeld: boolean,
  show: (frame: UvFrame) => void,
): UvDrag | null {
  // Panning is tested first, so the middle button or Space pans with any tool. The right button
  // pans only with the select tool, and other buttons that aren't the primary one start nothing.
  const { tool, doc, activeLayerId, select } = useMaskEditor.getState();
  const pan = () => panDrag(frame, point, show);
  if (button === 1 || isSpaceHeld || (button === 2 && tool === 'select')) return pan();
  if (button !== 0) return null;
  if (isBrushTool(tool)) return paintDrag(frame, point);

  // The active picture's grips come before the pictures themselves, so a handle that lies over
  // another picture still works.
  const active = findMaskLayer(doc, activeLayerId);
  const grip = active?.kind === 'image' && gripAt(frame, active, pictureSize(active), point);
  if (grip) return artworkDrag(grip, frame, active, point);
  // A press on empty ground pans. A press on a picture selects it first and moves it in the same
  // gesture.
  const artwork = artworkAt(doc, pictureSize, toTexture(frame, point));
  if (!artwork) return pan();
  select(artwork.id);
  return artworkDrag('move', frame, artwork, point);
}
