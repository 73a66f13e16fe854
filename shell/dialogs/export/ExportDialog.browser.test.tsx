/*
 * Mounts the dialog with an export that rejects and works the form through its labels, as a user
 * would. The steps build on one another: the entered author must outlast the failure, and the
 * message must outlast nothing but the next change of an entry.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { HostApi } from '../../../bridge/channels';
import { useProjectStore } from '../../../document/store/projectStore';
import { mount } from '../../../ui/testing/mount';
import { ExportDialog } from './ExportDialog';

test('a failed export says why where it is seen, and keeps the form', async () => {
  await page.viewport(1200, 700);
  // Without a folder the export button is disabled and takes the obstacle as its accessible name,
  // so "Export folder" would not be found below.
  window.hostApi = { openDirectory: async () => '/out' } as Partial<HostApi> as HostApi;
  useProjectStore.getState().createNewProject('hat');
  const { project } = useProjectStore.getState();
  const onExport = vi.fn().mockRejectedValue(new Error('Already exists: hat.'));
  const onClose = vi.fn();
  mount(
    <ExportDialog
      open
      project={project!}
      projectPath={null}
      onClose={onClose}
      onExport={onExport}
    />,
  );
  const author = page.getByLabelText('Author');
  await author.fill('Ada');
  await page.getByRole('button', { name: 'Choose location' }).click();
  await page.getByRole('button', { name: 'Export folder' }).click();
  await expect.element(page.getByText('Already exists: hat.')).toBeInViewport();
  await expect.element(author).toHaveValue('Ada');
  expect(onClose).not.toHaveBeenCalled();
  // The overwrite choice is among the entries a failure is tied to.
  await page.getByRole('checkbox', { name: /^Replace existing files/ }).click();
  await expect.element(page.getByText('Already exists: hat.')).not.toBeInTheDocument();
  delete window.hostApi;
});
