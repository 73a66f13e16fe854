// Writes the face and head tables of scene/geometry from the published face mesh beside them.
import { readFileSync, writeFileSync } from 'node:fs';
import { buildBackOfHead } from './faceGeometry/backOfHead.mjs';
import { readFaceMesh } from './faceGeometry/readFaceMesh.mjs';

const folder = new URL('../scene/geometry/', import.meta.url);
const head = '// Written by scripts/generateFaceGeometry.mjs. Do not edit.\n';
const notice = `/*!
 * Canonical face mesh: Copyright The MediaPipe Authors, Apache License 2.0.
 * Changed in form only; see source/NOTICE.
 */
`;

/**
 * @param {string} declaration
 * @param {readonly string[]} items
 * @param {number} perLine
 */
function table(declaration, items, perLine) {
  const lines = [];
  for (let at = 0; at < items.length; at += perLine) {
    lines.push(`  ${items.slice(at, at + perLine).join(', ')},`);
  }
  return `\n// biome-ignore format: one long table\nexport const ${declaration} = [\n${lines.join('\n')}\n];\n`;
}

/** @param {readonly (readonly number[])[]} tuples */
const tupleTexts = (tuples) => tuples.map((tuple) => `[${tuple.join(', ')}]`);

const face = readFaceMesh(readFileSync(new URL('source/canonical_face_model.obj', folder), 'utf8'));
writeFileSync(
  new URL('canonicalFaceMesh.ts', folder),
  head +
    notice +
    "\nimport type { Vec3 } from '../../base/json';\n" +
    "import type { Vec2 } from '../../document/filterManifest';\n\n" +
    '/** Landmark i of the 468-point face mesh, in centimetres from the head centre. */' +
    table('CANONICAL_FACE_VERTICES: readonly Vec3[]', tupleTexts(face.vertices), 3) +
    '\n/** Three vertex indices for each of the 898 triangles. */' +
    table('CANONICAL_FACE_TRIANGLES: readonly number[]', face.triangles.flat().map(String), 18) +
    '\n/** Texture coordinates of each vertex; v grows downwards, like image rows. */' +
    table('CANONICAL_FACE_UVS: readonly Vec2[]', tupleTexts(face.uvs), 5),
);

const shell = buildBackOfHead(face);
writeFileSync(
  new URL('backOfHeadMesh.ts', folder),
  head +
    '\n/** x, y and z of the head vertices that follow the 468 of the face. */' +
    table('backOfHeadVertices: readonly number[]', shell.vertices.flat().map(String), 9) +
    '\n/** Triangles that close the face mesh into a head; indices count on from the face. */' +
    table('backOfHeadTriangles: readonly number[]', shell.triangles.flat().map(String), 18),
);
