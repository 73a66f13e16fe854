/*
 * Draws a colour lookup table as a square PNG by grading every sample colour of the table.
 * lutAtlasPixels fills the raw bytes, and renderLutAtlas puts them on a canvas and encodes them.
 * The layout follows lutPassDefaults, the same values that makeLut passes on with the new layer.
 */
import { canvasOf, encodePng } from '../../../import/media/pngFrames';
import { lutPassDefaults } from '../../../shader/colour/lutPassShader';
import { type GradeParams, gradeColour } from './colourGrade';

const { lutSize, atlasSize } = lutPassDefaults;
const tilesAcross = 8;
/**
 * Has to be a whole number, since it serves as a pixel offset and as a loop bound.
 */
const tileSize = atlasSize / tilesAcross;

/** Slices of blue, each a tile with red to the right and green downward. */
export function lutAtlasPixels(params: GradeParams): Uint8ClampedArray<ArrayBuffer> {
  const pixels = new Uint8ClampedArray(atlasSize * atlasSize * 4);
  const colour: [number, number, number] = [0, 0, 0];
  for (let slice = 0; slice < lutSize; slice += 1) {
    // Slices run left to right and then down: slice 9 lies in column 1 of row 1.
    const left = (slice % tilesAcross) * tileSize;
    const top = Math.floor(slice / tilesAcross) * tileSize;
    // Dividing by one less than the count makes the last slice exactly 1, so full blue is in the
    // table. Red and green do the same within a tile.
    colour[2] = slice / (lutSize - 1);
    for (let y = 0; y < tileSize; y += 1) {
      colour[1] = y / (tileSize - 1);
      for (let x = 0; x < tileSize; x += 1) {
        colour[0] = x / (tileSize - 1);
        const at = ((top + y) * atlasSize + left + x) * 4;
        gradeColour(pixels, at, colour, params);
        pixels[at + 3] = 255;
      }
    }
  }
  return pixels;
}

/** The grade as a picture that the colour passes can look up. */
export async function renderLutAtlas(params: GradeParams): Promise<Uint8Array> {
  const { canvas, context } = canvasOf(atlasSize, atlasSize);
  context.putImageData(new ImageData(lutAtlasPixels(params), atlasSize, atlasSize), 0, 0);
  return encodePng(canvas);
}
