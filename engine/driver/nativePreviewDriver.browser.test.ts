/*
 * Checks how the driver deals with model files, page elements and failed engine calls, with a fake
 * engine behind the bridge and a real canvas in the page. Model bytes come from a stub that is
 * handed to the driver with each call, so nothing is fetched over the network. Within a test the
 * order of calls matters: the driver remembers which hair model is loaded and which source it
 * attached.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { FakeEngine } from '../testing/fakeEngine';
import { resolveModelName } from './engineModels';
import { NativePreviewDriver } from './nativePreviewDriver';

/**
 * Without sizes the spread is empty, and the constructor's defaults of 720 by 1280 apply.
 */
const newDriver = (engine: FakeEngine, ...size: number[]) => {
  const canvas = document.createElement('canvas');
  document.body.append(canvas);
  return new NativePreviewDriver(engine.bridge, canvas, ...size);
};
const fetchModel = vi.fn(async (name: string) => new TextEncoder().encode(name));

afterEach(() => {
  document.body.replaceChildren();
  vi.restoreAllMocks();
});

// The set's own mesh wins over the quality, so the first row ends in `_new` although it asks for
// full. The hair matte is not among the replaced models and keeps its name.
test.each([
  ['kelvra_face_mesh', 'tovrik-new', 'full', 'kelvra_face_mesh_new'],
  ['kelvra_face_mesh', 'current', 'full', 'kelvra_face_mesh_full'],
  ['kelvra_face_mesh', 'current', 'lite', 'kelvra_face_mesh'],
  ['kelvra_hair_matte', 'tovrik-new', 'full', 'kelvra_hair_matte'],
] as const)('%s of set %s at %s', (name, set, quality, file) => {
  expect(resolveModelName(name, set, quality)).toBe(file);
});

test('a missing model leaves the others loaded and tracking off', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const driver = newDriver(new FakeEngine());
  // Rejects one fetch only. Models load in slot order, so it hits the face locator and the other
  // four still load.
  fetchModel.mockRejectedValueOnce(new Error('kelvra_face_locate: HTTP 404'));
  expect(await driver.loadModels(fetchModel)).toMatchObject({
    missing: ['kelvra_face_locate'],
    loaded: { length: 4 },
    ready: false,
  });
  // Refused before any fetch, because one missing model keeps the driver from being ready.
  expect(await driver.setHairOrientation(true, fetchModel)).toBe(false);

  expect(await driver.loadModels(fetchModel)).toMatchObject({ ready: true });
  expect(await driver.setHairOrientation(true, fetchModel)).toBe(true);
  // The portrait model is already in, so there is nothing to swap and the answer is false.
  expect(await driver.setHairOrientation(true, fetchModel)).toBe(false);
  // Loading the set brings the landscape model back.
  await driver.loadModels(fetchModel);
  expect(await driver.setHairOrientation(true, fetchModel)).toBe(true);
});

test('only a source that the driver attached is removed', async () => {
  // Sizes are floored and then raised to at least 2: 1.9 becomes 1 and then 2, and 0 becomes 2.
  const driver = newDriver(new FakeEngine(), 1.9, 0);
  expect([driver.width, driver.height]).toEqual([2, 2]);
  const picture = new Image();
  await driver.start(picture);
  expect(picture.isConnected).toBe(true);
  await driver.stop();
  expect(picture.isConnected).toBe(false);

  // Now the picture is in the page before the start, so the driver doesn't note it as its own and
  // `stop` leaves it there.
  document.body.append(picture);
  await driver.start(picture);
  await driver.stop();
  expect(picture.isConnected).toBe(true);
});

test('failures carry the engine’s own words, or say which step failed', async () => {
  const driver = newDriver(
    new FakeEngine({
      init: async () => ({ ok: false, error: 'no surface' }),
      // An empty error text is falsy, so the driver's own wording takes its place.
      buildChain: async () => ({ ok: false, error: '' }),
    }),
  );
  await expect(driver.init()).rejects.toThrow('no surface');
  await expect(driver.loadFilter(new Blob())).rejects.toThrow('buildChain failed');
});
