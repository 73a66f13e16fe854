/*
 * Builds a complete project in memory, with its images drawn on a canvas instead of being fetched.
 * Each picture is encoded as PNG under a key, and that same key links the asset, the manifest
 * entry and the source of the layers. Extra stickers are computed from their index, so the same
 * count gives the same layers every time.
 */
import type { FilterLayer, MediaLayer } from '../../../document/filterManifest';
import { defaultManifest } from '../../../document/manifest/defaultManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import type { LoadedProject } from '../../../document/store/projectStore';

/**
 * Draws within the given width and height, so one function suits any canvas size.
 */
type Draw = (pen: CanvasRenderingContext2D, width: number, height: number) => void;

/**
 * Sizes follow the canvas: at 600 by 260 the lenses have a radius of 109.2 and centres at x 150
 * and 450. The bridge runs from 264 to 336, so its ends meet the thick outlines.
 */
const glasses: Draw = (pen, width, height) => {
  const lens = height * 0.42;
  pen.lineWidth = height * 0.09;
  pen.strokeStyle = '#ff4f8b';
  pen.fillStyle = '#ffb1cc66';
  for (const side of [-1, 1]) {
    pen.beginPath();
    // An end angle of 7 is more than a full turn (about 6.28), so the circle closes.
    pen.arc(width / 2 + side * width * 0.25, height / 2, lens, 0, 7);
    pen.fill();
    pen.stroke();
  }
  pen.beginPath();
  pen.moveTo(width / 2 - width * 0.06, height / 2);
  pen.lineTo(width / 2 + width * 0.06, height / 2);
  pen.stroke();
};

/**
 * A rounded bar with a diagonal gradient; the corner radius is a third of the height, about 73 for
 * 220.
 */
const banner: Draw = (pen, width, height) => {
  const colours = pen.createLinearGradient(0, 0, width, height);
  colours.addColorStop(0, '#ff9a3d');
  colours.addColorStop(1, '#d83fd0');
  pen.fillStyle = colours;
  pen.beginPath();
  pen.roundRect(0, 0, width, height, height / 3);
  pen.fill();
};

/**
 * The key must match the source of the layers that use the picture, since it also becomes the
 * manifest key and the file name.
 */
async function picture(key: string, width: number, height: number, draw: Draw) {
  const canvas = new OffscreenCanvas(width, height);
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('This browser draws no pictures.');
  // The drawing functions are typed for an ordinary canvas; the cast lets them take the offscreen
  // context, which has the calls they use.
  draw(pen as unknown as CanvasRenderingContext2D, width, height);
  const data = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
  return {
    id: key,
    type: 'texture',
    name: `${key}.png`,
    originalPath: `assets/${key}.png`,
    manifestKey: key,
    data,
    metadata: { width, height, fileSize: data.byteLength, mimeType: 'image/png' },
  } as const satisfies ProjectAsset;
}

/**
 * Spreads stickers by taking the fraction of a multiple, so both coordinates stay from 0.1 up to
 * 0.9. Index 3 gives x 0.1 + 0.8 × 0.11 = 0.188, y 0.1 + 0.8 × 0.83 = 0.764, a rotation of 120 and
 * the glasses, because it is odd.
 */
function sticker(index: number): MediaLayer {
  return {
    id: `sticker_${index}`,
    type: 'media',
    source: index % 2 ? 'glasses' : 'banner',
    fit: 'contain',
    transform: {
      position: [0.1 + 0.8 * ((index * 0.37) % 1), 0.1 + 0.8 * ((index * 0.61) % 1)],
      size: [0.12, 0.05],
      rotation: (index * 40) % 360,
    },
  };
}

/** A filter with pictures on the face and in the frame, two texts, and as many stickers as asked for. */
export async function sampleProject(layerCount: number): Promise<LoadedProject> {
  const assets = [
    await picture('glasses', 600, 260, glasses),
    await picture('banner', 900, 220, banner),
  ];
  // Four layers are fixed and count towards layerCount: 10 adds six stickers, and 4 or less adds
  // none.
  const layers: FilterLayer[] = [
    { id: 'title', type: 'text', text: 'Summer party', fontSize: 84, position: [0.5, 0.9] },
    { id: 'score', type: 'text', text: '$PARAM(score)', fontSize: 48, position: [0.5, 0.08] },
    {
      id: 'sunglasses',
      type: 'media',
      name: 'Sunglasses',
      source: 'glasses',
      attachment: 'face',
      transform: { position: [0, -0.12], size: [1, 0.38] },
    },
    {
      id: 'banner',
      type: 'media',
      name: 'Banner',
      source: 'banner',
      fit: 'contain',
      transform: { position: [0.5, 0.76], size: [0.72, 0.1], rotation: -6 },
    },
    ...Array.from({ length: Math.max(0, layerCount - 4) }, (_, index) => sticker(index)),
  ];
  const now = Date.now();
  return {
    version: '1.0',
    name: 'Summer party',
    created: now,
    modified: now,
    assets,
    manifest: {
      ...defaultManifest,
      displayName: 'Summer party',
      layers,
      assets: Object.fromEntries(
        assets.map(({ manifestKey, originalPath }) => [
          manifestKey,
          { type: 'texture', file: originalPath },
        ]),
      ),
    },
  };
}
