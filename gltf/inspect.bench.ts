/*
 * Times the full inspection of a large generated GLB against parsing its JSON chunk alone, both on
 * the same bytes.
 */
import { measure } from '../scripts/benchHarness';
import { parseGlbJsonChunk } from './glbJson';
import { inspectGlbModel } from './inspectGlbModel';
import { buildGlb } from './testing/buildGlb';

// A large scene in 50 MB: enough JSON for the times to mean something.
const parts = Array.from({ length: 20_000 }, (_, i) => i);
/**
 * Every eighth node has the next one as its child, and each node has a mesh and an accessor of its
 * own.
 */
const model = buildGlb(
  {
    nodes: parts.map((i) => ({ name: `Part_${i}`, mesh: i, children: i % 8 ? [] : [i + 1] })),
    meshes: parts.map((i) => ({ primitives: [{ attributes: { POSITION: i }, indices: i }] })),
    accessors: parts.map((i) => ({ bufferView: 0, componentType: 5126, count: i, type: 'VEC3' })),
    skins: [{ joints: parts.slice(0, 200) }],
  },
  new Uint8Array(50_000_000),
);

await measure('Model: inspecting 50 MB against parsing its JSON', {
  ours: () => inspectGlbModel(model),
  bare: () => parseGlbJsonChunk(model),
  limit: 2,
});
