/*
 * Drives the reshape editor in a browser, from a new project through drawing, undoing and renaming
 * to the asset stored in the project. Each step builds on the strokes and names left by the one
 * before, so their order matters.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { undoOwner } from '../../../document/session/undoOwner';
import { useProjectStore } from '../../../document/store/projectStore';
import { mount } from '../../../ui/testing/mount';
import '../../../ui/testing/patience';
import { useReshape2dEditor } from '../reshapeEditor';
import { openReshapeEditor } from '../reshapeSession';
import Reshape2dEditorHost from './Reshape2dEditorHost';

test('a press on the face makes a feature, which is named, taken back and kept', async () => {
  useProjectStore.getState().createNewProject('face');
  mount(<Reshape2dEditorHost />);
  openReshapeEditor();
  await expect.element(page.getByText('No features yet.')).toBeVisible();
  const face = page.getByRole('img', { name: /^The face/ });
  // Nothing can be drawn before the picture is there.
  await expect
    .poll(async () => {
      await face.click();
      return useReshape2dEditor.getState().asset.features[0]?.strokes.length;
    })
    .toBe(1);
  await face.click();
  await expect.element(page.getByText('2 strokes')).toBeVisible();
  undoOwner().undo();
  await expect.element(page.getByText('1 stroke', { exact: true })).toBeVisible();

  await page.getByRole('button', { name: 'Feature 1' }).dblClick();
  // Blank text is no name, so the button is still called Feature 1 when the next line looks for
  // it.
  await userEvent.keyboard('   {Enter}');
  await page.getByRole('button', { name: 'Feature 1' }).dblClick();
  // The box selects its text on focus, so typing replaces the old name, and the spaces around the
  // new one are trimmed.
  await userEvent.keyboard(' Nose {Enter}');
  await expect.element(page.getByRole('button', { name: 'Nose' })).toHaveFocus();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // Two strokes were drawn and one was undone, so a single one is stored.
  expect(useProjectStore.getState().project?.manifest.metadata?.faceReshape2d).toMatchObject({
    features: [{ name: 'Nose', strokes: [{ brush: 'bloat', radius: 0.28 }] }],
  });
});
