/*
 * Ties each generated asset's path to the function that makes it, and offers the two things a
 * caller needs: the list of paths, and a way to make one of them as base64 text. Nothing is made
 * until its path is asked for. Makers take no arguments and may return bytes or a promise of them.
 */
import { toBase64 } from '../../base/base64';
import { catEarsFrame } from './catEars';
import { catEarsPreview } from './catEarsPreview';
import { hairLockFile, visorFile } from './fixtureModels';
import { gamePreview } from './gamePreview';
import { birdFile, pipeFile } from './gameSprites';
import { helmetFile } from './helmet';
import { lokiPreview } from './lokiPreview';
import { pngFile } from './pngFile';
import { beardFile, glassesFile, mustacheFile } from './sampleModels';
import { ambienceFile, hitFile, stingFile } from './sounds';
import { templateFace } from './templateFace';

type FileMaker = () => Uint8Array | Promise<Uint8Array>;

/**
 * Returns a maker rather than bytes, so the table can hold it like the others. The colour is red,
 * green and blue from 0 to 255, for a PNG of a single pixel.
 */
const pixel =
  (...colour: readonly [number, number, number]): FileMaker =>
  () =>
    pngFile(1, 1, 3, Uint8Array.from(colour));

const fixtures = 'scripts/fixtures';
/**
 * Keys are the exact strings that callers pass back. The cat ears' frames count from 0 in code but
 * from 1 in file names, so frame 0 becomes frame000001.png. A repeated key would silently replace
 * the earlier maker.
 */
const makers: Readonly<Record<string, FileMaker>> = {
  'face/reshape/faces/template-face.png': templateFace,
  'templates/blinkflyer/assets/bird.png': birdFile,
  'templates/blinkflyer/assets/pipe.png': pipeFile,
  'templates/blinkflyer/preview.jpg': gamePreview,
  ...Object.fromEntries(
    [0, 1, 2, 3, 4].map((frame) => [
      `templates/cat_ears/assets/cat_ears/frame00000${frame + 1}.png`,
      () => catEarsFrame(frame),
    ]),
  ),
  'templates/cat_ears/preview.jpg': catEarsPreview,
  'templates/loki_magic/assets/loki_helmet.glb': helmetFile,
  'templates/loki_magic/preview.jpg': lokiPreview,
  'models/samples/beard.glb': beardFile,
  'models/samples/mustache.glb': mustacheFile,
  'models/samples/sunglasses.glb': glassesFile,
  [`${fixtures}/feedback_trail/assets/flicker/frame000001.png`]: pixel(255, 0, 0),
  [`${fixtures}/feedback_trail/assets/flicker/frame000002.png`]: pixel(0, 255, 0),
  [`${fixtures}/feedback_trail/assets/flicker/frame000003.png`]: pixel(0, 0, 255),
  [`${fixtures}/feedback_trail/assets/noise_tile.png`]: pixel(128, 128, 128),
  [`${fixtures}/material_fx/assets/two_material.glb`]: visorFile,
  [`${fixtures}/multitrack_audio/assets/ambience.wav`]: ambienceFile,
  [`${fixtures}/multitrack_audio/assets/hit.wav`]: hitFile,
  [`${fixtures}/multitrack_audio/assets/sting.wav`]: stingFile,
  [`${fixtures}/spring_bones/assets/bone_chain.glb`]: hairLockFile,
  [`${fixtures}/unknown_fields/assets/plate.png`]: pixel(200, 200, 200),
};

/**
 * In the order of the table.
 */
export const paths = Object.keys(makers);

/** The file in base64, the way it leaves the page. */
export const makeFile = async (path: string) => toBase64(await makers[path]!());
