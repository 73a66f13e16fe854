/*
 * Runs checkShaderDraft on whole projects: the bundled ones, rebuilt from their files, and
 * one-pass projects that glow makes from a source string. Cases that expect "Compiled" need an
 * environment where fragment shaders really compile, since the static checks alone give "Checked".
 * Expected line numbers refer to the author's text, without the header that is put in.
 */
import { expect, test } from 'vitest';
import { importKelvraPackage } from '../../document/package/importPackage';
import type { ProjectRecord } from '../../document/projectRecord';
import { buildAiShaderBrief, placeAiBrief } from './aiBrief';
import { checkShaderDraft } from './checkShader';
import { findEditedShader } from './editedShader';
import { listShaderFiles } from './listShaderFiles';

type Project = Pick<ProjectRecord, 'manifest' | 'assets'>;

/**
 * Eager raw imports give the texts at once, keyed by path, so the projects can be assembled
 * without waiting.
 */
const shipped = import.meta.glob<string>(
  ['/templates/**/*.{json,frag,vert,glsl}', '/scripts/fixtures/**/*.{json,frag,vert,glsl}'],
  { query: '?raw', import: 'default', eager: true },
);

function shippedProjects(): [name: string, project: Project][] {
  const manifests = Object.entries(shipped).filter(([path]) => path.endsWith('/manifest.json'));
  return manifests.map(([path, text]) => {
    // The trailing slash stays: "/templates/a/manifest.json" gives "/templates/a/". That keeps a
    // folder "ab" from matching and makes the sliced asset paths relative to the package.
    const folder = path.slice(0, -'manifest.json'.length);
    const files = Object.entries(shipped).filter(
      ([file]) => file.startsWith(folder) && !file.endsWith('.json'),
    );
    const assets = new Map(
      files.map(([file, source]) => [file.slice(folder.length), new TextEncoder().encode(source)]),
    );
    return [folder, importKelvraPackage({ manifest: JSON.parse(text), assets })];
  });
}

const resultsOf = (project: Project) =>
  listShaderFiles(project).map(({ asset }) => {
    // The id comes from the same project's own list, so the lookup finds its file.
    const { label, problems } = checkShaderDraft(findEditedShader(project, asset.id)!);
    return { file: asset.name, label, problems };
  });

test('every shader that comes with the program passes as it stands', () => {
  const results = shippedProjects().flatMap(([, project]) => resultsOf(project));
  // Without this, a glob that matched nothing would leave the loop empty and the test would pass.
  expect(results.length).toBeGreaterThan(2);
  for (const { label, problems, file } of results) {
    // The file name is on both sides only so that a failure shows which shader it was.
    expect({ file, label, problems }).toEqual({ file, label: 'Compiled', problems: [] });
  }
});

/**
 * The pass's shaderFile equals the asset's originalPath, which ties the two together, and the name
 * doubles as the id for the lookup.
 */
const glow = (source: string, name = 'glow.frag') => {
  const path = `shaders/${name}`;
  const manifest = { chain: { passes: [{ id: 'glow', shaderFile: path }] } };
  const data = new TextEncoder().encode(source);
  const asset = { id: name, type: 'shader', name, originalPath: path, data, metadata: {} } as const;
  return findEditedShader({ manifest, assets: [asset] }, name)!;
};

test('errors point at the author’s own lines', () => {
  const source = '#include "kelvra_generated.glsl"\nvoid main() {\n  out_colour = vec4(glow);\n}\n';
  const lineOf = (text: string) => checkShaderDraft(glow(text)).problems.map(({ line }) => line);
  expect(lineOf(source)).toEqual([3]);
  const briefed = placeAiBrief(source, buildAiShaderBrief(glow(source)));
  // The brief shifts the code, so the expected line is searched for in the new text; indexOf
  // counts from 0, problems from 1.
  expect(lineOf(briefed)).toEqual([briefed.split('\n').indexOf('  out_colour = vec4(glow);') + 1]);
  expect(checkShaderDraft(glow(source))).toMatchObject({ ok: false, label: '1 error' });
});

// The rows leave out different things: none declares fragColor, the second sets no float
// precision, and the third has a blank line before #version, which GLSL ES 3.00 wants first.
test.each([
  ['', 'precision highp float;'],
  ['', 'uniform float unused;'],
  ['\n#version 300 es', 'precision highp float; // output follows'],
])('what a shader leaves out is completed as the engine does: %j, %j', (...beginning) => {
  const body = ['in vec2 textureCoordinate;', 'void main() {', '  fragColor = vec4(1.0);', '}'];
  const lines = [...beginning, ...body];
  expect(checkShaderDraft(glow(lines.join('\n')))).toMatchObject({
    label: 'Compiled',
    problems: [],
  });
  const broken = lines.join('\n').replace('1.0', 'glow');
  // Completing the shader must not shift the reported line. The faulty line is 5 in the first two
  // rows and 6 in the third, whose first string holds two lines.
  const line = broken.split('\n').findIndex((text) => text.includes('glow')) + 1;
  expect(checkShaderDraft(glow(broken)).problems).toMatchObject([{ line }]);
});

test('a mask shader in the older language passes, as it draws', () => {
  const source = 'varying vec2 vUv;\nvoid main() { gl_FragColor = vec4(vUv, 0.0, 1.0); }';
  const { entry, ...shader } = glow(source);
  // Overrides the place by hand, with no pass, so the check takes the mask's header request
  // instead of a pass's.
  const mask = { ...shader, entry: { ...entry, attach: 'mask', pass: null } } as const;
  expect(checkShaderDraft(mask)).toMatchObject({ label: 'Compiled', problems: [] });
});

test('a function that the header leaves out is called missing, not wrongly called', () => {
  const source =
    '#include "kelvra_generated.glsl"\nvoid main() { out_colour = vec4(hairMask(uv)); }';
  const [problem] = checkShaderDraft(glow(source)).problems;
  // The start shows that the call was recognised as a missing function, the end that the reason
  // names the resource which would bring it.
  expect(problem?.message).toMatch(/^‘hairMask’ isn’t declared\..* reads the hair cut-out\.$/);
});

// Rows that begin with "}" close main and open another function, so their declaration lands at
// global scope. The last row repeats a local name that the header does not own, so the compiler's
// own message comes through.
test.each([
  ['out_colour = texture2D(inputImageTexture, uv);', /use texture\(…\)/],
  ['}\n#define uv vUv\nvoid other() {', /^‘uv’ comes with the generated header/],
  ['}\nuniform float time;\nvoid other() {', /^‘time’ comes with the generated header/],
  ['}\nuniform vec3 iTime;\nvoid other() {', /^‘iTime’ comes with the generated header/],
  ['float a = time; float a = 1.0;', /^'a' : redefinition/],
])('what shaders from collections bring along is explained: %s', (text, message) => {
  const source = `#include "kelvra_generated.glsl"\nvoid main() { ${text} }`;
  expect(checkShaderDraft(glow(source)).problems[0]?.message).toMatch(message);
});

test('a vertex shader is not compiled, and nobody says that it was', () => {
  const result = checkShaderDraft(glow('void main() { gl_Position = vec4(0.0); }', 'mesh.vert'));
  // Here ok means only that nothing speaks against saving; compiled and the label must both show
  // that no compiler ran.
  expect(result).toMatchObject({ ok: true, compiled: false, label: 'Checked' });
});
