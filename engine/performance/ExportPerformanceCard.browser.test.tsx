/*
 * Follows the card's closing sentence, which may call a filter ready only while the preview runs
 * and nothing speaks against an export. Both tests drive the real project and preview stores from
 * outside and watch the mounted card change, so each expectation depends on the store calls before
 * it.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { TextLayer } from '../../document/filterManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { useEnginePreview } from '../useEnginePreview';
import { ExportPerformanceCard } from './ExportPerformanceCard';

/**
 * Matches the running preview's wording alone; the sentence shown without a preview lacks these
 * words.
 */
const verdict = page.getByText(/as it is/);

/**
 * Reads the project from the store, so that a manifest update in a test reaches the mounted card
 * as a new prop.
 */
function OpenFilterCard() {
  const project = useProjectStore((store) => store.project);
  return project && <ExportPerformanceCard project={project} />;
}

// The preview store outlives a test. A preview left registered would show the verdict too early in
// the first test's opening checks.
afterEach(() => useEnginePreview.getState().unregister());

test('a filter is called ready to export only once the preview runs all of it', async () => {
  useProjectStore.getState().createNewProject('hat');
  mount(<OpenFilterCard />);
  await expect.element(page.getByText(/Only the preview tells/)).toBeVisible();
  await expect.element(verdict).not.toBeInTheDocument();
  useEnginePreview.getState().register(async () => {});
  await expect.element(verdict).toBeVisible();
  // The second list holds the broken parts; the first, left empty here, is not what raises the
  // alert.
  useEnginePreview.getState().setNotDrawn([], ['Glow (no such word)']);
  await expect.element(page.getByRole('alert')).toHaveTextContent('Glow (no such word)');
  await expect.element(verdict).not.toBeInTheDocument();
});

test('a filter that an export refuses, or has doubts about, is not called ready', async () => {
  const { createNewProject, updateManifest } = useProjectStore.getState();
  createNewProject('hat');
  const { manifest } = useProjectStore.getState().project!;
  // Builds on the manifest as it was at the start and replaces its layers, so calls don't add up:
  // the second text no longer carries the missing font.
  const showText = (text: Partial<TextLayer>) =>
    updateManifest({ ...manifest, layers: [{ id: 'title', type: 'text', text: 'Hi', ...text }] });
  useEnginePreview.getState().register(async () => {});
  mount(<OpenFilterCard />);
  await expect.element(verdict).toBeVisible();
  showText({ fontAsset: 'gone' });
  await expect.element(page.getByRole('alert')).toHaveTextContent('uses font asset "gone"');
  await expect.element(verdict).not.toBeInTheDocument();
  // One character, the é, lies outside ASCII. This brings a warning rather than a refusal, and
  // that alone must take the verdict away.
  showText({ text: 'Olé' });
  await expect.element(page.getByText(/contains 1 non-ASCII/)).toBeVisible();
  await expect.element(verdict).not.toBeInTheDocument();
});
