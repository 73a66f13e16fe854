import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { useEnginePreview } from '../useEnginePreview';
import { ExportPerformanceCard } from './ExportPerformanceCard';

test('a filter is called ready to export only once the preview runs all of it', async () => {
  useProjectStore.getState().createNewProject('hat');
  mount(<ExportPerformanceCard project={useProjectStore.getState().project!} />);
  const verdict = page.getByText(/as it is/);
  await expect.element(page.getByText(/Only the preview tells/)).toBeVisible();
  await expect.element(verdict).not.toBeInTheDocument();
  useEnginePreview.getState().register(async () => {});
  await expect.element(verdict).toBeVisible();
  useEnginePreview.getState().setNotDrawn([], ['Glow (no such word)']);
  await expect.element(page.getByRole('alert')).toHaveTextContent('Glow (no such word)');
  await expect.element(verdict).not.toBeInTheDocument();
});
