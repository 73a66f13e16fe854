/*
 * Loads a small model built in memory, in which a node with a light has a child, and checks that
 * the light is hidden while the child isn't.
 */
import { Camera } from 'three';
import { expect, test } from 'vitest';
import { buildGlb } from '../../gltf/testing/buildGlb';
import { loadModel } from './loadModel';

test('lights that a model brings along light nothing; what hangs on them stays', async () => {
  const light = { type: 'point', intensity: 5000 };
  const { scene } = await loadModel(
    buildGlb({
      asset: { version: '2.0' },
      scenes: [{ nodes: [0] }],
      nodes: [
        { name: 'lamp', extensions: { KHR_lights_punctual: { light: 0 } }, children: [1] },
        { name: 'shade' },
      ],
      extensionsUsed: ['KHR_lights_punctual'],
      extensions: { KHR_lights_punctual: { lights: [light] } },
    }),
  );
  // Tests against the layers of a new camera, as the renderer does; a parent's layers don't pass
  // down to its children.
  const isSeen = (name: string) => scene.getObjectByName(name)?.layers.test(new Camera().layers);
  expect(scene.getObjectByProperty('isLight', true)?.name).toBe('lamp');
  expect([isSeen('lamp'), isSeen('shade')]).toEqual([false, true]);
});
