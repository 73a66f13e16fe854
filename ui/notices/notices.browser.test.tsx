/*
 * Runs the progress overlay and the toast stack against their real stores in a browser, where
 * painting, focus and layout can be observed. Notices are mostly raised inside `flushSync`, so
 * that the next line can already read the rendered page.
 */
import { flushSync } from 'react-dom';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../testing/mount';
import { ProgressOverlay } from './ProgressOverlay';
import { ToastStack } from './ToastStack';
import { beginProgressTask } from './taskProgress';
import { toast } from './toast';

test('a stage is on screen before the step after it blocks the page', async () => {
  mount(<ProgressOverlay />);
  const task = beginProgressTask('Saving project');
  let painted = false;
  // A message posted from a frame callback is handled after that callback has ended. Had `stage`
  // resolved within its own frame callback, `painted` would still be false.
  requestAnimationFrame(() => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      painted = true;
    };
    port2.postMessage(null);
  });
  // A fraction above 1 is allowed: the overlay limits it, so 1.4 draws a full bar.
  await task.stage('Writing file', 1.4);
  expect(painted).toBe(true);
  const overlay = page.getByRole('status');
  expect(overlay.element().textContent).toBe('Saving projectWriting file…');
  task.done();
  await expect.element(overlay).not.toBeInTheDocument();
});

test('notices are announced by severity and dismissed one by one or together', async () => {
  const host = mount(<ToastStack />);
  const roles = () => [...host.querySelectorAll('[role]')].map((card) => card.getAttribute('role'));
  flushSync(() => {
    // Equal severity, title and detail make one card with the count 2, too few cards for "Dismiss
    // all".
    toast.error('Broken', 'line 1');
    toast.error('Broken', 'line 1');
  });
  await expect.element(page.getByRole('alert')).toHaveTextContent('×2');
  expect(page.getByText('Dismiss all').elements()).toHaveLength(0);
  flushSync(() => toast.success('Done'));
  expect(roles()).toEqual(['alert', 'status']);
  flushSync(() => toast.error('Also broken'));
  await page.getByTitle('Dismiss error').first().click();
  await expect.element(page.getByText('line 1')).not.toBeInTheDocument();
  // Makes two errors again. They don't expire, so "Dismiss all" is there even if the success
  // notice has timed out.
  flushSync(() => toast.error('Broken again'));
  await page.getByText('Dismiss all').click();
  expect(roles()).toEqual([]);
});

test('the last notice gives the focus back, and none covers the control that has it', async () => {
  const root = mount(
    <>
      <button type="button" style={{ position: 'fixed', top: 70, right: 40 }}>
        Export
      </button>
      <ToastStack />
    </>,
  );
  flushSync(() => toast.error('Broken'));
  const control = page.getByRole('button', { name: 'Export' });
  const boxOf = (selector: string) => root.querySelector(selector)!.getBoundingClientRect();
  // Compares vertical edges only. The first `button` in the root is Export, as it comes before the
  // stack.
  const isUnderNotice = () => boxOf('[role="alert"]').top < boxOf('button').bottom;
  expect(isUnderNotice()).toBe(true);
  (control.element() as HTMLElement).focus();
  // Read with no wait: the stack must have moved by the time `focus()` returns.
  expect(isUnderNotice()).toBe(false);
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(control).toHaveFocus();
});
