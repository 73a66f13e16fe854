/*
 * Sets up a page for timing the face editor: it renders the Beauty panel next to an unrelated
 * slider, and puts two timed drawing functions on `window` for a caller outside the module. The
 * photo is loaded and the grid built before either function exists, so neither is part of a
 * measured time.
 */
import '../../ui/theme/theme.css';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { useProjectStore } from '../../document/store/projectStore';
import { Slider } from '../../ui/controls/Slider';
import { BeautyPanel } from '../beauty/panel/BeautyPanel';
import { drawWarpGrid } from '../reshape/drawWarpGrid';
import { drawReshapedFace, loadPicture, reshapeContext } from '../reshape/editor/reshapePicture';
import { referenceFaces } from '../reshape/faces/referenceFaces';
import { buildReshapeWarpGrid } from '../reshape/landmarkWarp';
import type { Reshape2dAsset } from '../reshape/reshape2dAsset';

/** The Beauty panel beside a slider of nothing, and the face that strokes are drawn on, to be timed. */
function Sample() {
  const [value, setValue] = useState(0);
  return (
    <>
      <Slider aria-label="Nothing" value={value} onChange={setValue} />
      <BeautyPanel />
    </>
  );
}

const picture = await loadPicture(referenceFaces.photo);
const paint = reshapeContext();
/**
 * A heavy case on purpose: 4 features of 12 wide strokes make 48 strokes, with centres from u 0.2
 * to 0.42.
 */
const asset: Reshape2dAsset = {
  version: 1,
  enabled: true,
  features: [0, 1, 2, 3].map((at) => ({
    id: `${at}`,
    name: 'Feature',
    intensity: 50,
    symmetric: true,
    strokes: Array.from({ length: 12 }, (_, i) => ({
      brush: 'bloat',
      centre: { u: 0.2 + i * 0.02, v: 0.3 + at * 0.15 },
      radius: 0.4,
      strength: 0.5,
    })),
  })),
};
/**
 * Built once, so `drawTriangles` times the drawing alone, while `redraw` starts from the strokes.
 */
const grid = buildReshapeWarpGrid(asset, picture.face.fit, 48, 48);

/** What the drawing takes, to its last pixel. */
const timed = (draw: () => void) => () => {
  const start = performance.now();
  draw();
  // Reading a pixel back makes the canvas finish its queued drawing; without it the clock could
  // stop too early.
  paint.getImageData(0, 0, 1, 1);
  return performance.now() - start;
};

export interface FaceSample {
  readonly redraw: () => number;
  readonly drawTriangles: () => number;
}

const sample: FaceSample = {
  redraw: timed(() => drawReshapedFace(paint, picture, asset)),
  drawTriangles: timed(() => drawWarpGrid(paint, picture.image, grid)),
};
Object.assign(window, { sample });

// The project is created before the first render, so the panel finds one in the store.
useProjectStore.getState().createNewProject('Sample');
createRoot(document.getElementById('root')!).render(<Sample />);
