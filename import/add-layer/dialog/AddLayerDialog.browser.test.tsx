/*
 * Drives the dialog for adding a layer in a real browser, by keyboard and by mouse, and checks
 * which kind it hands to `onChoose`. Stored recent kinds and the shell's mode also shape what the
 * dialog offers, so both are reset before each test. As the callbacks are mocks, a choice does not
 * close the dialog, and one test can choose several times; only `Opener` really closes it.
 */
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../../../ui/testing/mount';
import { type AddLayerStep, useShellUi } from '../../../workbench/shellUi';
import { AddLayerDialog } from './AddLayerDialog';

const storageKey = 'kelvra.studio.addLayer.recent';
const onChoose = vi.fn();
const onClose = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  localStorage.clear();
  // `true` replaces the whole state instead of merging, so a mode set by one test does not reach
  // the next.
  useShellUi.setState(useShellUi.getInitialState(), true);
});

const open = (initialStep?: AddLayerStep) =>
  mount(<AddLayerDialog initialStep={initialStep} onChoose={onChoose} onClose={onClose} />);
/**
 * The full list offers its kinds as options, while the recent ones are buttons; the same kind can
 * therefore be found as either.
 */
const option = (name: RegExp) => page.getByRole('option', { name });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const search = page.getByRole('searchbox', { name: 'Search layer kinds' });

test('the keyboard alone finds and chooses a kind', async () => {
  open();
  await expect.element(search).toHaveFocus();
  await userEvent.keyboard('{Tab}{ArrowUp}');
  await expect.element(option(/^Background blur/)).toHaveFocus();
  // `>4/` presses the key four times and then releases it.
  await userEvent.keyboard('{ArrowDown>4/}');
  await expect.element(option(/^Colour LUT/)).toHaveFocus();
  // The last option but one, chosen with the space bar.
  await userEvent.keyboard('{End}{ArrowUp} ');
  expect(onChoose).toHaveBeenLastCalledWith('parameter');
  // Tab goes round within the dialog and comes back to the search.
  await userEvent.keyboard('{Tab}{Tab}');
  await expect.element(search).toHaveFocus();

  // Neither capitals nor spaces around the words may matter.
  await search.fill(' CLIP ');
  await expect.poll(() => page.getByRole('option').elements().length).toBe(3);
  // The kind that was chosen last stands in between.
  await userEvent.keyboard('{Tab}{Tab}{Enter}');
  expect(onChoose).toHaveBeenLastCalledWith('bg-video');
  await search.fill('lut');
  // Enter in the search chooses a match without a move to the list first.
  await userEvent.keyboard('{Enter}');
  expect(onChoose).toHaveBeenLastCalledWith('lut');
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(option(/^Colour LUT/)).toHaveFocus();
  await search.fill('spoon');
  await expect.element(page.getByText('Nothing matches “spoon”')).toBeVisible();
  await button('Clear search').click();
  await expect.element(option(/^Text layer/)).toBeInTheDocument();
  await userEvent.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledOnce();
});

// Words that authors use need not occur in a kind's id: “lipstick” has to lead to `beauty`.
test.each([
  ['glasses', 'model-layer'],
  ['lipstick', 'beauty'],
  ['hat', 'model-layer'],
  ['music', 'audio'],
  ['face paint', 'face-mask'],
  ['warp', '2d-reshape'],
])('an author who looks for “%s” finds %s', async (words, kind) => {
  open();
  await search.fill(words);
  await userEvent.keyboard('{Enter}');
  expect(onChoose).toHaveBeenCalledWith(kind);
});

/**
 * Mounts and unmounts the dialog as a program would, with the button that opened it still on the
 * page.
 */
function Opener() {
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        open
      </button>
      {isOpen && <AddLayerDialog onChoose={close} onClose={close} />}
    </>
  );
}

test('Enter in the search does not open the dialog anew', async () => {
  mount(<Opener />);
  await button('open').click();
  await search.fill('lut');
  await userEvent.keyboard('{Enter}');
  // Focus returns to the opening button while Enter is being handled; if the same key press also
  // reached that button, the dialog would open again.
  await expect.element(button('open')).toHaveFocus();
  await expect.element(search).not.toBeInTheDocument();
});

test('the last two kinds are at hand, and a damaged list is an empty one', async () => {
  // `gone` is no kind of layer and must be passed over.
  localStorage.setItem(storageKey, '["text", "gone", "lut", "hair"]');
  open();
  await button('Colour LUT').click();
  // The chosen kind moves to the front instead of appearing twice, and the list is cut to two.
  expect(localStorage.getItem(storageKey)).toBe('["lut","text"]');
  await option(/^Beauty/).click();
  expect(localStorage.getItem(storageKey)).toBe('["beauty","lut"]');

  localStorage.setItem(storageKey, '{');
  open();
  // The first dialog is still mounted, so the one that read the damaged list is the second.
  await expect.element(page.getByRole('dialog').nth(1)).not.toHaveTextContent('Recent');
});

test('scripts wait for the mode that shows their code', async () => {
  localStorage.setItem(storageKey, '["script"]');
  useShellUi.getState().setMode('guided');
  open();
  // Marked with `aria-disabled`, the entry can still take focus and explain itself through its
  // title; pressing Enter on it must do nothing.
  await expect.element(button('Script')).toHaveAttribute('aria-disabled', 'true');
  (option(/^Script/).element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  expect(onChoose).not.toHaveBeenCalled();
  await expect
    .element(option(/^Script/))
    .toHaveAttribute('title', 'Turn on Everything to add scripts');
  // Changed while the dialog is open, which has to follow without being opened again.
  useShellUi.getState().setMode('everything');
  await option(/^Script.*write it in the Code panel/).click();
  expect(onChoose).toHaveBeenCalledWith('script');
});

test('a model goes on a face or a hand, and is no recent kind', async () => {
  // Starts directly at the second step, where a model gets its place.
  open('object');
  await userEvent.keyboard('{Tab}{Enter}');
  expect(onChoose).toHaveBeenCalledWith('model-hand');
  // Nothing is stored, as `model-hand` is a place for a model and not a kind in the list.
  expect(localStorage.getItem(storageKey)).toBeNull();
  // Leads back to the first step, with the search focused as on a fresh start.
  await button('Add a layer').click();
  await expect.element(search).toHaveFocus();
});
