/*
 * Checks in a real browser where keepFocusNear sends the focus when a focused button removes
 * itself.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { keepFocusNear } from './keepFocusNear';
import { mount } from './testing/mount';

function Panel() {
  const [names, setNames] = useState(['one', 'two', 'three']);
  // Keys by name keep the buttons that stay as the same DOM elements, which keepFocusNear has
  // remembered.
  return (
    <div ref={keepFocusNear}>
      {names.map((name) => (
        <p key={name}>
          <button type="button" onClick={() => setNames(names.filter((other) => other !== name))}>
            {name}
          </button>
        </p>
      ))}
    </div>
  );
}

test('the focus goes on to the next control that stays, else to the one before', async () => {
  mount(<Panel />);
  const button = (name: string) => page.getByRole('button', { name });
  await button('two').click();
  await expect.element(button('three')).toHaveFocus();
  // Enter presses the focused "three", the last one left in order, so the focus can only go back
  // to "one".
  await userEvent.keyboard('{Enter}');
  await expect.element(button('one')).toHaveFocus();
});
