/*
 * Checks in a real browser how modals take, hold and give back the focus, what closes them, and
 * how a card and a locked row are laid out. Small components hold the open state, so closing a
 * modal really unmounts it and runs the focus trap's cleanup. Key presses go through the browser,
 * since the trap steps in only at the ends of the Tab cycle and leaves the moves between to the
 * default action. The steps within a test build on each other: each starts from where the last one
 * left the focus.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Tooltip } from '../controls/Tooltip';
import { ToastStack } from '../notices/ToastStack';
import { toast } from '../notices/toast';
import { mount } from '../testing/mount';
import { ContextRow } from './ContextRow';
import { DialogCard } from './DialogCard';
import { ModalOverlay } from './ModalOverlay';

/**
 * An exact name keeps "Dismiss" from also matching "Dismiss all".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Retries until the focus arrives, as it moves only after React has rendered the change.
 */
const focused = (name: string) => expect.element(button(name)).toHaveFocus();

/** A dialog that opens another one from inside. */
function Nested() {
  // How many dialogs are open: 0 none, 1 the lower, 2 both. Setting 0 from the upper one closes
  // the two in a single render.
  const [open, setOpen] = useState(0);
  return (
    <>
      <button type="button" onClick={() => setOpen(1)}>
        Open
      </button>
      {open > 0 && (
        <ModalOverlay onClose={() => setOpen(0)} labelledBy="lower">
          <DialogCard title="Lower" titleId="lower" onClose={() => setOpen(0)}>
            <button type="button" style={{ display: 'none' }}>
              Hidden
            </button>
            <button type="button" onClick={() => setOpen(2)}>
              More
            </button>
            <button type="button" tabIndex={-1}>
              Not a stop
            </button>
          </DialogCard>
        </ModalOverlay>
      )}
      {open > 1 && (
        <ModalOverlay onClose={() => setOpen(1)} labelledBy="upper">
          <DialogCard title="Upper" titleId="upper" closeLabel="Back" onClose={() => setOpen(1)}>
            <button type="button" onClick={() => setOpen(0)}>
              Finish
            </button>
          </DialogCard>
        </ModalOverlay>
      )}
    </>
  );
}

// Lower has Cancel and More as its tab stops. The hidden button and the one with index -1 match
// the trap's selector but fail `isTabStop`, so Shift+Tab from Cancel wraps to More.
test('nested dialogs keep the focus inside, and each gives it back', async () => {
  mount(<Nested />);
  await button('Open').click();
  await focused('Cancel');
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await focused('More');
  await userEvent.keyboard('{Tab}');
  await focused('Cancel');

  await button('More').click();
  await focused('Back');
  // The first Tab is the browser's own move from Back to Finish; the second starts at the last
  // stop and is wrapped to Back.
  await userEvent.keyboard('{Tab}{Tab}');
  await focused('Back');
  await userEvent.keyboard('{Escape}');
  await focused('More');
  // Escape has closed the topmost dialog alone.
  expect(page.getByRole('dialog').elements()).toHaveLength(1);
  await userEvent.keyboard('{Escape}');
  await focused('Open');

  // Both dialogs go at once here. More, the opener of the upper one, disappears with the lower, so
  // the upper has to inherit Open as the place to return to.
  await button('Open').click();
  await button('More').click();
  await button('Finish').click();
  await focused('Open');
});

/**
 * The input takes the focus while React commits, before the trap's layout effect runs. The trap
 * therefore relies on the element it noted during the first render, and doesn't move the focus to
 * First.
 */
function Naming() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Name it
      </button>
      {open && (
        <ModalOverlay onClose={() => setOpen(false)}>
          <button type="button">First</button>
          {/* biome-ignore lint/a11y/noAutofocus: what is tested */}
          <input aria-label="Name" autoFocus />
        </ModalOverlay>
      )}
    </>
  );
}

test('a control that asks for the focus gets it, and the opener has it again at the end', async () => {
  mount(<Naming />);
  await button('Name it').click();
  await expect.element(page.getByLabelText('Name', { exact: true })).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await focused('Name it');

  await button('Name it').click();
  // The press lands near the corner, since a click without a position goes to the middle of the
  // element, where the content may lie. It can take the focus off the input, which does no harm:
  // the opener was noted on mounting.
  const veil = document.querySelector('[data-kelvra-overlay]')!;
  await userEvent.click(veil, { position: { x: 5, y: 5 } });
  await focused('Name it');
});

