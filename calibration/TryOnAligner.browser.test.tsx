/*
 * Drives the mounted aligner in a real browser through its buttons, file input, keyboard and
 * slider, and reads results from the panel's text and from the exported blob. One test follows a
 * watch from loading to export and on to a change of target; the other checks that models pointing
 * to outside files are refused without a request.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { riggedPlate } from '../scene/viewport/testing/sampleModels';
import { mount } from '../ui/testing/mount';
import { TryOnAligner } from './TryOnAligner';

// The spies sit on shared browser objects such as `URL` and `window`, so they would otherwise last
// into the next test.
afterEach(() => vi.restoreAllMocks());

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const panelText = () => document.querySelector('section')!.textContent!;
const status = () => page.getByRole('status').element().textContent;

async function load(name: string, content: BlobPart): Promise<void> {
  // Takes the first file input on the page, which is the one for the model.
  const input = document.querySelector<HTMLInputElement>('input[type=file]')!;
  await userEvent.upload(input, new File([content], name));
}

test('a watch is fitted onto the wrist, and leaves with the target', async () => {
  mount(<TryOnAligner initialTarget="wrist" />);
  expect(status()).toBe('Load a watch GLB to begin.');
  expect(panelText()).not.toContain('Occluder profile');
  await load('Diver.glb', riggedPlate());
  await vi.waitFor(() =>
    expect(status()).toBe('Loaded Diver.glb. Drag / rotate / scale onto the wrist.'),
  );

  // A function, since the text has to be read anew after each step.
  const numbers = () => page.getByText(/^pos/).element().parentElement!.textContent;
  const before = numbers();
  await press('Switch to Left wrist');
  expect(panelText()).toContain('Aligning: LEFT WRIST');
  expect(numbers()).toBe(before);

  // Keys reach the gizmo only while the scene has the focus, and pressing a button takes it away;
  // hence the second focus after 'rotate'.
  (page.getByRole('application').element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowRight}{Shift>}{PageDown}{/Shift}');
  await press('rotate');
  (page.getByRole('application').element() as HTMLElement).focus();
  await userEvent.keyboard('{Shift>}{ArrowUp}{/Shift}');
  // A plain arrow moves by 0.001 and Shift makes it ten times as much, hence 0.001 on x and -0.010
  // on z. In rotate mode, Shift with the up arrow turns 10 degrees about y.
  expect(numbers()).toMatch(/^pos\s+\[0\.001, 0\.000, -0\.010\]rot°\s+\[0\.0, 10\.0, 0\.0\]/);

  page
    .getByRole('slider', { name: /Live reflection/ })
    .element()
    .focus();
  // End takes the slider to its maximum, so `envReflect` must leave as 1 rather than its default
  // of 0.
  await userEvent.keyboard('{End}');
  const made = vi.spyOn(URL, 'createObjectURL');
  // Stubbed so that the export starts no download; the blob is caught where its URL is made.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  await press('Export calibration JSON');
  const text = await (made.mock.calls[0]![0] as Blob).text();
  const record = JSON.parse(text);
  expect(text).toBe(JSON.stringify(record, null, 2));
  expect(Object.keys(record).at(-1)).toBe('reflection');
  expect(record).toMatchObject({
    watchAsset: 'Diver.glb',
    reflection: { matcapStrength: 1, envReflect: 1, iblIntensity: 1 },
  });

  await press('Foot / Shoe');
  expect(status()).toBe('Load a shoe GLB to begin.');
  await press('Wrist / Watch');
  // The side outlives a change of target, while the loaded watch and its calibration do not.
  expect(panelText()).toContain('Aligning: LEFT WRIST');
  expect(panelText()).not.toContain('Calibration (');
});

test.each([
  ['buffers', { buffers: [{ uri: 'shoe.bin', byteLength: 4 }] }],
  ['images', { images: [{ uri: 'favicon.ico' }], scenes: [{}], scene: 0 }],
])('a model that names %s elsewhere fails, and nothing is fetched for it', async (_, parts) => {
  mount(<TryOnAligner />);
  // Spied on before the file is loaded, so that a request made during parsing would be counted.
  const fetched = vi.spyOn(window, 'fetch');
  await load('shoe.gltf', JSON.stringify({ asset: { version: '2.0' }, ...parts }));
  await vi.waitFor(() => expect(status()).toMatch(/^Failed to parse GLB: Error: .*not part of it/));
  expect(fetched).not.toHaveBeenCalled();
});
