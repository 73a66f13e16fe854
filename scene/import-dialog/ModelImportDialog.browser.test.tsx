/*
 * Drives the mounted dialog through three import requests in a row: one dismissed with Escape, one
 * confirmed without the animation, one cancelled by its button. Each request is a promise that the
 * dialog settles, with null on cancelling and with the options on confirming.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { inspectGlbModel } from '../../gltf/inspectGlbModel';
import { samplePyramid } from '../../gltf/testing/samplePyramid';
import { requestModelImportOptions } from '../../import/assets/modelImportRequests';
import { rewriteModel } from '../../import/assets/rewriteModel';
import { mount } from '../../ui/testing/mount';
import { ModelImportDialogHost } from './ModelImportDialogHost';

const { glb } = samplePyramid();
const ask = () => requestModelImportOptions('Avatar.VRM', glb, inspectGlbModel(glb));

test('the dialog shows what the import will weigh, and answers with what was chosen', async () => {
  mount(<ModelImportDialogHost />);
  // Not awaited here, as the promise settles only once the dialog has been answered.
  const cancelled = ask();
  await expect.element(page.getByRole('dialog', { name: 'Add a 3D model' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(await cancelled).toBeNull();

  const answer = ask();
  const animation = page.getByRole('radiogroup', { name: "Keep the model's animation" });
  await animation.getByRole('radio', { name: 'Remove' }).click();
  // Name conversion is on without being chosen: it starts on, and applies because the sample is a
  // VRM whose shapes are kept.
  const options = {
    convertVrmNames: true,
    includeBlendshapes: true,
    includeAnimation: false,
    recenterOrigin: false,
  };
  // The expected weight comes from the same rewrite that the dialog measures with, so it follows
  // changes to the sample or the rewriter.
  const size = formatBytes(rewriteModel(glb, options).byteLength);
  await expect.element(page.getByText(size, { exact: true })).toBeVisible();
  await expect.element(page.getByText('Avatar.glb')).toBeVisible();
  await page.getByRole('button', { name: 'Add model' }).click();
  expect(await answer).toEqual(options);

  const next = ask();
  // The removal chosen for the previous request must not carry over to this one.
  await expect.element(animation.getByRole('radio', { name: /^Keep/ })).toBeChecked();
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();
  expect(await next).toBeNull();
});
