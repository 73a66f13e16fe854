/*
 * Drives the mask editor in a browser with real canvases, from strokes through undo, saving and
 * reopening to the texture in the project. The tests act on the shared editor, project and mask
 * stores, as the user interface would, and judge the outcome by pixels of the composite or of a
 * decoded PNG. Before each test a new project is made and an empty mask of 512 pixels is opened,
 * with a hard red brush whose results can be calculated.
 */
import { beforeEach, expect, test } from 'vitest';
import { findMaskTexture } from '../../document/manifest/faceMask';
import type { ProjectFileContents } from '../../document/projectFile/projectFile';
import { trackSave } from '../../document/session/saveUnderWay';
import { contentsToSave, isSameWork, markWork } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { loadBrushStamp } from './brushTips';
import { bakeMaskPng, getMaskCompositeCanvas } from './composite';
import { useFaceMaskStore } from './faceMaskStore';
import { hasMaskLayerCanvas, loadMaskLayerBitmap } from './layerCanvases';
import { maskBrushDefaults } from './maskBrush';
import { createMaskDocument, type FaceMaskDocument } from './maskDocument';
import { beginMaskEditing, finishMaskEditing } from './maskEditing';
import { useMaskEditor } from './maskEditor';
import './maskSession';
import { allPixels, decodePng, pixelAt, pngOf } from './testing/pixels';

const side = 512;
const editor = () => useMaskEditor.getState();
const shown = () => getMaskCompositeCanvas(side);
const alphaAt = (u: number, v: number) => pixelAt(shown(), u, v)[3];

/** Paints without chance or soft edges, so that pixels are known. */
const pen = { ...maskBrushDefaults, softness: 0, jitter: 0, flow: 1, strength: 1, size: 0.1 };

/**
 * One stroke through all points. `strokeExtend` takes both ends of a segment, so the last point is
 * carried along; a single point gives just the dab of `strokeBegin`.
 */
function paint(...points: (readonly [number, number])[]): void {
  const [first, ...rest] = points.map(([u, v]) => ({ u, v }));
  let last = first!;
  editor().strokeBegin(last);
  for (const next of rest) {
    editor().strokeExtend(last, next);
    last = next;
  }
  editor().strokeEnd();
}

/**
 * Loads the document straight into the editor, past `beginMaskEditing`, so the project's own mask
 * plays no part.
 */
async function openMask(doc: FaceMaskDocument = { ...createMaskDocument(), resolution: side }) {
  useFaceMaskStore.getState().openEditor();
  await editor().load(doc);
  editor().setTool('brush');
  editor().setBrush({ ...pen, color: '#ff0000' });
}

// The project comes first, because switching to another one closes the mask editor.
beforeEach(async () => {
  useProjectStore.getState().createNewProject('mask');
  await openMask();
});

test('layers blend, a stroke keeps its strength where it crosses itself, and the eraser cuts one layer', () => {
  editor().addPaintLayer();
  editor().setBrush({ color: '#808080' });
  paint([0.2, 0.5], [0.8, 0.5]);
  const top = editor().addPaintLayer();
  editor().setBrush({ color: '#ff0000', strength: 0.5 });
  paint([0.2, 0.2], [0.8, 0.2], [0.2, 0.2]);
  // Strength applies to the stroke as a whole: half of 255 is 128, although the stroke passes here
  // twice. Dabs that added up would give about 191.
  expect(pixelAt(shown(), 0.5, 0.2)).toEqual([255, 0, 0, 128]);

  editor().setBrush({ strength: 1 });
  paint([0.2, 0.5], [0.8, 0.5]);
  editor().patchLayer(top, { blend: 'multiply' });
  // Red times grey: 255 × 128 / 255 leaves 128, and the other channels are multiplied by 0. With
  // 'add' below, red stops at 255 and the others take the grey's 128.
  expect(pixelAt(shown(), 0.5, 0.5)).toEqual([128, 0, 0, 255]);
  editor().patchLayer(top, { blend: 'add' });
  expect(pixelAt(shown(), 0.5, 0.5)).toEqual([255, 128, 128, 255]);

  editor().setTool('eraser');
  editor().setEraser({ size: 0.1, softness: 0 });
  editor().strokeBegin({ u: 0.5, v: 0.5 });
  expect(alphaAt(0.5, 0.5)).toBe(0);
  editor().strokeEnd();
  expect(pixelAt(shown(), 0.5, 0.5)).toEqual([128, 128, 128, 255]);
  editor().patchLayer(top, { visible: false });
  // Only the hidden layer had paint at this height, so nothing is left to show.
  expect(alphaAt(0.5, 0.2)).toBe(0);
});

