/*
 * Measures the script time of one drag step in the editor and compares it with moving a single box
 * on an otherwise empty page. Every case presses, moves and releases a real mouse through the same
 * routine, so the two figures differ only by what the page does. The cases run one after another
 * and share pages: some need a selection or an open tab that an earlier step left behind, so their
 * order matters. The last pages add a connected host and the classic editor.
 */
import type { Page } from 'playwright-core';
import type { BackgroundSegmentationConfig } from '../../document/manifest/backdrop';
import type { useProjectStore } from '../../document/store/projectStore';
import type { attachLivePreview } from '../../preview/attachLivePreview';
import { measure } from '../../scripts/benchHarness';
import { openSamplePage, scriptTime } from '../../scripts/samplePage';
import type { useShellUi } from '../../workbench/shellUi';

/**
 * What the sample page puts on its `window`. Only the types are imported here; the values exist in
 * the browser and are reached inside `evaluate`.
 */
interface SampleStores {
  readonly useProjectStore: typeof useProjectStore;
  readonly useShellUi: typeof useShellUi;
  readonly attachLivePreview: typeof attachLivePreview;
}

/** Steps of one drag, each with a frame to itself. */
const steps = 60;
const layers = 200;

const sample = await openSamplePage('shell/editor/sample/index.html');
const viewport = { width: 1600, height: 1000 };

/** What a step costs. */
async function timeDrag(page: Page, x: number, y: number): Promise<number> {
  await page.mouse.move(x, y);
  await page.mouse.down();
  const total = await scriptTime(page, async () => {
    // Moves one pixel to the left per step, from x - 1 to x - 60. Waiting for a frame each time
    // keeps the browser from merging several moves into one.
    for (let step = 1; step <= steps; step += 1) {
      await page.mouse.move(x - step, y);
      await page.evaluate(() => new Promise(requestAnimationFrame));
    }
  });
  // Goes back to the start before the release, outside the timed part, so that the dragged thing
  // ends where it began and the next run finds the same page.
  await page.mouse.move(x, y);
  await page.mouse.up();
  return total / steps;
}

async function timeDragOf(page: Page, selector: string): Promise<number> {
  const dragged = page.locator(selector);
  await dragged.scrollIntoViewIfNeeded();
  const box = await dragged.boundingBox();
  // There is no box for an element that is not visible. Failing here is better than timing a drag
  // over nothing.
  if (!box) throw new Error(`The page shows no ${selector}.`);
  return timeDrag(page, box.x + box.width / 2, box.y + box.height / 2);
}

const bare = await sample.browser.newPage({ viewport });
await bare.setContent('<i style="position:absolute;width:99px;height:99px;background:red"></i>');
// Listens on the window, so the box follows the pointer wherever the press lands.
await bare.evaluate(() => {
  const box = document.querySelector('i');
  addEventListener('pointermove', ({ clientX }) => box?.style.setProperty('left', `${clientX}px`));
});

const canvas = 'section[aria-label="Media layout canvas"]';
const editor = await sample.browser.newPage({ viewport });
await openLayout(editor);

async function openLayout(page: Page): Promise<void> {
  await page.goto(`${sample.address}?layers=${layers}`);
  await page.getByRole('radio', { name: 'Layout' }).click();
  await page.locator(`${canvas} > button`).first().waitFor();
}

// The layer panels are open all the while; the Inspector shows a backdrop, whose shader a drag rewrites.
const backdrop = { mode: 'blur', enabled: true };
// The callback runs in the page and cannot see variables of this module, so the config is passed
// as an argument.
await editor.evaluate((config) => {
  const { useProjectStore, useShellUi } = window as unknown as SampleStores;
  useProjectStore.getState().setBackgroundSegmentationConfig(config);
  const id = 'meta:backgroundSegmentation';
  useShellUi.getState().select({ id, name: '', anchor: 'none', technicalName: '' });
}, backdrop as BackgroundSegmentationConfig);
await editor.getByRole('slider', { name: 'Edge softness' }).waitFor();

