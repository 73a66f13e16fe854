/*
 * Takes the boundary through a failure, a retry that fails again and a retry that works, with the
 * module's `isBroken` flag deciding whether the child throws.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { mount } from '../../ui/testing/mount';
import { RenderErrorBoundary } from './RenderErrorBoundary';

let isBroken = false;

function View() {
  if (isBroken) throw new Error('No mesh');
  return <p>Fine again</p>;
}

test('a view that cannot be drawn is explained, and comes back once it can', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  isBroken = true;
  mount(
    <RenderErrorBoundary>
      <View />
    </RenderErrorBoundary>,
  );
  const retry = page.getByRole('button', { name: 'Try to continue' });
  await expect.element(page.getByText('No mesh')).toBeVisible();
  expect(log.mock.calls.some(([text]) => text === '[app] render crash')).toBe(true);
  await retry.click();
  // The child still throws on this first retry, so the boundary must catch it a second time and
  // offer the button again.
  await expect.element(retry).toBeVisible();
  isBroken = false;
  await retry.click();
  await expect.element(page.getByText('Fine again')).toBeVisible();
  log.mockRestore();
});
