/*
 * Checks in a real browser that EditorWindow takes the focus when it opens, keeps Tab inside and
 * leaves keys to the editor that handles them. Buttons before and after the window would catch a
 * focus that escapes.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../testing/mount';
import { EditorWindow } from './EditorWindow';

test('the keyboard stays in the editor, which has Escape and Tab for itself', async () => {
  mount(
    <>
      <button type="button">Covered</button>
      <EditorWindow title="Mask" note="unsaved" actions={<button type="button">Undo</button>}>
        <div contentEditable suppressContentEditableWarning>
          source
        </div>
      </EditorWindow>
      <button type="button">Also covered</button>
    </>,
  );
  const source = page.getByText('source');
  const undo = page.getByRole('button', { name: 'Undo' });
  await expect.element(page.getByRole('dialog', { name: 'Mask' })).toHaveFocus();
  // From the window itself, going backwards wraps to the last stop, the editable text. Tab then
  // wraps from there to Undo, the first.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await expect.element(source).toHaveFocus();
  await userEvent.keyboard('{Tab}');
  await expect.element(undo).toHaveFocus();
  await userEvent.keyboard('{Tab}');
  await expect.element(source).toHaveFocus();

  // As an editor does that indents.
  source.element().addEventListener('keydown', (event) => event.preventDefault());
  // The listener above comes after the Tab walk, because it would have stopped those moves.
  await userEvent.keyboard('{Tab}{Escape}');
  await expect.element(source).toHaveFocus();
  await expect.element(page.getByRole('dialog', { name: 'Mask' })).toBeVisible();
});