const dragged = {
  'slider of the Inspector, rewriting a shader': 'role=slider[name="Edge softness"]',
  // The last one lies on top.
  [`layer on a canvas of ${layers}`]: `${canvas} > button:last-of-type`,
  'splitter of the right panel': '[data-region="panel"]',
};
const measureDrag = (name: string, selector: string, page = editor) =>
  measure(`Drag step: ${name}, against moving one box`, {
    ours: () => timeDragOf(page, selector),
    bare: () => timeDrag(bare, 300, 300),
    limit: 20,
  });
// Awaited one by one, since drags that overlap would count each other's work. The layer's drag
// also selects it, which the next case needs for its opacity slider.
for (const [name, selector] of Object.entries(dragged)) await measureDrag(name, selector);
// The canvas has selected what was dragged.
await measureDrag('slider of that layer', 'role=slider[name="Media opacity"]');

await editor.getByRole('tab', { name: 'Files' }).click();
await editor.getByRole('option', { name: 'banner.png' }).waitFor();
await measureDrag('layer while the files show', `${canvas} > button:last-of-type`);

// A host that has a phone and the floating window. What goes to it is copied on the way.
const connected = await sample.browser.newPage({ viewport });
// An init script runs before the page's own scripts, so the app finds the host as soon as it
// loads.
await connected.addInitScript(() => {
  const phone = { deviceName: 'Phone', osVersion: '1', connectedAt: '', kind: 'device' };
  const answers: Readonly<Record<string, unknown>> = {
    livePreviewStartServer: { success: true },
    livePreviewGetStatus: { isRunning: true, connectedDevices: 1 },
    livePreviewGetDevices: [phone],
    livePreviewBroadcastPreview: { success: true },
    previewGetState: { open: true, alwaysOnTop: true },
    getPath: '/tmp',
  };
  // Answers any method by its name. One that starts with "on" returns at once, giving a function
  // to unsubscribe; the others are async. `structuredClone` is there for its cost, and as its
  // result is an array and thus truthy, the table's answer follows: `getPath` gives "/tmp", an
  // unlisted method `undefined`.
  const answer = (_host: object, method: string) =>
    method.startsWith('on')
      ? () => () => {}
      : async (...sent: unknown[]) => structuredClone(sent) && answers[method];
  Object.assign(window, { hostApi: new Proxy({}, { get: answer }) });
});
await openLayout(connected);
await connected.evaluate(() => {
  (window as unknown as SampleStores).attachLivePreview();
});
// Shows that the connection stands; a drag before this could be timed without the copying.
await connected.getByText('Preview window open').waitFor();
await measureDrag(
  'layer with phone and floating window connected',
  `${canvas} > button:last-of-type`,
  connected,
);

const classic = await sample.browser.newPage({ viewport });
await classic.goto(`${sample.address}?ui=classic&layers=${layers}`);
// The 3D view draws all the time, whatever is dragged.
await classic.getByRole('button', { name: '⊞ Panels' }).click();
await classic.getByRole('menuitem', { name: 'Viewport' }).click();
await classic.evaluate(
  (config) => {
    const { useProjectStore } = window as unknown as SampleStores;
    useProjectStore.getState().setBackgroundSegmentationConfig(config);
  },
  { mode: 'custom', enabled: true } as BackgroundSegmentationConfig,
);
const folded = classic.locator('button[aria-expanded="false"][aria-controls]');
// The locator is evaluated anew each time, so a section that has opened drops out of the count.
// The loop ends when none is folded, including those that appeared inside others.
while ((await folded.count()) > 0) await folded.first().click();
await classic.getByText('Preset — colour').click();
await measure('Drag step: slider of the classic editor, against moving one box', {
  ours: () => timeDragOf(classic, 'role=slider[name="Edge softness"]'),
  bare: () => timeDrag(bare, 300, 300),
  limit: 20,
});

await sample.close();
