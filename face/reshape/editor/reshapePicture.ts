import { useEffect, useState } from 'react';
import { drawWarpGrid } from '../drawWarpGrid';
import { type ReferenceFace, referenceFaces, reshapeCanvasSize } from '../faces/referenceFaces';
import { buildReshapeWarpGrid } from '../landmarkWarp';
import type { Reshape2dAsset } from '../reshape2dAsset';
import type { ReferenceFaceName } from '../reshapeEditor';

const gridCells = 48;

/** A reference face with its picture, decoded. */
export interface ReshapePicture {
  readonly face: ReferenceFace;
  readonly image: OffscreenCanvas;
}

/** The one before stays until the chosen picture is there. */
export function useReshapePicture(name: ReferenceFaceName): ReshapePicture | null {
  const [picture, setPicture] = useState<ReshapePicture | null>(null);
  useEffect(() => {
    let isWanted = true;
    loadPicture(referenceFaces[name]).then(
      (loaded) => isWanted && setPicture(loaded),
      (error) => console.error('[reshape] the reference face failed to load', error),
    );
    return () => {
      isWanted = false;
    };
  }, [name]);
  return picture;
}

export async function loadPicture(face: ReferenceFace): Promise<ReshapePicture> {
  const element = new Image();
  element.src = face.imageAddress;
  await element.decode();
  const paint = reshapeContext();
  paint.drawImage(element, 0, 0, reshapeCanvasSize, reshapeCanvasSize);
  return { face, image: paint.canvas };
}

/**
 * Thousands of small clipped pieces are drawn several times as fast without the graphics card, provided
 * that neither of the two canvases lies on it: that is what the flag brings about.
 */
export function reshapeContext(): OffscreenCanvasRenderingContext2D {
  const canvas = new OffscreenCanvas(reshapeCanvasSize, reshapeCanvasSize);
  return canvas.getContext('2d', { willReadFrequently: true })!;
}

/** Draws the face as its features warp it, at their present intensities. */
export function drawReshapedFace(
  paint: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D,
  { face, image }: ReshapePicture,
  asset: Reshape2dAsset,
): void {
  if (asset.features.some(({ intensity, strokes }) => intensity > 0 && strokes.length > 0)) {
    drawWarpGrid(paint, image, buildReshapeWarpGrid(asset, face.fit, gridCells, gridCells));
  } else {
    paint.drawImage(image, 0, 0);
  }
}
