/*
 * Times two pairs of mask operations in a real Chromium: a stroke step against drawing five
 * layers, and saving unchanged layers against saving changed ones. The page script is bundled in
 * memory, added to an empty page, and leaves its functions on `window.mask`. Each run calls these
 * by name and gets back milliseconds taken inside the page, so the trip between Node and the
 * browser is not counted. Both pairs work on the same five layers, painted once at the start.
 */
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import { measure } from '../../scripts/benchHarness';
import { findProgram } from '../../scripts/systemPrograms.mjs';

/** Runs in the page: a mask of five painted layers at full size. */
const pageScript = `
  import { context2d, createSquareCanvas } from './face/mask/canvas';
  import { getMaskCompositeCanvas } from './face/mask/composite';
  import { getMaskLayerCanvas, serializeMaskDoc } from './face/mask/layerCanvases';
  import { useMaskEditor } from './face/mask/maskEditor';

  const side = 2048;
  const editor = () => useMaskEditor.getState();
  const finish = (canvas) => context2d(canvas).getImageData(0, 0, 1, 1);
  const timed = (work) => {
    const start = performance.now();
    work();
    return performance.now() - start;
  };
  await editor().load({ version: 1, resolution: side, layers: [] });
  for (let layer = 0; layer < 5; layer += 1) {
    editor().addPaintLayer();
    editor().strokeBegin({ u: 0.1, v: layer / 5 });
    editor().strokeExtend({ u: 0.1, v: layer / 5 }, { u: 0.9, v: 0.5 });
    editor().strokeEnd();
  }
  const target = createSquareCanvas(side);
  let at = 0.2;
  window.mask = {
    drawLayers: () => timed(() => {
      for (const { id } of editor().doc.layers) {
        context2d(target).drawImage(getMaskLayerCanvas(id, side), 0, 0);
      }
      finish(target);
    }),
    strokeStep: () => {
      editor().strokeBegin({ u: at, v: 0.5 });
      finish(getMaskCompositeCanvas(side));
      const from = at;
      at = 0.2 + ((at + 0.1) % 0.6);
      const time = timed(() => {
        editor().strokeExtend({ u: from, v: 0.5 }, { u: from + 0.02, v: 0.5 });
        finish(getMaskCompositeCanvas(side));
      });
      editor().strokeEnd();
      return time;
    },
    save: async () => {
      const start = performance.now();
      await serializeMaskDoc(editor().doc);
      return performance.now() - start;
    },
    changeAll: () => {
      for (const { id } of editor().doc.layers) {
        editor().select(id);
        window.mask.strokeStep();
      }
    },
  };
`;

/**
 * The script's imports are resolved from the working directory, so this has to run from the folder
 * that contains `face`. Its top-level await needs the `esm` format. With `write` off, nothing is
 * put into `outdir`.
 */
const { outputFiles } = await build({
  stdin: { contents: pageScript, resolveDir: process.cwd(), loader: 'ts' },
  bundle: true,
  write: false,
  format: 'esm',
  outdir: 'unused',
  define: { __KELVRA_PACKAGE_KEY__: '""', 'process.env.NODE_ENV': '"production"' },
});
const browser = await chromium.launch({ executablePath: findProgram('chromium') });
const page = await browser.newPage();
await page.addScriptTag({ type: 'module', content: outputFiles[0]?.text });
// The script sets `window.mask` only after its awaited load and the five strokes, which may be
// later than the tag's own load.
await page.waitForFunction('window.mask');

// Both sides read one pixel back before the clock stops, so that deferred canvas work is counted.
// Beginning the stroke and its first composite happen before the clock starts.
await measure('Mask: a step of a stroke against drawing five layers of 2048 pixels once', {
  ours: () => page.evaluate<number>('mask.strokeStep()'),
  bare: () => page.evaluate<number>('mask.drawLayers()'),
  limit: 1.5,
});
await measure('Mask: saving unchanged layers against saving changed ones', {
  ours: () => page.evaluate<number>('mask.save()'),
  // The comma runs the strokes first and yields only the promise of `save()`, so the time covers
  // saving alone.
  bare: () => page.evaluate<number>('mask.changeAll(), mask.save()'),
  limit: 0.05,
});
await browser.close();
