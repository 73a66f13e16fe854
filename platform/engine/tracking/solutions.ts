/*
 * Loads one of three MediaPipe packages into a worker and hides their differences behind a look()
 * that takes a canvas and gives a finding or null. The table of kinds holds, for each tracker, the
 * folder, the class, the options and a function that turns the package's results into plain
 * arrays. The packages report through a listener, so startTracker() keeps the last report in a
 * variable that look() clears, waits on and returns. Because of that variable, looks at one
 * tracker must not overlap.
 */
import type { FaceMesh, Results as FaceResults } from '@mediapipe/face_mesh';
import type { Results as HandResults, Hands } from '@mediapipe/hands';
import type { Results as PersonResults, SelfieSegmentation } from '@mediapipe/selfie_segmentation';
import type { Landmarks, TrackerFindings, TrackerName } from './trackingMessages';

/** What the three packages have in common. */
interface Solution<Results> {
  setOptions(options: object): void;
  onResults(listener: (results: Results) => void): void;
  initialize(): Promise<void>;
  send(inputs: { image: OffscreenCanvas }): Promise<void>;
}

interface TrackerKind<Name extends TrackerName, Results> {
  /** Folder of the package's files, and its own name for the class that it defines. */
  readonly folder: string;
  readonly className: string;
  readonly options: object;
  read(results: Results): TrackerFindings[Name] | null;
}

/**
 * On the processor the face is found four times as fast as in software graphics. Confidence limits
 * and the packages' own head geometry make them abort: never set those.
 */
const options = { useCpuInference: true };

const kinds: {
  readonly face: TrackerKind<'face', FaceResults>;
  readonly person: TrackerKind<'person', PersonResults>;
  readonly hand: TrackerKind<'hand', HandResults>;
} = {
  face: {
    folder: 'face_mesh',
    className: 'FaceMesh' satisfies Named<typeof FaceMesh>,
    options: { ...options, maxNumFaces: 1, refineLandmarks: true },
    // Without a face the list is empty, so the first entry is undefined and the finding null.
    read: ({ multiFaceLandmarks: [face] }) => (face ? packPoints(face) : null),
  },
  person: {
    folder: 'selfie_segmentation',
    className: 'SelfieSegmentation' satisfies Named<typeof SelfieSegmentation>,
    options: { ...options, modelSelection: 0 },
    read: ({ segmentationMask }) => readMask(segmentationMask as ImageBitmap),
  },
  hand: {
    folder: 'hands',
    className: 'Hands' satisfies Named<typeof Hands>,
    options: { ...options, maxNumHands: 1, modelComplexity: 0 },
    read({ multiHandLandmarks: [hand], multiHandedness: [side] }) {
      if (!hand) return null;
      // A hand may come without a side; its score then counts as 0.
      const score = side?.score ?? 0;
      return { points: packPoints(hand), handedness: score, confidence: score };
    },
  },
};

/**
 * Accepts any string. It only names the imported class beside the text, so that the compiler
 * complains if the package's types no longer have it.
 */
type Named<_Class> = string;

declare function importScripts(address: string): void;

export interface Tracker<Name extends TrackerName> {
  look(picture: OffscreenCanvas): Promise<TrackerFindings[Name] | null>;
}

/** Loads a tracker's package from the folder beside the worker. */
export async function startTracker<Name extends TrackerName>(name: Name): Promise<Tracker<Name>> {
  const kind = kinds[name] as unknown as TrackerKind<Name, unknown>;
  const fileAddress = (file: string) =>
    new URL(`trackers/${kind.folder}/${file}`, globalThis.location.href).href;
  // Runs the script before it returns, which puts the class on the global scope, where it is
  // looked up by name below.
  importScripts(fileAddress(`${kind.folder}.js`));
  const scope = globalThis as unknown as Record<
    string,
    new (config: {
      locateFile: (file: string) => string;
    }) => Solution<unknown>
  >;
  const solution = new scope[kind.className]!({ locateFile: fileAddress });
  solution.setOptions(kind.options);
  let finding: TrackerFindings[Name] | null = null;
  solution.onResults((results) => {
    finding = kind.read(results);
  });
  await solution.initialize();
  return {
    async look(image) {
      // If the package reports nothing for this picture, the finding of the picture before must
      // not be returned again.
      finding = null;
      await solution.send({ image });
      return finding;
    },
  };
}

function packPoints(points: readonly { x: number; y: number; z: number }[]): Landmarks {
  const packed = new Float32Array(points.length * 3);
  // Point 2 fills places 6 to 8, as x, y and z.
  points.forEach(({ x, y, z }, at) => {
    packed.set([x, y, z], at * 3);
  });
  return packed;
}

const maskSide = 256;
let maskCanvas: OffscreenCanvasRenderingContext2D | null = null;

/** The mask comes as large as the picture, but holds no more than the model's own pixels. */
function readMask(mask: ImageBitmap): TrackerFindings['person'] {
  maskCanvas ??= new OffscreenCanvas(maskSide, maskSide).getContext('2d', {
    willReadFrequently: true,
  })!;
  // Drawing blends over what is there: without clearing, the last mask would show through where
  // the new one is transparent.
  maskCanvas.clearRect(0, 0, maskSide, maskSide);
  maskCanvas.drawImage(mask, 0, 0, maskSide, maskSide);
  const { data } = maskCanvas.getImageData(0, 0, maskSide, maskSide);
  const pixels = new Uint8Array(maskSide * maskSide);
  // The mask is read from the alpha channel, the fourth byte of each pixel: pixel 10 takes
  // data[43].
  for (let at = 0; at < pixels.length; at += 1) pixels[at] = data[at * 4 + 3]!;
  return { pixels, width: maskSide, height: maskSide };
}
