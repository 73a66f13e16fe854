/*
 * Runs the library section in a real browser against a mocked filter bridge, with the account
 * store set directly to the status a test needs. The first test follows a list through search and
 * deletion, the second walks through the notices that replace the table.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { StudioFiltersApi } from '../bridge/channels';
import { mount } from '../ui/testing/mount';
import { useAccountStore } from './accountStore';
import { MyLibrarySection } from './MyLibrarySection';

const list = vi.fn<StudioFiltersApi['list']>();
const remove = vi.fn<StudioFiltersApi['remove']>();
/**
 * The sizes pin the rounding: 1,572,864 bytes is 1.5 × 1024 × 1024 and shows as 1.5 MB, while a
 * single byte shows as 1 KB. Neither filter has a date, hence the dash at the end of the Glasses
 * row.
 */
const filters = [
  { id: '1', name: 'Glasses', version: '3', versions: [1, 2, 3, 4], fileSize: 1_572_864 },
  {
    id: '2',
    name: 'Freckles',
    version: '1',
    versions: [1],
    fileSize: 1,
    assetStoreStatus: 'PUB_LISHED',
  },
];
const more = (name: string) => page.getByRole('button', { name: `More for ${name}` });

beforeEach(() => {
  list.mockReset().mockResolvedValue({ success: true, data: filters });
  remove.mockReset().mockResolvedValue({ success: true });
  window.kelvraStudioFilters = { list, remove } as Partial<StudioFiltersApi> as StudioFiltersApi;
  useAccountStore.setState({ status: 'signedIn' });
});
afterEach(() => vi.restoreAllMocks());

test('lists, searches and deletes the uploads', async () => {
  mount(<MyLibrarySection />);
  await expect
    .element(page.getByRole('row', { name: 'Glasses' }))
    .toHaveTextContent('rev 3 · 4 revisionsUploaded1.5 MB—');
  await expect
    .element(page.getByRole('row', { name: 'Freckles' }))
    .toHaveTextContent('rev 1Published1 KB');
  const search = page.getByRole('searchbox');
  // Padding and capitals must not matter, so this still finds Freckles.
  await search.fill(' FRECK ');
  await expect.element(more('Glasses')).not.toBeInTheDocument();
  await search.fill('none');
  await expect.element(page.getByText('No matches')).toBeVisible();
  await search.fill('');

  // The first question is declined and later ones are accepted, so the loop's first pass must
  // leave the row and its second must remove it.
  const ask = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValue(true);
  for (const _ of [1, 2]) {
    await more('Glasses').click();
    await page.getByRole('menuitem', { name: 'Delete' }).click();
  }
  await expect.element(more('Glasses')).not.toBeInTheDocument();
  expect(ask).toHaveBeenCalledTimes(2);
  expect(remove).toHaveBeenCalledExactlyOnceWith('1');
  // One call in all shows that the row went without the list being fetched again.
  expect(list).toHaveBeenCalledOnce();
});

test('says why there is nothing to see', async () => {
  list.mockResolvedValue({ success: false, error: { code: 'NETWORK', message: 'refused' } });
  mount(<MyLibrarySection />);
  await expect.element(page.getByText('can’t be reached (refused)')).toBeVisible();
  // The answer has to change before the press, since "Try again" fetches at once.
  list.mockResolvedValue({ success: true, data: [] });
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByText('Nothing uploaded yet')).toBeVisible();
  useAccountStore.setState({ status: 'signedOut' });
  await expect.element(page.getByText('Sign in to see your library')).toBeVisible();
});