test('undo brings back every pixel, also under a turned stamp and in a deleted layer', async () => {
  const layer = editor().addPaintLayer();
  paint([0.1, 0.1], [0.9, 0.9]);
  const before = allPixels(shown());

  await loadBrushStamp('square', await pngOf('#0000ff', 32));
  editor().setTool('stamp');
  editor().setBrush({ stampId: 'square', size: 0.4, angle: 45 });
  paint([0.5, 0.5]);
  // This point lies 0.26 above the centre. A square of side 0.4 reaches only 0.2 upright but about
  // 0.28 at a corner when turned by 45 degrees, so undo must also restore pixels outside the
  // upright square.
  expect(pixelAt(shown(), 0.5, 0.24)).toEqual([0, 0, 255, 255]);
  editor().undo();
  expect(allPixels(shown())).toBe(before);

  editor().confirmDelete(layer);
  expect(alphaAt(0.5, 0.5)).toBe(0);
  editor().undo();
  expect(allPixels(shown())).toBe(before);
  editor().redo();
  // Redo deletes the layer again; the undo that follows must bring it back once more, with its
  // pixels, for the clearing to have something to clear.
  expect(editor().doc.layers).toEqual([]);
  editor().undo();
  editor().confirmClear(layer);
  expect(alphaAt(0.5, 0.5)).toBe(0);
  editor().undo();
  expect(allPixels(shown())).toBe(before);

  editor().select(layer);
  editor().strokeBegin({ u: 0.5, v: 0.1 });
  // An undo in the middle of a stroke changes nothing. The stroke then ends as a step of its own,
  // and the next undo takes back that one alone, leaving the first stroke whole.
  editor().undo();
  expect(editor().undoLabel).toBe('Paint');
  editor().strokeEnd();
  editor().undo();
  expect(allPixels(shown())).toBe(before);
});

test('a stamp that does not repeat follows the pointer', async () => {
  editor().addPaintLayer();
  await loadBrushStamp('square', await pngOf('#0000ff', 32));
  editor().setTool('stamp');
  editor().setBrush({ stampId: 'square', size: 0.1, stampRepeat: false });
  paint([0.2, 0.5], [0.5, 0.5], [0.8, 0.5]);
  // The single stamp has moved on from the first two points and left no trace there.
  expect([0.2, 0.5, 0.8].map((u) => alphaAt(u, 0.5))).toEqual([0, 0, 255]);
  // Two bytes are no picture: the loader answers false instead of throwing.
  expect(await loadBrushStamp('square', new Uint8Array([1, 2]))).toBe(false);
});

test('dabs keep their distance however the pointer moves', () => {
  editor().addPaintLayer();
  // Dabs of 10 pixels, 50 pixels apart.
  editor().setBrush({ size: 10 / side, spacing: 5 });
  // The pointer goes from pixel 20 to 440 in steps of 7, which do not divide 50. The distance
  // since the last dab must therefore carry over from one segment to the next.
  const points = Array.from({ length: 61 }, (_, i) => [(20 + i * 7) / side, 0.5] as const);
  paint(...points);
  const row = Array.from({ length: side }, (_, x) => alphaAt(x / side, 0.5) > 128);
  // A dab starts at a painted pixel whose left neighbour is not painted.
  const starts = row.flatMap((isPainted, x) => (isPainted && !row[x - 1] ? x : []));
  // Centres lie at 20, 70 and so on up to 420, nine in all, as the next at 470 is past the end.
  // Each dab starts 5 pixels before its centre.
  expect(starts).toEqual(Array.from({ length: 9 }, (_, i) => 15 + i * 50));
});

test('discarding leads back to the opened mask, however much was done', async () => {
  const kept = editor().addPaintLayer();
  paint([0.2, 0.2], [0.8, 0.8]);
  const { doc } = editor();
  const before = allPixels(shown());

  // Loading anew makes the present state the one that `revertToOpen` goes back to.
  await openMask(doc);
  for (let i = 0; i < 70; i += 1) paint([i / 70, 0.3]);
  editor().addPaintLayer();
  paint([0.5, 0.9]);
  // Even the layer that was there on opening goes, so reverting has to restore its pixels as well
  // as its entry in the list.
  editor().confirmDelete(kept);
  editor().revertToOpen();
  expect(allPixels(shown())).toBe(before);
  expect(editor().doc).toEqual(doc);
  expect(editor().canUndo).toBe(false);

  editor().setResolution(1024);
  const resized = allPixels(getMaskCompositeCanvas(1024));
  paint([0.5, 0.1]);
  editor().revertToOpen();
  // Reverting takes back the stroke but keeps the new size. `discardMaskEditing` counts on this
  // when it finishes a resized mask instead of merely closing it.
  expect(allPixels(getMaskCompositeCanvas(1024))).toBe(resized);
});

