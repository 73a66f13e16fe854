/*
 * Supplies the textures a face mask can show: an asset's picture or clip, the mask editor's live
 * canvas, and a white pixel. An asset's bytes are decoded in the background, and each texture asks
 * for a new frame once its picture is there. Clips are stepped in the frame loop through a ref, so
 * moving on to the next frame renders no component.
 */
import { invalidate } from '@react-three/fiber';
import { useEffect, useMemo, useRef, useState } from 'react';
import { CanvasTexture, SRGBColorSpace, Texture } from 'three';
import type { ProjectAsset } from '../../../document/projectRecord';
import { getMaskCompositeCanvas, onMaskComposite } from '../../../face/mask/composite';
import { useFaceMaskStore } from '../../../face/mask/faceMaskStore';
import { useMaskEditor } from '../../../face/mask/maskEditor';
import { type SequenceStep, stepSequence } from '../../maskSurface';
import { useMotion } from '../redraw';
import { useDisposable } from '../useDisposable';

function asArtwork<Held extends Texture>(texture: Held): Held {
  texture.colorSpace = SRGBColorSpace;
  // Unflipped, the picture's first row lies at v = 0.
  texture.flipY = false;
  return texture;
}

/** A texture that takes its picture once it is decoded; one that can't be stays empty. */
function decodeTexture(bytes: Uint8Array, type: string): Texture {
  const texture = asArtwork(new Texture());
  // Decoding can't be called off, so this remembers whether the texture was disposed of meanwhile.
  let isWanted = true;
  texture.addEventListener('dispose', () => {
    isWanted = false;
    // A bitmap holds its memory until it is closed; before decoding ends there is none yet.
    (texture.image as ImageBitmap | undefined)?.close();
  });
  // Neither alpha nor colours are changed in decoding, so the texture gets the values stored in
  // the file.
  createImageBitmap(new Blob([bytes.slice()], { type }), {
    premultiplyAlpha: 'none',
    colorSpaceConversion: 'none',
  }).then(
    (picture) => {
      // The dispose listener has already run by now and found no picture, so this one must be
      // closed here.
      if (!isWanted) return picture.close();
      texture.image = picture;
      texture.needsUpdate = true;
      invalidate();
    },
    () => undefined,
  );
  return texture;
}

/**
 * A sequence without frames is treated as a single picture.
 */
const isSequence = (asset: ProjectAsset | undefined) =>
  asset?.type === 'sequence' && (asset.frames?.length ?? 0) > 0;

/**
 * One shared list, so that having no pictures is the same value in each render.
 */
const nothing: readonly Uint8Array[] = [];

/** The same list for as long as it holds the same: a package's clip is put together ever anew. */
function useSteadyList<Item>(list: readonly Item[]): readonly Item[] {
  const [kept, keep] = useState(list);
  const isSame = list.length === kept.length && list.every((item, index) => item === kept[index]);
  // Setting state while rendering makes React render again at once; that pass finds the lists
  // equal, so it ends there.
  if (!isSame) keep(list);
  return isSame ? kept : list;
}

/** What the asset shows right now: its picture, or a frame of its clip. */
export function useAssetTexture(asset: ProjectAsset | undefined): () => Texture | undefined {
  const { data, frames, fps, loop, metadata, name, type } = asset ?? {};
  const isClip = isSequence(asset);
  // A rate that is missing, 0 or negative becomes 24.
  const rate = fps && fps > 0 ? fps : 24;
  const pictures = useSteadyList((isClip ? frames : data?.length ? [data] : undefined) ?? nothing);
  const [textures, setTextures] = useState<readonly Texture[]>([]);
  const step = useRef<SequenceStep>({ frame: 0, steppedAt: 0 });

  useEffect(() => {
    if (name !== undefined) {
      console.log('[FaceMaskOverlay] Asset:', name, 'Type:', type, 'IsSequence:', isClip);
    }
    if (isClip) {
      console.log(
        '[FaceMaskOverlay] Loading sequence with',
        pictures.length,
        'frames at',
        rate,
        'fps',
      );
    }
    // All frames of a clip are decoded up front, so each one holds its memory until the cleanup
    // below.
    const decoded = pictures.map((bytes) =>
      decodeTexture(bytes, metadata?.mimeType ?? 'image/png'),
    );
    // Other pictures or another rate start the clip over from its first frame.
    step.current = { frame: 0, steppedAt: performance.now() };
    setTextures(decoded);
    if (isClip) {
      console.log('[FaceMaskOverlay] Sequence loaded successfully. Starting with frame 0');
    }
    return () => {
      for (const texture of decoded) texture.dispose();
    };
  }, [isClip, pictures, rate, metadata?.mimeType, name, type]);

  useMotion(() => {
    const count = textures.length;
    if (!isClip || count === 0) return false;
    const { frame } = step.current;
    // Only an explicit false stops a clip at its end.
    const loops = loop !== false;
    const clip = { count, rate, loops };
    step.current = stepSequence(step.current, performance.now(), clip);
    const next = step.current.frame;
    if (next !== frame && next % 10 === 0) {
      console.log('[FaceMaskOverlay] Animation frame:', next, '/', count);
    }
    // A clip of 5 that doesn't loop reports false on reaching frame 4, as nothing moves after
    // that.
    return loops || next < count - 1;
  });
  // Reads the step when called, not when rendered. A single picture stays at frame 0, and without
  // pictures the result is undefined.
  return () => textures[step.current.frame];
}

/** The mask as its editor paints it, while the editor is open. */
export function useLiveMaskTexture(): Texture | null {
  const isOpen = useFaceMaskStore((mask) => mask.open);
  const resolution = useMaskEditor(({ doc }) => doc.resolution);
  // Another resolution asks for its canvas anew, and so needs a new texture too.
  const live = useDisposable(
    () => (isOpen ? asArtwork(new CanvasTexture(getMaskCompositeCanvas(resolution))) : null),
    [isOpen, resolution],
  );
  useEffect(() => {
    if (!live) return;
    // The returned function ends the subscription, so a replaced texture is no longer marked for
    // upload.
    return onMaskComposite(() => {
      live.needsUpdate = true;
      invalidate();
    });
  }, [live]);
  return live;
}

/** Stands in for artwork that a shader of the mask's own does without. */
export function useWhiteTexture(): Texture {
  const canvas = useMemo(() => {
    const pixel = new OffscreenCanvas(1, 1);
    const context = pixel.getContext('2d');
    if (context) context.fillStyle = '#ffffff';
    context?.fillRect(0, 0, 1, 1);
    return pixel;
  }, []);
  return useDisposable(() => asArtwork(new CanvasTexture(canvas)), [canvas]);
}
