/*
 * Runs the inspector in a real browser against one test project and checks what ends up in the
 * manifest. A test selects an item, mounts the panel, works its controls as a user would, and
 * reads the open manifest back. The main concern is that stored values change only when the author
 * changes them, and that an edit reaches the right layer or uniform.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterManifest } from '../document/filterManifest';
import { useProjectStore } from '../document/store/projectStore';
import { openManifest, openTestProject } from '../document/store/testing';
import { buildLutPassShader } from '../shader/colour/lutPassShader';
import { mount } from '../ui/testing/mount';
import { useShellUi } from '../workbench/shellUi';
import { InspectorPanel } from './InspectorPanel';
import { select } from './testing';
import { importTextFont } from './text/importTextFont';

/**
 * More decimals than the controls show: a field that stored its own text would turn 0.12345 into
 * 0.12 and be caught.
 */
const uneven = [0.12345, 0.5, 0.98765];

/**
 * Tests refer to layers and passes by position, such as passes[2] for glow and passes[3] for reel,
 * so the order matters.
 */
const manifest = {
  type: 'effect',
  metadata: {
    hair: { mode: 'color', color: [...uneven, 0.4], intensity: 0.3333 },
    handSurface: { tintColor: '#ABCDEF', blendMode: 'screen', opacity: 0.3333 },
    parameters: [
      { name: 'level', type: 'float' },
      { name: 'score', type: 'string', displayName: 'Score' },
    ],
    studioGroups: { hud: { kind: 'text', name: 'HUD' } },
    studioLayerNames: { 'layer:title': 'Headline' },
  },
  assets: {
    warm: { type: 'lut', file: 'assets/warm.cube' },
    clip: { type: 'sequence', folder: 'clip', frameCount: 10, fps: 12.5 },
    Roboto: { type: 'font', file: 'assets/Roboto.ttf' },
  },
  layers: [
    {
      id: 'title',
      type: 'text',
      text: 'Hello',
      fontAsset: 'Roboto',
      color: uneven,
      position: [0.12345, 0.6],
      studioParent: 'hud',
    },
    { id: 'photo', type: 'media', source: 'clip', transform: { size: [0.33333, 0.2] } },
  ],
  chain: {
    passes: [
      {
        id: 'grade',
        shader: buildLutPassShader({}).shader,
        inputs: [{ type: 'asset', uniformName: 'lutTexture', source: 'warm' }],
      },
      {
        id: 'film',
        inputs: [{ type: 'sequence', source: 'clip' }],
        uniforms: ['overlayCentre', 'overlaySize'].map((name) => ({
          name,
          type: 'vec2',
          default: [0.12345, 0.5],
        })),
      },
      {
        id: 'glow',
        uniforms: [
          { name: 'amount', type: 'float', value: 0.12345 },
          { name: 'tint', type: 'vec3', value: uneven },
          { name: 'count', type: 'int' },
        ],
      },
      {
        id: 'reel',
        inputs: [{ type: 'sequence', source: 'clip' }],
        uniforms: [
          { name: 'amount', type: 'float' },
          { name: 'speed', type: 'float' },
          { name: 'spot', type: 'vec2', default: [0.12345, 0.25] },
        ],
      },
    ],
  },
} as unknown as FilterManifest;

// Opens the project anew, so that edits of one test don't reach the next.
beforeEach(() => openTestProject(manifest));

test.each([
  'meta:hair',
  'meta:handSurface',
  'pass:grade',
  'pass:film',
  'pass:glow',
  'pass:reel',
  'group:hud',
  'layer:title',
  'layer:photo',
])('tabbing through the settings of %s changes nothing', async (id) => {
  select(id);
  mount(<InspectorPanel />);
  await expect.element(page.getByRole('heading', { level: 2 })).toBeInTheDocument();
  // Proves that the selection was found. With an empty panel, the tabbing below would pass without
  // touching a field.
  await expect.element(page.getByText('Nothing selected')).not.toBeInTheDocument();
  const before = openManifest();
  // Each Tab takes the focus out of a control, which is when a field could write back a rounded
  // value.
  for (let stop = 0; stop < 24; stop += 1) await userEvent.keyboard('{Tab}');
  // Compares identity, so even a rewritten copy with equal contents fails.
  expect(openManifest()).toBe(before);
});

