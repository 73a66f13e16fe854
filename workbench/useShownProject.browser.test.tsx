/*
 * Checks when a panel outside a drag sees edits to the project: at once before the pointer moves,
 * late during the drag, and at once when it ends.
 */
import { flushSync } from 'react-dom';
import { expect, test } from 'vitest';
import { useProjectStore } from '../document/store/projectStore';
import { mount } from '../ui/testing/mount';
import { followsDrag, useShownProject } from './useShownProject';

function Name() {
  return <p {...followsDrag}>{useShownProject()?.manifest.name}</p>;
}

const press = (type: string, on: Element) =>
  on.dispatchEvent(new PointerEvent(type, { bubbles: true }));
const edit = (name: string) => useProjectStore.getState().updateManifest({ name });

test('panels rest during a drag elsewhere and have caught up when it ends', async () => {
  useProjectStore.getState().createNewProject('Test');
  const panel = mount(<Name />).querySelector('p')!;
  const shown = () => expect.poll(() => panel.textContent);
  edit('one');
  await shown().toBe('one');

  // The press lands on the body, outside the element marked with `followsDrag`, so the panel may
  // rest.
  press('pointerdown', document.body);
  flushSync(() => edit('pressed'));
  expect(panel.textContent).toBe('pressed');
  press('pointermove', document.body);
  // "two" makes the panel hold "pressed" and starts the timer; "three" changes neither, and shows
  // when the timer runs out.
  for (const name of ['two', 'three']) edit(name);
  expect(panel.textContent).toBe('pressed');
  await shown().toBe('three');
  edit('four');
  press('pointerup', document.body);
  await shown().toBe('four');
});