const saved = () => contentsToSave(useProjectStore.getState().project!);
const savedDoc = (contents: ProjectFileContents) => contents.faceMaskDoc as FaceMaskDocument;

test('a save while painting holds layers and texture of one moment, and another project none of it', async () => {
  editor().addPaintLayer();
  paint([0.5, 0.5]);
  expect(useProjectStore.getState().isDirty).toBe(true);
  const saving = saved();
  // The save has begun but is not awaited yet. This dab comes too late for it and must be in
  // neither the layers nor the texture.
  editor().strokeBegin({ u: 0.1, v: 0.1 });
  const contents = await saving;
  const texture = await decodePng(findMaskTexture(contents)!.data!);
  expect([pixelAt(texture, 0.5, 0.5)[3], pixelAt(texture, 0.1, 0.1)[3]]).toEqual([255, 0]);
  expect(contents.manifest.metadata?.faceMask).toMatchObject({
    flipUvY: false,
    uvMode: 'canonical',
  });
  // The built texture went into the saved contents only; the open project gets none from a save.
  expect(findMaskTexture(useProjectStore.getState().project!)).toBeUndefined();

  useProjectStore.getState().createNewProject('next');
  expect(useFaceMaskStore.getState().open).toBe(false);
  expect((await saved()).faceMaskDoc).toBeUndefined();

  const { loadProject } = useProjectStore.getState();
  loadProject({ ...contents, version: '1.0', created: 1, modified: 1 });
  // As long as the mask is not opened, a save passes on the very same document object.
  expect((await saved()).faceMaskDoc).toBe(contents.faceMaskDoc);
  await openMask(savedDoc(contents));
  // The layers, now read from their stored bitmaps, must compose to the same pixels as the texture
  // saved beside them.
  expect(allPixels(shown())).toBe(allPixels(texture));
});

test('strokes on a saved layer are kept, and undo in the main window takes them back with it', async () => {
  // Goes the way of the user, through the project's stored mask, and returns what the editor then
  // shows.
  const reopen = async () => {
    useFaceMaskStore.getState().openEditor();
    await beginMaskEditing();
    editor().setTool('brush');
    return allPixels(shown());
  };
  editor().addPaintLayer();
  paint([0.2, 0.2]);
  await finishMaskEditing();
  const { loadProject, undo, redo } = useProjectStore.getState();
  loadProject({ ...(await saved()), version: '1.0', created: 2, modified: 2 });

  const first = await reopen();
  paint([0.8, 0.8]);
  const second = allPixels(shown());
  await finishMaskEditing();
  expect(useProjectStore.getState().isDirty).toBe(true);
  const stored = await saved();
  expect(allPixels(await decodePng(findMaskTexture(stored)!.data!))).toBe(second);
  expect(await reopen()).toBe(second);
  // Nothing was painted since reopening, so finishing makes no edit in the project. An edit here
  // would be the step that `undo` takes back, and one after the undo would leave `redo` nothing to
  // bring back.
  await finishMaskEditing();

  undo();
  expect(await reopen()).toBe(first);
  await finishMaskEditing();
  redo();
  expect(await reopen()).toBe(second);
  await finishMaskEditing();
  loadProject({ ...stored, version: '1.0', created: 3, modified: 3 });
  expect(await reopen()).toBe(second);
});

test('a texture built while the project is saved leaves it saved, and so does leaving the editor', async () => {
  editor().addPaintLayer();
  paint([0.5, 0.5]);
  const mark = markWork();
  let endSave = () => {};
  // Stands for a save that lasts until the test calls `endSave`. The promise runs its function at
  // once, so `endSave` is already the real one here.
  trackSave(
    new Promise<void>((resolve) => {
      endSave = resolve;
    }),
  );
  const building = editor().runRebuild();
  // As long as the build takes.
  for (let i = 0; i < 3; i += 1) await bakeMaskPng(editor().doc);
  // Even with time enough to finish, the build must hold its texture back while the save runs, or
  // the project would differ from what is being written.
  expect(isSameWork(mark, markWork())).toBe(true);
  useProjectStore.getState().setDirty(false);
  endSave();
  await building;
  await finishMaskEditing();
  const { isDirty, project } = useProjectStore.getState();
  // Neither the texture nor the layers stored on closing count as unsaved work, since the save had
  // already covered this state of the mask.
  expect(isDirty).toBe(false);
  expect(findMaskTexture(project!)).toBeDefined();
  expect(project?.faceMaskDoc).toBeDefined();
});

