/*
 * Checks in a browser which key presses reach the project's commands. A small component registers
 * the shortcuts as it mounts and offers elements to focus; the tests then press keys and count the
 * calls. The registry is shared by the whole page, so what a test registers there stays until it
 * is removed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../../ui/testing/mount';
import { shortcutRegistry } from './pageShortcuts';
import { useProjectShortcuts } from './useProjectShortcuts';

/**
 * There is no onOpen here, so the shortcut project-open must not be registered at all.
 */
const actions = { onSave: vi.fn(), onSaveAs: vi.fn(), onExport: vi.fn() };

function Project() {
  useProjectShortcuts(actions);
  return (
    <>
      <button type="button">Button</button>
      <input aria-label="Text" />
      <input aria-label="Colour" type="color" />
      {/* biome-ignore lint/a11y/useSemanticElements: stands for a code editor */}
      <div role="textbox" contentEditable tabIndex={0} aria-label="Code" />
    </>
  );
}

beforeEach(() => {
  vi.clearAllMocks();
});

test('each key press runs its one command', async () => {
  mount(<Project />);
  await userEvent.keyboard('{Control>}s{/Control}');
  expect(actions.onSave).toHaveBeenCalledTimes(1);
  expect(actions.onSaveAs).not.toHaveBeenCalled();
  await userEvent.keyboard('{Control>}{Shift>}S{/Shift}{/Control}');
  await userEvent.keyboard('{Control>}{Shift>}E{/Shift}{/Control}');
  // Alt is not looked at, so this is the second save. In the next line the held Meta rules out the
  // first press, and the plain s at the end lacks Control.
  await userEvent.keyboard('{Control>}{Alt>}s{/Alt}{/Control}');
  await userEvent.keyboard('{Control>}{Meta>}s{/Meta}{/Control}s');
  expect(actions.onSaveAs).toHaveBeenCalledTimes(1);
  expect(actions.onExport).toHaveBeenCalledTimes(1);
  expect(actions.onSave).toHaveBeenCalledTimes(2);
  expect(shortcutRegistry.getAll().map(({ id }) => id)).not.toContain('project-open');
});

test.for([
  ['Button', 1],
  ['Colour', 1],
  ['Text', 0],
  ['Code', 0],
] as const)('with the focus on %s a shortcut runs %i times', async ([name, times]) => {
  mount(<Project />);
  const element = name === 'Button' ? page.getByText(name) : page.getByLabelText(name);
  element.element().focus();
  await userEvent.keyboard('{Control>}s{/Control}');
  expect(actions.onSave).toHaveBeenCalledTimes(times);
});

test('an id that is registered again keeps its place', () => {
  const first = vi.fn();
  const second = vi.fn();
  const definition = { key: 'k', description: 'K' };
  shortcutRegistry.register('a', { ...definition, handler: () => {} });
  shortcutRegistry.register('b', { ...definition, handler: second });
  // The Map keeps the place of a, so its new handler runs for K although b was registered before
  // this call. Were a moved to the end, b would take the key.
  shortcutRegistry.register('a', { ...definition, handler: first });
  shortcutRegistry.start();
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'K' }));
  expect(first).toHaveBeenCalledTimes(1);
  expect(second).not.toHaveBeenCalled();
  shortcutRegistry.clear();
});
