/*
 * Mounts panels whose loaders are put into the shared table by hand, and checks what shows when
 * loading or rendering fails. One test follows a panel through a failed load, a retry and a
 * showing from the kept module. The other puts failing, empty and absent panels side by side.
 */
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { mount } from '../../ui/testing/mount';
import { lazyPanelModules } from '../lazyPanels';
import { LazyPanel } from './LazyPanel';

/**
 * The cast drops `readonly`, so that the tests can add loaders to the very object in which
 * `LazyPanel` looks names up.
 */
const modules = lazyPanelModules as Record<string, () => Promise<Record<string, unknown>>>;

afterEach(() => {
  // This removes the loaders only. A module that has loaded stays kept under its name by
  // `useOnDemand`, so each test needs names of its own.
  for (const name of ['Flaky', 'Faulty', 'Empty']) delete modules[name];
});

function Switching({ name }: { readonly name: string }) {
  const [isShown, setShown] = useState(true);
  return (
    <>
      <button type="button" onClick={() => setShown(!isShown)}>
        switch
      </button>
      {isShown && <LazyPanel name={name} title="Files" />}
    </>
  );
}

test('a panel that could not load is tried again when it is next shown, and then kept', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const load = vi
    .fn<() => Promise<Record<string, unknown>>>()
    .mockRejectedValueOnce(new Error('The disk is gone'))
    .mockResolvedValue({ default: () => <p>All files</p> });
  modules.Flaky = load;
  mount(<Switching name="Flaky" />);
  await expect.element(page.getByRole('status', { name: 'Loading Files' })).toBeInTheDocument();
  await expect.element(page.getByText('Files could not render')).toBeInTheDocument();
  await expect.element(page.getByText('The disk is gone')).toBeInTheDocument();
  expect(log.mock.calls.some(([line]) => line === '[shell] Files failed to render')).toBe(true);

  const button = page.getByRole('button', { name: 'switch' });
  // Hiding unmounts the error boundary along with the panel, so the next showing starts without
  // the old failure and calls the loader again.
  await button.click();
  await button.click();
  await expect.element(page.getByText('All files')).toBeInTheDocument();
  await button.click();
  (button.element() as HTMLElement).click();
  await expect.element(page.getByText('All files')).toBeInTheDocument();
  // Three showings make two loads: the first was rejected, the second succeeded and was kept, and
  // the third used what was kept.
  expect(load).toHaveBeenCalledTimes(2);
  log.mockRestore();
});

test('a panel that fails or is missing says so in its own place', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  modules.Faulty = async () => ({
    default: () => {
      throw new Error('No such layer');
    },
  });
  modules.Empty = async () => ({});
  // Plain objects inherit a `constructor`, so that name counts as absent only because the lookup
  // asks for own properties.
  mount(
    <>
      <LazyPanel name="Faulty" title="Inspector" />
      <LazyPanel name="Empty" title="Code" />
      <LazyPanel name="constructor" title="Later" />
      <p>The rest</p>
    </>,
  );
  for (const text of [
    'Inspector could not render',
    'No such layer',
    'src/panels/Empty has no default-exported component',
    'Later is not here yet',
    'The rest',
  ]) {
    await expect.element(page.getByText(text)).toBeInTheDocument();
  }
  log.mockRestore();
});