// Modal and notices form two rings, First to Name and Dismiss alone. Tab from Name goes to ring (0
// + 1) % 2 = 1, and from Dismiss to (1 + 1) % 2 = 0. Shift+Tab from First gives -1, which `at`
// reads as the last ring.
test('a notice above a dialog is within reach of Tab', async () => {
  mount(
    <>
      <button type="button">Behind</button>
      <ToastStack />
      <Naming />
    </>,
  );
  // An error has no timer, so the notice stays until the Enter below dismisses it.
  toast.error('That went wrong');
  await button('Name it').click();
  await expect.element(page.getByLabelText('Name', { exact: true })).toHaveFocus();
  await userEvent.keyboard('{Tab}');
  await focused('Dismiss');
  await userEvent.keyboard('{Tab}');
  await focused('First');
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await focused('Dismiss');
  await userEvent.keyboard('{Enter}');
  await focused('First');
});

/** A dialog that puts something else in the opener's place and makes way for a second one. */
function Replacing() {
  // Step 1 opens a modal over Add, step 2 swaps Add for Edit and the modal for another, step 3
  // leaves Edit alone. The `key` makes React mount a new overlay at step 2 instead of reusing the
  // first, so the focus record must pass from one to the other.
  const [step, setStep] = useState(0);
  return (
    <>
      <section>
        {step < 2 && (
          <button type="button" onClick={() => setStep(1)}>
            Add
          </button>
        )}
        {step >= 2 && <button type="button">Edit</button>}
      </section>
      {(step === 1 || step === 2) && (
        <ModalOverlay key={step} onClose={() => setStep(3)}>
          <button type="button" onClick={() => setStep(2)}>
            Go on
          </button>
        </ModalOverlay>
      )}
    </>
  );
}

// The second modal opens with the focus on the body and takes over the record of Add. Add is no
// longer in the page at Escape, so the first tab stop of its `section` gets the focus: Edit.
test('an opener that has gone leaves the focus to what took its place', async () => {
  mount(<Replacing />);
  await button('Add').click();
  await button('Go on').click();
  await expect.element(button('Edit')).toBeInTheDocument();
  await userEvent.keyboard('{Escape}');
  await focused('Edit');
});

test('only a press on the veil itself closes, and a tooltip takes Escape first', async () => {
  // A mock that closes nothing: the dialog stays mounted and the calls add up through the test.
  const onClose = vi.fn();
  const host = mount(
    <ModalOverlay onClose={onClose}>
      <DialogCard width={300} title="Card" onClose={onClose}>
        <Tooltip text="Explained">
          <button type="button">Hinted</button>
        </Tooltip>
      </DialogCard>
    </ModalOverlay>,
  );
  await page.getByRole('heading', { name: 'Card' }).click();
  // Hovering brings up the tooltip, which uses up the first Escape; the second reaches the modal.
  await button('Hinted').hover();
  await userEvent.keyboard('{Escape}');
  expect(onClose).not.toHaveBeenCalled();
  await userEvent.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledTimes(1);

  const veil = host.querySelector('[data-kelvra-overlay]')!;
  await userEvent.click(veil, { position: { x: 5, y: 5 } });
  expect(onClose).toHaveBeenCalledTimes(2);
});

test('a card that scrolls stays within the window, with its footer in view', async () => {
  mount(
    <ModalOverlay onClose={() => {}}>
      <DialogCard title="Long" onClose={() => {}} scrollBody footer={<span>Foot</span>}>
        <div style={{ height: 3000 }} />
      </DialogCard>
    </ModalOverlay>,
  );
  const card = page.getByRole('dialog').element().firstElementChild!;
  // At most 88% of the window's height, with one pixel to spare for rounding: 705 px in a window
  // of 800.
  expect(card.getBoundingClientRect().height).toBeLessThanOrEqual(window.innerHeight * 0.88 + 1);
  await expect.element(page.getByText('Foot')).toBeInViewport({ ratio: 0.9 });
});

test('the two texts of a locked row go below each other where it is narrow', () => {
  const host = mount(
    <div style={{ width: 280 }}>
      <ContextRow dot="red" locked>
        Runs on the face mask
      </ContextRow>
    </div>,
  );
  // Goes by document order: the first span is skipped, the next two are the text and the lock.
  // Another span in the row would shift them. Side by side, the lock would start above the text's
  // lower edge.
  const [, text, lock] = [...host.querySelectorAll('span')].map((e) => e.getBoundingClientRect());
  expect(lock!.top).toBeGreaterThanOrEqual(text!.bottom);
});
