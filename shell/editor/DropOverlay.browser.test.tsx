/*
 * Sends hand-made drag events through the drop overlay in a real browser. It checks when the
 * overlay shows and hides, that files reach the importer in one call, and that drags which are not
 * its business leave the importer alone.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { DropOverlay } from './DropOverlay';

/**
 * The transfer is filled before the event is sent. The event bubbles, so one sent to a child
 * reaches listeners further up, and it is cancelable, so that the returned event can tell whether
 * its default was prevented.
 */
function drag(type: string, fill: (transfer: DataTransfer) => void, target: Element): DragEvent {
  const dataTransfer = new DataTransfer();
  fill(dataTransfer);
  const event = new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true });
  target.dispatchEvent(event);
  return event;
}

const twoFiles = (transfer: DataTransfer) => {
  transfer.items.add(new File(['a'], 'a.png'));
  transfer.items.add(new File(['b'], 'b.png'));
};
const words = (transfer: DataTransfer) => transfer.setData('text/plain', 'words');

test('files dropped anywhere go to the importer together; other drags are swallowed', async () => {
  useProjectStore.getState().clearProject();
  const onFiles = vi.fn();
  const host = mount(<DropOverlay onFiles={onFiles} />);
  const inner = host.appendChild(document.createElement('p'));

  drag('dragenter', twoFiles, host);
  await expect.element(page.getByRole('status')).toHaveTextContent('No filter is open');
  // Browsers enter the child before they leave the parent. That leave must not hide the overlay,
  // because the files are still over the child; only the second one ends the drag.
  drag('dragenter', twoFiles, inner);
  drag('dragleave', twoFiles, host);
  await expect.element(page.getByRole('status')).toBeInTheDocument();
  drag('dragleave', twoFiles, inner);
  await expect.element(page.getByRole('status')).not.toBeInTheDocument();

  useProjectStore.getState().createNewProject('Test');
  // The drag is repeated until the overlay has rendered the new project, so several enters may
  // come before the single drop.
  await vi.waitFor(() => {
    drag('dragenter', twoFiles, host);
    expect(host.textContent).toContain('Drop to add to this filter');
  });
  expect(drag('drop', twoFiles, inner).defaultPrevented).toBe(true);
  expect(onFiles.mock.calls.map(([files]) => files.length)).toEqual([2]);

  // An area that takes files itself.
  for (const type of ['dragenter', 'drop']) {
    // Preventing the default marks the event as taken, and the overlay then has to stay out of it.
    // `once` removes each listener after its event.
    inner.addEventListener(type, (event) => event.preventDefault(), { once: true });
    drag(type, twoFiles, inner);
  }
  expect(onFiles).toHaveBeenCalledTimes(1);
  await expect.element(page.getByRole('status')).not.toBeInTheDocument();

  drag('dragenter', words, host);
  // Dropped text is stopped from its default handling as well, but the importer isn't called.
  expect(drag('drop', words, host).defaultPrevented).toBe(true);
  expect(onFiles).toHaveBeenCalledTimes(1);
  await expect.element(page.getByRole('status')).not.toBeInTheDocument();
});