test('a colour that was tried and taken back is the very one that was stored', async () => {
  select('meta:hair');
  mount(<InspectorPanel />);
  await page.getByRole('button', { name: /^Hair colour/ }).click();
  await page.getByRole('slider', { name: /hue/i }).click();
  // Makes sure that the click did change the colour; otherwise the check after Cancel would prove
  // nothing.
  expect(openManifest().metadata?.hair).not.toMatchObject({ color: [...uneven, 0.4] });
  await page.getByRole('button', { name: 'Cancel' }).click();
  // The fourth channel, 0.4, has to come back along with the uneven three.
  expect(openManifest().metadata?.hair).toMatchObject({ color: [...uneven, 0.4] });
});

test('a text shows a value, takes a font and goes with its name', async () => {
  select('layer:title');
  mount(<InspectorPanel />);
  await page.getByRole('radio', { name: 'A value' }).click();
  // The project has a float parameter, level, before the text one, score; the text must take
  // score.
  expect(openManifest().layers?.[0]).toMatchObject({ text: '$PARAM(score)' });
  await expect.element(page.getByText(/Your app sets/)).toBeInTheDocument();

  const [title, photo] = openManifest().layers!;
  // The callback swaps the two layers while the import is under way, then names the new font. An
  // import that remembered position 0 would give the font to the photo.
  await importTextFont(title as never, async () => {
    useProjectStore.getState().updateManifest({ ...openManifest(), layers: [photo!, title!] });
    return 'Other';
  });
  expect(openManifest().layers).toMatchObject([photo, { id: 'title', fontAsset: 'Other' }]);
  // The photo now stands first and must not have received the font.
  expect(openManifest().layers?.[0]).not.toHaveProperty('fontAsset');

  await page.getByRole('button', { name: 'Delete this text' }).click();
  expect(openManifest().layers).toHaveLength(1);
  // The title held the only stored layer name, so the whole record goes with it and no empty
  // object is left.
  expect(openManifest().metadata).not.toHaveProperty('studioLayerNames');
});

test('a reaction drives a value of a shader', async () => {
  select('pass:glow');
  mount(<InspectorPanel />);
  await page.getByRole('button', { name: 'Add reaction' }).click();
  // The glow pass declares a single float, amount, so the new reaction takes it.
  expect(openManifest().chain?.passes?.[2]?.triggers).toMatchObject([
    { binding: 'event', uniform: 'amount' },
  ]);
  expect(openManifest().metadata?.faceTrackingRequired).toBe(true);
  // The click lands in the middle of the slider. An int without limits runs from 0 to 10, which
  // makes that 5.
  await page.getByRole('slider', { name: 'count' }).click();
  expect(openManifest().chain?.passes?.[2]?.uniforms?.[2]).toMatchObject({ value: 5, default: 5 });
  // Records the elements that are scrolled to, as the contexts of the calls.
  const shown = vi.spyOn(Element.prototype, 'scrollIntoView');
  // Keeps the current selection and adds a pointer to the first reaction, which is how its card is
  // asked for.
  useShellUi.getState().select({
    ...useShellUi.getState().selection!,
    detail: '/chain/passes/2/triggers/0',
  });
  const card = page.getByRole('group', { name: 'Reaction 1' });
  // Polled because the scroll follows a render. The list must hold the card alone, so a second
  // scroll fails too.
  await expect.poll(() => shown.mock.contexts).toEqual([card.element()]);
  await expect.element(card).toHaveFocus();
  // The spy sits on the shared prototype and has to go before other tests run.
  shown.mockRestore();
  await page.getByRole('button', { name: 'Remove reaction' }).click();
  // The list stays in the manifest, but empty.
  expect(openManifest().chain?.passes?.[2]?.triggers).toEqual([]);
});

test('a shader that reads a clip keeps its values, pairs among them, and its reactions', async () => {
  select('pass:reel');
  mount(<InspectorPanel />);
  // This pass reads a clip but declares no placement pairs, and must not be taken for an overlay
  // that lacks them.
  await expect.element(page.getByText(/predates placement/)).not.toBeInTheDocument();
  await page.getByLabelText('spot Y').fill('0.75');
  // Enter commits the typed number.
  await userEvent.keyboard('{Enter}');
  const pass = () => openManifest().chain?.passes?.[3];
  // Only Y was typed; X keeps all its decimals.
  const pair = [0.12345, 0.75];
  expect(pass()?.uniforms?.[2]).toMatchObject({ value: pair, default: pair });
  await page.getByRole('button', { name: 'Add reaction' }).click();
  await page.getByRole('button', { name: 'Add reaction' }).click();
  // The second reaction takes the next float, speed, and doesn't drive amount twice.
  expect(pass()?.triggers).toMatchObject([{ uniform: 'amount' }, { uniform: 'speed' }]);
});