test('pixels that could not be decoded stay in the file, and unchanged layers are not encoded anew', async () => {
  const broken = 'data:image/png;base64,AAAA';
  const look = { name: '', visible: true, opacity: 1, blend: 'normal' } as const;
  await openMask({
    version: 1,
    resolution: side,
    layers: [{ id: 'broken', kind: 'paint', ...look, bitmap: broken }],
  });
  const top = editor().addPaintLayer();
  paint([0.5, 0.5]);
  const first = savedDoc(await saved()).layers;
  // The layer could not be drawn, but its original bitmap is written back unchanged, so that
  // saving does not destroy it.
  expect(first[0]).toMatchObject({ bitmap: broken });

  const { toBlob } = HTMLCanvasElement.prototype;
  let encoded = 0;
  // A plain function rather than an arrow, because `this` has to be the canvas being encoded.
  HTMLCanvasElement.prototype.toBlob = function (...given) {
    encoded += 1;
    toBlob.apply(this, given);
  };
  editor().patchLayer(top, { name: 'renamed' });
  await saved();
  HTMLCanvasElement.prototype.toBlob = toBlob;
  // Renaming touches no pixels, so the layer's earlier PNG is used again and the only encoding
  // left is that of the texture.
  expect(encoded).toBe(1);
});

test('a layer’s picture comes from the file, never from elsewhere', async () => {
  editor().addPaintLayer();
  paint([0.5, 0.5]);
  const png = await bakeMaskPng(editor().doc);
  // The address leads to a valid PNG, so a refusal can only be due to where the picture comes
  // from, not to its content.
  const elsewhere = URL.createObjectURL(new Blob([png as BlobPart]));
  await loadMaskLayerBitmap('fetched', elsewhere, side);
  expect(hasMaskLayerCanvas('fetched')).toBe(false);
});

test('a build under way counts for nothing once another project is open', async () => {
  editor().addPaintLayer();
  paint([0.5, 0.5]);
  const building = editor().runRebuild();
  // The switch happens while the build is under way; its result must reach neither the new project
  // nor the editor's state.
  useProjectStore.getState().createNewProject('next');
  await building;
  expect(useProjectStore.getState().project?.assets).toEqual([]);
  expect(editor().built).toBeNull();
});

test('all textures of one sitting are one undo step of the project', async () => {
  editor().addPaintLayer();
  for (const u of [0.2, 0.8]) {
    paint([u, 0.5]);
    await editor().runRebuild();
  }
  const { undo, redo } = useProjectStore.getState();
  undo();
  // Two textures were built, yet one undo removes both. Redo then brings back the later one, with
  // both strokes.
  expect(useProjectStore.getState().project?.assets).toEqual([]);
  redo();
  const texture = findMaskTexture(useProjectStore.getState().project!)?.data;
  expect(texture).toEqual(await bakeMaskPng(editor().doc));
});

test('the editor opens with the next project that has a mask, where it was asked to', () => {
  const { createNewProject, loadProject } = useProjectStore.getState();
  const { setRestorePending } = useFaceMaskStore.getState();
  const isOpen = () => useFaceMaskStore.getState().open;
  // This also closes the editor that was opened before the test, so `isOpen` below tells only of
  // the restoring.
  createNewProject('none');
  setRestorePending(true);
  const { project } = useProjectStore.getState();
  loadProject({ ...project!, created: 1, faceMaskDoc: createMaskDocument() });
  expect(isOpen()).toBe(true);
  loadProject({ ...project!, created: 2, faceMaskDoc: createMaskDocument() });
  // The request was used up by the first project with a mask; the next one leaves the editor
  // closed.
  expect(isOpen()).toBe(false);
});

test('a build names the artwork that is missing', async () => {
  const id = editor().addArtworkLayer('gone', 'Butterfly');
  await editor().runRebuild();
  // The missing picture is reported by the layer's name, with the layer's id, so that it can be
  // found.
  expect(editor().rebuild).toMatchObject({ summary: 'Butterfly is not on disk', layerId: id });
  const { addAsset } = useProjectStore.getState();
  const data = await pngOf('#00ff00');
  // The layer refers to its picture by id alone, so adding an asset with that id is enough for the
  // next build.
  addAsset({ id: 'gone', type: 'image', name: 'b.png', data, metadata: {} });
  await editor().runRebuild();
  const texture = findMaskTexture(useProjectStore.getState().project!)!.data!;
  expect(pixelAt(await decodePng(texture), 0.5, 0.5)).toEqual([0, 255, 0, 255]);
  expect(texture).toEqual(await bakeMaskPng(editor().doc));
});
