/*
 * Checks that a click on a button still counts when the value typed just before it moves that
 * button.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { NumberField } from '../ui/controls/NumberField';
import { mount } from '../ui/testing/mount';
import { useTypedFirst } from './useTypedFirst';

const apply = vi.fn();

function Form() {
  useTypedFirst();
  const [height, setHeight] = useState(0);
  return (
    <>
      <NumberField aria-label="Height" value={height} onChange={setHeight} />
      <div style={{ height }} />
      <button type="button" onClick={() => apply(height)}>
        Apply
      </button>
    </>
  );
}

test('a button that moves with what was typed still gets its click', async () => {
  mount(<Form />);
  // A height of 100 stretches the empty block above the button from 0 to 100 pixels, which pushes
  // the button down.
  await page.getByRole('spinbutton').fill('100');
  // Unforced, the driver would press again where the button has gone.
  await page.getByRole('button').click({ force: true });
  // The argument 100 instead of 0 shows that the click ran the handler drawn after the typed value
  // was taken.
  expect(apply).toHaveBeenCalledExactlyOnceWith(100);
});
