/*
 * Checks the manifest edits behind the media inspector, without drawing anything. Each edit takes
 * a manifest and returns one, so the tests chain them and look at the layer that comes out. The
 * first two tests cover the box of a layer, the last one the triggers that its reactions share
 * with the rest of the filter.
 */
import { expect, test } from 'vitest';
import type { FilterManifest, MediaLayer } from '../../document/filterManifest';
import { isTriggerReferenced } from '../../scripting/triggers/namedTriggers';
import { attachMedia, keepProportions, setMedia, setMediaSide } from './mediaBox';
import { addMediaReaction, removeMediaReaction, setReactionAction } from './mediaReactions';

const pointer = '/layers/0';
/**
 * The space and the hyphen in the id are there on purpose: trigger names are derived from it, and
 * both turn into underscores.
 */
const filterWith = (layer: object, more: object = {}) =>
  ({ layers: [{ id: 'my hat-1', type: 'media', ...layer }], ...more }) as unknown as FilterManifest;
const layerOf = (manifest: FilterManifest) => manifest.layers?.[0] as MediaLayer;

/** A square picture, as the header of its file says. */
const square = new Uint8Array(24);
square.set([137, 80, 78, 71, 13, 10, 26, 10]);
// Width and height get the same bytes, so the picture's sides are equal.
square.set([1, 0], 18);
square.set([1, 0], 22);

test('the sides of a box keep their proportions until they are freed', () => {
  const box = { transform: { size: [0.4, 0.3], rotation: 20 } };
  const width = (layer: object) => layerOf(setMediaSide(filterWith(layer), pointer, 0, 0.8));
  expect(width(box)).toMatchObject({
    fit: 'contain',
    transform: { size: [0.8, 0.6], rotation: 20 },
  });
  // Two cases in which the height stays at 0.3: the sides are free, or the old width of 0 gives no
  // ratio to follow.
  expect(width({ ...box, fit: 'stretch' }).transform?.size).toEqual([0.8, 0.3]);
  expect(width({ transform: { size: [0, 0.3] } }).transform?.size).toEqual([0.8, 0.3]);
  const kept = keepProportions(filterWith({ ...box, fit: 'stretch' }), pointer, true, []);
  // Without a picture 4:3 counts, in a frame of 9:16.
  expect(layerOf(kept)).toMatchObject({ fit: 'contain', transform: { size: [0.4, 0.1688] } });
});

test('a clip of an opened package gets a box of its shape, in the frame and on the face', () => {
  const assets = ['a', 'b'].map((name) => ({
    id: name,
    type: 'image' as const,
    name: `${name}.png`,
    originalPath: `assets/clip/${name}.png`,
    data: square,
    metadata: {},
  }));
  const manifest = filterWith(
    { transform: { position: [0.2, 0.7], rotation: 30 } },
    { assets: { clip: { type: 'sequence', folder: 'clip' } } },
  );
  // A square 0.4 of the frame wide is 0.4 × 9 / 16 = 0.225 of its height. Position and rotation
  // stay as they were.
  const chosen = setMedia(manifest, pointer, 'clip', assets);
  expect(layerOf(chosen)).toMatchObject({
    source: 'clip',
    transform: { position: [0.2, 0.7], size: [0.4, 0.225], rotation: 30 },
  });
  const onFace = attachMedia(chosen, pointer, 'face', assets);
  expect(layerOf(onFace).transform).toMatchObject({ position: [0, 0], rotation: 30 });
  expect(onFace.metadata?.faceTrackingRequired).toBe(true);
  // The way back leads to the middle of the frame, not to the earlier [0.2, 0.7], which the face
  // attachment has overwritten.
  expect(layerOf(attachMedia(onFace, pointer, 'frame', assets)).transform).toEqual({
    position: [0.5, 0.5],
    size: [0.4, 0.225],
    rotation: 30,
  });
});

test('a reaction’s trigger lives until its last user lets go', () => {
  const twice = addMediaReaction(addMediaReaction(filterWith({}), pointer), pointer);
  expect(Object.keys(twice.triggers!)).toEqual(['my_hat_1_reaction', 'my_hat_1_reaction_2']);
  expect(twice.metadata?.faceTrackingRequired).toBe(true);
  expect(layerOf(setReactionAction(twice, pointer, 1, 'opacity')).triggers?.[1]?.do).toEqual({
    kind: 'opacity',
  });
  const clip = { animation: { when: 'my_hat_1_reaction' } };
  const shared = { ...twice, assets: { hat: { type: 'model3d', ...clip } } };
  // The higher index goes first, so that the remaining reaction is still at 0. The second trigger
  // disappears with its reaction, while the first stays because the model's animation names it.
  const none = removeMediaReaction(removeMediaReaction(shared, pointer, 1), pointer, 0);
  expect(Object.keys(none.triggers!)).toEqual(['my_hat_1_reaction']);
  expect(isTriggerReferenced(none, 'my_hat_1_reaction')).toBe(true);

  const older = filterWith({}, { triggers: [{ signal: 'jawOpen' }] });
  // The very same object comes back, which shows that a filter with a plain trigger list isn't
  // touched.
  expect(addMediaReaction(older, pointer)).toBe(older);
});
