/*
 * Checks the shell's UI store along with helpers for tab choice, size text and layout rectangles.
 * All store tests work on one shared store, so its starting state is captured once and put back
 * before each test. Within a test the steps build on each other and must stay in order.
 */
import { beforeEach, expect, test } from 'vitest';
import { layoutFaceBox, mediaLayerRect } from '../../scene/geometry/layoutGeometry';
import { formatProjectSize } from './formatProjectSize';
import { shownTab } from './rightPanelTabs';
import { useShellUi } from './shellUi';

const shell = () => useShellUi.getState();
const initial = shell();
// With `true` the state is replaced, not merged, so that no key set by an earlier test survives.
beforeEach(() => useShellUi.setState(initial, true));

test('region sizes are whole pixels within their bounds, and the rail opens with its width', () => {
  // 131.6 becomes 132 and opens the rail, 131.4 becomes 131 and closes it, and 1000 is cut to 280.
  const rail = [131.6, 131.4, 1000].map((width) => {
    shell().setRailW(width);
    return [shell().railW, shell().railOpen];
  });
  expect(rail).toEqual([
    [132, true],
    [131, false],
    [280, true],
  ]);
  shell().toggleRail();
  expect(shell()).toMatchObject({ railW: 56, railOpen: false });
  shell().toggleRail();
  // Reopening gives 196, not the 280 from before the rail was closed.
  expect(shell()).toMatchObject({ railW: 196, railOpen: true });

  shell().setPanelW(279.6);
  shell().setLayersH(9000);
  expect(shell()).toMatchObject({ panelW: 280, layersH: 640 });
});

test('guided mode leaves the code tab for good, and "Add a layer" forgets its last step', () => {
  shell().setTab('code');
  shell().setMode('guided');
  shell().setMode('everything');
  expect(shell().tab).toBe('layers');
  expect(shownTab('guided', 'code')).toBe('layers');

  shell().setAddLayerOpen(true, 'object');
  // Without a step, the 'object' of the call before must not linger.
  shell().setAddLayerOpen(true);
  expect(shell().addLayerStep).toBe('layer');
});

test.each([
  [-3, '0 KB'],
  [100, '1 KB'],
  [1_048_575, '1024 KB'],
  [1_048_576, '1.0 MB'],
])('%d bytes are "%s"', (bytes, text) => expect(formatProjectSize(bytes)).toBe(text));

test('face and frame media have a place without a transform', () => {
  const box = layoutFaceBox(1);
  expect(layoutFaceBox(2).width).toBeCloseTo(box.width / 2);
  const onFace = mediaLayerRect({ id: 'a', type: 'media', attachment: 'face' }, box);
  expect(onFace).toMatchObject({ cx: 0.5, w: box.width });
  expect(onFace.cy).toBeCloseTo(box.y + box.height / 2);
  const inFrame = mediaLayerRect({ id: 'b', type: 'media' }, box);
  expect(inFrame).toEqual({ cx: 0.5, cy: 0.5, w: 0.4, h: 0.225 });
});
