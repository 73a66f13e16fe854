/*
 * Turns pointer events over the 3D face into brush strokes and shows the mask's composite on that
 * face. A press casts a ray, and the hit's texture coordinates start a stroke in the mask editor's
 * store; moves extend it, and a release ends it. The paint comes back by another way: the
 * compositor reports what changed, that part is copied into the texture, and a frame is requested.
 */
import { useThree } from '@react-three/fiber';
import { type RefObject, useEffect, useEffectEvent, useMemo, useRef } from 'react';
import {
  type BufferGeometry,
  CanvasTexture,
  DataTexture,
  DoubleSide,
  LinearFilter,
  type Mesh,
  Raycaster,
  SRGBColorSpace,
  Vector2,
  type WebGLRenderer,
} from 'three';
import { context2d, type PixelRect } from '../mask/canvas';
import { getMaskCompositeCanvas, onMaskComposite } from '../mask/composite';
import { isBrushTool } from '../mask/maskBrush';
import { useMaskEditor } from '../mask/maskEditor';
import type { MaskPoint } from '../mask/strokeEngine';

interface MaskPaintSurfaceProps {
  /**
   * Must carry texture coordinates, because a hit without them counts as a miss.
   */
  readonly geometry: BufferGeometry;
  /** Around the 3D canvas. */
  readonly viewRef: RefObject<HTMLElement | null>;
  readonly onStrokeChange: (isStroking: boolean) => void;
}

/** The face that is painted on, by where the pointer's ray meets it. */
export function MaskPaintSurface({ geometry, viewRef, onStrokeChange }: MaskPaintSurfaceProps) {
  const mesh = useRef<Mesh>(null);
  const texture = useCompositeTexture();
  const canvas = useThree(({ gl }) => gl.domElement);
  const camera = useThree((state) => state.camera);
  const raycaster = useMemo(() => new Raycaster(), []);

  // Maps the pointer to the -1 to 1 range of the camera, with y pointing up. On an 800 × 600
  // canvas at (100, 50), a pointer at (300, 200) gives x = 200 / 800 × 2 - 1 = -0.5 and y = 1 -
  // 150 / 600 × 2 = 0.5.
  const pointUnder = ({ clientX, clientY }: PointerEvent): MaskPoint | null => {
    if (!mesh.current) return null;
    const { left, top, width, height } = canvas.getBoundingClientRect();
    const place = new Vector2(
      ((clientX - left) / width) * 2 - 1,
      1 - ((clientY - top) / height) * 2,
    );
    raycaster.setFromCamera(place, camera);
    // Hits are sorted by distance, so the first one is the side of the face that is seen.
    const uv = raycaster.intersectObject(mesh.current)[0]?.uv;
    return uv ? { u: uv.x, v: uv.y } : null;
  };

  // Set exactly while a stroke runs, and so also the mark that there is one.
  const last = useRef<MaskPoint | null>(null);
  const begin = useEffectEvent((event: PointerEvent) => {
    const { tool, strokeBegin } = useMaskEditor.getState();
    // Other buttons, Alt and the tools that don't paint are left to the camera.
    if (event.target !== canvas || event.button !== 0 || event.altKey || !isBrushTool(tool)) return;
    const point = pointUnder(event);
    // A press beside the face isn't stopped, so it orbits.
    if (!point) return;
    // The camera never hears of it, so the head stays still.
    event.stopPropagation();
    last.current = point;
    strokeBegin(point);
    onStrokeChange(true);
  });
  const end = useEffectEvent(() => {
    // Release, cancel and cleanup all come here, and only the first of them ends the stroke.
    if (!last.current) return;
    last.current = null;
    useMaskEditor.getState().strokeEnd();
    onStrokeChange(false);
  });
  const extend = useEffectEvent((event: PointerEvent) => {
    // Another window may have had the release.
    if (event.buttons === 0) end();
    if (!last.current) return;
    event.stopPropagation();
    // The browser may fold several moves into one event. Taking them one by one keeps a fast curve
    // from turning into straight pieces.
    const steps = event.getCoalescedEvents();
    for (const step of steps.length > 0 ? steps : [event]) {
      const point = pointUnder(step);
      // Off the face the stroke waits, and the next hit is joined to the last good point.
      if (!point) continue;
      useMaskEditor.getState().strokeExtend(last.current, point);
      last.current = point;
    }
  });

  useEffect(() => {
    const view = viewRef.current;
    const press = (event: PointerEvent) => begin(event);
    const move = (event: PointerEvent) => extend(event);
    const release = () => end();
    // Listens in the capture phase above the canvas, and so ahead of the camera controls on it.
    // Moves and releases are caught on the window, where a stroke can go on outside the view.
    view?.addEventListener('pointerdown', press, true);
    window.addEventListener('pointermove', move, true);
    window.addEventListener('pointerup', release, true);
    window.addEventListener('pointercancel', release, true);
    return () => {
      // Ends a stroke that is still running when the view goes away.
      release();
      view?.removeEventListener('pointerdown', press, true);
      window.removeEventListener('pointermove', move, true);
      window.removeEventListener('pointerup', release, true);
      window.removeEventListener('pointercancel', release, true);
    };
  }, [viewRef]);

  return (
    <mesh ref={mesh} geometry={geometry} renderOrder={1}>
      <meshBasicMaterial
        key={texture.uuid}
        map={texture}
        side={DoubleSide}
        transparent
        depthWrite={false}
        toneMapped={false}
      />
    </mesh>
  );
}

function useCompositeTexture(): CanvasTexture {
  const resolution = useMaskEditor(({ doc }) => doc.resolution);
  const invalidate = useThree((state) => state.invalidate);
  const renderer = useThree((state) => state.gl);
  const texture = useMemo(() => {
    const made = new CanvasTexture(getMaskCompositeCanvas(resolution));
    made.colorSpace = SRGBColorSpace;
    // Keeps the canvas's top row at v = 0, so a hit's coordinates and the canvas's rows run the
    // same way.
    made.flipY = false;
    // Spares rebuilding smaller levels after each partial upload. The filter below must then be
    // one that reads no mipmaps.
    made.generateMipmaps = false;
    made.minFilter = LinearFilter;
    return made;
  }, [resolution]);
  useEffect(() => {
    // With an area, only that part is uploaded; without one, the whole canvas goes up at the next
    // draw. The view draws on demand, so the paint would stay unseen without the invalidate.
    const end = onMaskComposite((changed) => {
      if (changed) uploadPart(renderer, texture, changed);
      else texture.needsUpdate = true;
      invalidate();
    });
    // Unsubscribes first, so that no composite is uploaded into a disposed texture.
    return () => {
      end();
      texture.dispose();
    };
  }, [texture, renderer, invalidate]);
  return texture;
}

/** A whole texture takes longer than a frame, and a stroke changes little of it at a time. */
function uploadPart(renderer: WebGLRenderer, texture: CanvasTexture, area: PixelRect): void {
  const { x, y, w, h } = area;
  const { data } = context2d(texture.image as HTMLCanvasElement).getImageData(x, y, w, h);
  // Four bytes per pixel, so an area of 64 × 32 moves 8192 bytes.
  const part = new DataTexture(new Uint8Array(data.buffer), w, h);
  // The area's corner serves as the target without a flip, as the texture isn't flipped either.
  renderer.copyTextureToTexture(part, texture, null, new Vector2(x, y));
}
