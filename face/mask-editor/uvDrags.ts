/*
 * Makes the drag objects for the flat view: panning, painting and changing a placed picture. Each
 * is created at the press and keeps the frame from that moment, so later moves are measured
 * against one fixed view. Panning reports new frames to its callback, while the other two write to
 * the mask editor's store.
 */
import { findMaskLayer, type MaskArtworkLayer, type MaskLayerPatch } from '../mask/maskDocument';
import { useMaskEditor } from '../mask/maskEditor';
import {
  type ArtworkGrip,
  distance,
  type ScreenPoint,
  smallestArtworkScale,
  toScreen,
  toTexture,
  type UvFrame,
} from './uvFrame';

/** What the pointer does from a press on the flat view until its release. */
export interface UvDrag {
  move(to: ScreenPoint, isSnapping: boolean): void;
  end?(): void;
}

export function panDrag(start: UvFrame, from: ScreenPoint, show: (frame: UvFrame) => void): UvDrag {
  return {
    move: ({ x, y }) => show({ ...start, tx: start.tx + x - from.x, ty: start.ty + y - from.y }),
  };
}

export function paintDrag(frame: UvFrame, from: ScreenPoint): UvDrag {
  const { strokeBegin, strokeExtend, strokeEnd } = useMaskEditor.getState();
  // Each move strokes from the previous point to the new one, so the segments join up.
  let last = toTexture(frame, from);
  strokeBegin(last);
  return {
    move: (to) => {
      const next = toTexture(frame, to);
      strokeExtend(last, next);
      last = next;
    },
    end: strokeEnd,
  };
}

const snapDegrees = 15;

export function artworkDrag(
  grip: ArtworkGrip,
  frame: UvFrame,
  start: MaskArtworkLayer,
  from: ScreenPoint,
): UvDrag {
  const startPoint = toTexture(frame, from);
  const centre = toScreen(frame, { u: start.x, v: start.y });
  // At least one pixel, so that a press on the very centre doesn't divide by zero.
  const startDistance = Math.max(1, distance(from, centre));
  const angleTo = ({ x, y }: ScreenPoint) => Math.atan2(y - centre.y, x - centre.x);
  let lastAngle = angleTo(from);
  let turned = 0;

  const changes: Readonly<
    Record<ArtworkGrip, (to: ScreenPoint, isSnapping: boolean) => MaskLayerPatch>
  > = {
    move: (to) => {
      const { u, v } = toTexture(frame, to);
      return { x: start.x + u - startPoint.u, y: start.y + v - startPoint.v };
    },
    scale: (to) => {
      // Relative to the press: gripped 50 pixels from the centre and pulled to 100, a picture of
      // scale 1 gets scale 2.
      const by = Math.max(1, distance(to, centre)) / startDistance;
      return { scale: Math.max(smallestArtworkScale, start.scale * by) };
    },
    rotate: (to, isSnapping) => {
      const angle = angleTo(to);
      // Summed up in small steps, so that passing the left side is no jump of a full turn.
      turned += Math.atan2(Math.sin(angle - lastAngle), Math.cos(angle - lastAngle));
      lastAngle = angle;
      // Snapping rounds only the result, so slow turning still adds up: 50 degrees become 45, and
      // 53 become 60.
      const rotation = start.rotation + (turned * 180) / Math.PI;
      return {
        rotation: isSnapping ? Math.round(rotation / snapDegrees) * snapDegrees : rotation,
      };
    },
  };
  return {
    move: (to, isSnapping) => {
      const { doc, patchLayer } = useMaskEditor.getState();
      // The layer can be gone before the pointer is released, so it is looked up again on each
      // move.
      if (findMaskLayer(doc, start.id)?.kind !== 'image') return;
      patchLayer(start.id, changes[grip](to, isSnapping), 'transform');
    },
  };
}
