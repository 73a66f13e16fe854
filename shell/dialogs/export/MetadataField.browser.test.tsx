/*
 * Types into a field whose text is slugged on each keystroke, and checks that caret and separators
 * survive the cleaning.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../../../ui/testing/mount';
import { exportSlug } from './exportMetadata';
import { MetadataField } from './MetadataField';

function IdField() {
  const [id, setId] = useState('cat_ears');
  return <MetadataField label="ID" value={id} clean={exportSlug} onChange={setId} />;
}

test('an id can be edited in its middle, whatever is typed', async () => {
  mount(<IdField />);
  const field = page.getByLabelText('ID');
  await field.click();
  // The caret stands after "cat". The typed space becomes a second underscore, and "and" lands
  // between the two.
  await userEvent.keyboard('{Home}{ArrowRight}{ArrowRight}{ArrowRight}S and');
  await expect.element(field).toHaveValue('cats_and_ears');
  // The space is cleaned away at once, so Backspace takes the "s".
  await userEvent.keyboard('{End} {Backspace}');
  await expect.element(field).toHaveValue('cats_and_ear');
  await userEvent.keyboard('{End} rings_2');
  await expect.element(field).toHaveValue('cats_and_ear_rings_2');
});
