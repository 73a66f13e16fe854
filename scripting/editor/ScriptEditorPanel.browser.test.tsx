/*
 * Drives the script editor panel in a browser against the real project store, by typing, clicking
 * tabs and sending open requests. Each test starts from a new game project with the scripts 'main'
 * and 'other'. The stores outlive a single test, so the project is created afresh before each one
 * and the open request is reset after it. Checks compare two places: the text in the editor and
 * the text that the project holds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { assetText } from '../../document/parameters/textFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { isAnyEditorUnsaved, unsavedTexts } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { ScriptEditorPanel } from './ScriptEditorPanel';
import { useScriptEditorRequest } from './scriptEditorRequest';

const store = useProjectStore.getState;
/**
 * Asset data is bytes, so the text is encoded here and read back through assetText.
 */
const scriptOf = (id: string, text: string): ProjectAsset => ({
  id,
  type: 'script',
  name: `${id}.lua`,
  originalPath: `scripts/${id}.lua`,
  data: new TextEncoder().encode(text),
  metadata: {},
});
/**
 * Reads the project, not the editor, so it shows whether a save has really happened. The id must
 * exist.
 */
const storedText = (id: string) => assetText(store().project!.assets.find((one) => one.id === id)!);
const source = (id: string) => page.getByRole('textbox', { name: `${id}.lua source` });
const button = (name: string) => page.getByRole('button', { name });
const step = 'function onUpdate(dt) end';

/** Declines by itself, so that a question nobody expects fails the test. */
const confirm = vi.spyOn(window, 'confirm');
// The reset also clears the recorded calls, so a test that counts questions counts just its own.
// In 'other' the misspelt setScor is deliberate: a later test waits for the hint that it brings
// up.
beforeEach(() => {
  confirm.mockReset().mockReturnValue(false);
  store().createNewProject('game');
  store().addAsset(scriptOf('main', step));
  store().addAsset(scriptOf('other', `${step}\nkelvra.ui.setScor(1)`));
});
// The panel takes focus on mount when openRequest is above 0, so a leftover request would disturb
// the next test.
afterEach(() => useScriptEditorRequest.setState({ openRequest: 0, requestedAssetId: null }));

/**
 * Control+End puts the cursor at the end of the script, so the text is appended to whatever 'main'
 * holds.
 */
async function type(text: string) {
  await source('main').click();
  await userEvent.keyboard(`{Control>}{End}{/Control}${text}`);
}

test('whoever asks for a script can type at once', async () => {
  mount(<ScriptEditorPanel />);
  await expect.element(source('main')).toBeVisible();
  expect(source('main').element()).not.toHaveFocus();
  useScriptEditorRequest.getState().openEditor('other', 2);
  await expect.element(source('other')).toHaveFocus();
  await userEvent.keyboard('here ');
  await expect.element(source('other')).toHaveTextContent('here kelvra.ui');
});

test('only Save changes the project, and the save key is the script’s own', async () => {
  mount(<ScriptEditorPanel />);
  await expect.element(page.getByText('No obvious problems.')).toBeVisible();
  await expect.element(button('Save')).toHaveAttribute('aria-disabled', 'true');
  const onPage = vi.fn();
  window.addEventListener('keydown', onPage);
  await type(' -- x');
  await expect.element(page.getByText('unsaved')).toBeVisible();
  expect(storedText('main')).toBe(step);
  // The typing has reached the window listener as well; clearing it leaves just the keys of the
  // shortcut to check.
  onPage.mockClear();
  await userEvent.keyboard('{Control>}s{/Control}');
  window.removeEventListener('keydown', onPage);
  // The press of Control itself may reach the page, but the 's' must not, or a shortcut of the
  // page would answer it too.
  expect(onPage.mock.calls.map(([event]) => event.key)).toEqual(['Control']);
  expect(storedText('main')).toBe(`${step} -- x`);
  await expect.element(button('Saved')).toBeVisible();
  await expect.element(page.getByText('unsaved')).not.toBeInTheDocument();

  // Undoing past the save makes the text differ from the stored one again. Revert then has to
  // bring back the saved text with ' -- x', not the text from before the save.
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(page.getByText('unsaved')).toBeVisible();
  await button('Revert').click();
  await expect.element(source('main')).toHaveTextContent(`${step} -- x`);
});

test('a save takes what was typed right before it', async () => {
  mount(<ScriptEditorPanel />);
  await source('main').click();
  document.execCommand('insertText', false, '--');
  // Waits for one microtask and no longer, so the save key arrives before any work that the editor
  // puts off to a later task or frame.
  await Promise.resolve();
  const saveKey = { key: 's', ctrlKey: true, bubbles: true, cancelable: true };
  // dispatchEvent runs its listeners before it returns, so the store can be checked on the next
  // line without waiting.
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', saveKey));
  expect(storedText('main')).toContain('--');
  await expect.element(source('main')).toHaveTextContent('--');
});

test('unsaved text is never dropped without a question', async () => {
  mount(<ScriptEditorPanel />);
  await type('!');
  expect(isAnyEditorUnsaved()).toBe(true);
  expect(unsavedTexts()).toEqual([{ assetId: 'main', text: `${step}!` }]);
  // Two ways to leave the draft, a tab and a request from elsewhere, must each ask once. Both are
  // declined here, so 'main' stays open with its text.
  await page.getByRole('tab', { name: 'other.lua' }).click();
  useScriptEditorRequest.getState().openEditor('other');
  expect(confirm).toHaveBeenCalledTimes(2);
  await expect.element(source('main')).toHaveTextContent(`${step}!`);

  // The stored text now says xy while the draft still says dt and ends in '!'. The draft has to
  // win on screen, with a warning beside it.
  store().setAssetText('main', step.replace('dt', 'xy'));
  await expect.element(page.getByText(/changed elsewhere while you were typing/)).toBeVisible();
  await expect.element(source('main')).toHaveTextContent(`${step}!`);

  // From here on the question is accepted, so the same request drops the draft and opens 'other'.
  confirm.mockReturnValue(true);
  useScriptEditorRequest.getState().openEditor('other');
  await expect.element(page.getByText(/did you mean setScore/)).toBeVisible();
  expect(isAnyEditorUnsaved()).toBe(false);
  // The other file's steps stay behind.
  await source('other').click();
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(source('other')).toHaveTextContent('setScor(1)');
  // Coming back to 'main' shows the stored xy version; the dropped '!' must not return.
  await page.getByRole('tab', { name: 'main.lua' }).click();
  await expect.element(source('main')).toHaveTextContent('function onUpdate(xy) end');
});

test('a change from elsewhere shows though the length stays, and the keyboard gets out', async () => {
  mount(
    <>
      <ScriptEditorPanel />
      <button type="button">after</button>
    </>,
  );
  await expect.element(source('main')).toBeVisible();
  // Two letters replace two, so a comparison by length alone would miss this change.
  store().setAssetText('main', step.replace('dt', 'xy'));
  await expect.element(source('main')).toHaveTextContent('function onUpdate(xy) end');
  await source('main').click();
  // Escape goes first, so that the Tab after it moves the focus on instead of staying in the
  // editor.
  await userEvent.keyboard('{Escape}');
  await userEvent.tab();
  await expect.element(button('after')).toHaveFocus();
});
