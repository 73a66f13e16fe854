/*
 * Writes a block of GLSL comments that tells an AI how to edit one shader, and places it at the
 * top of the shader text. The brief combines fixed rules with facts about this shader: its
 * surface, its connected files, its runtime inputs and the API reference. Two marker lines enclose
 * it, so a later brief can replace an earlier one. A signature of the file-related facts lets a
 * caller notice that a brief is out of date.
 */
import { stringOr } from '../../base/json';
import { onOneLine } from '../../base/onOneLine';
import { fileBaseName } from '../../base/paths';
import type { ShaderResource, ShaderResources } from '../draft/shaderDraft';
import {
  type ApiReferenceModel,
  apiReferenceComment,
  buildApiReference,
} from './buildApiReference';
import { type EditedShader, faceMaskOf, includesHeader } from './editedShader';
import { type ConnectedFile, connectedFiles } from './fileInputs';
import { shaderResources } from './shaderResources';

/**
 * Both markers are searched for literally in shader text. After a change of wording, a brief
 * already written with the old text would no longer be found, and a second one would be put above
 * it.
 */
export const aiBriefStartMarker = '// KELVRA AI SHADER BRIEF — START';
const aiBriefEndMarker = '// KELVRA AI SHADER BRIEF — END';

/**
 * The order here is the order of the list in the brief. An entry is needed for a resource to be
 * mentioned at all.
 */
const resourceLabels: readonly (readonly [ShaderResource, string])[] = [
  ['person', 'Person cut-out / segmentation mask'],
  ['hair', 'Hair cut-out / hair matte'],
  ['face', 'Face landmarks, face size and head pose'],
  ['hand', 'Hand landmarks'],
  ['depth', 'Face and head depth mask'],
  ['fb', 'This pass’s previous output / feedback'],
  ['hist', 'Delayed colour frame'],
  ['histMask', 'Delayed person cut-out'],
  ['cam', 'Raw camera before the filter chain'],
];

/**
 * Keeps the labels whose resource is switched on; the keys serve only for the lookup.
 */
const enabledRuntimeInputs = (resources: ShaderResources) =>
  resourceLabels.filter(([key]) => resources[key]).map(([, label]) => label);

const opening = [
  'Give this whole shader file to an AI and describe the visual effect you want.',
  'Rules for the generated code:',
];

const firstRules = [
  'Keep the existing #include line and declared parameter/input names.',
  'Do not add #version, precision declarations, another output, or another copy of the generated header.',
  'Target GLSL ES 3.00. Do not use desktop-only GLSL syntax or functions.',
  'The generated header declares every listed built-in and value. Use those names; do not redeclare them.',
  'Use only the API listed below; do not invent uniforms or SDK functions.',
  'Treat entries badged Newer SDK as unavailable unless the selected target runtime explicitly enables them.',
  'UV coordinates are 0–1. Clamp or intentionally wrap coordinates before sampling.',
];

/**
 * Takes the place of frameRules for a shader on the face mask. The two sets contradict each other
 * about landmarks and coordinates, so a brief gets one or the other.
 */
const maskRules = [
  'Work in maskUv when the pattern should stay attached to the face; use screenUv only for screen-locked effects.',
  'The shader is already rasterized on the face mesh. Control coverage with output alpha, not a landmark polygon.',
];

const frameRules = [
  'uv and facePoint(i) are both normalized 0–1 image coordinates and can be compared directly.',
  'frameSize is pixel dimensions. Use it only when converting a pixel-sized offset to UV, e.g. pixels / frameSize.',
  'faceCentre requires a fallback argument: faceCentre(vec2(0.5)). There is no zero-argument overload.',
  'Gate landmark reads with hasFace(). Prefer literal facePoint(152) calls; computed array indices are unsafe on some mobile GPUs.',
  'Avoid local landmark-index arrays and array-to-array indirection; write literal facePoint(index) calls for mobile GPU safety.',
];

const lastRules = [
  'Guard division and normalization with a small epsilon, e.g. d / max(length(d), 0.0001).',
  'Write out_colour exactly once on every path through main().',
  'Preserve alpha unless the requested effect deliberately changes it.',
  'Return a complete replacement shader, not a fragment or pseudocode.',
];

/**
 * Printed for a mask in place of the list of runtime inputs.
 */
const maskSurface = [
  'This fragment runs on the tracked face-mask mesh, not over the full camera frame.',
  'The mesh already clips the result to the face and follows pose and expression.',
  'maskUv is attached to the face texture; screenUv is the mesh position on screen.',
  'Do not rebuild a face polygon, request landmarks, or call sampleScene(). They do not exist here.',
];

/** Comments that tell an AI how to write code for this very file. */
export function buildAiShaderBrief(
  shader: EditedShader,
  model: ApiReferenceModel = buildApiReference(shader),
): string {
  // Decides three parts of the brief together: the middle rules, the way inputs are described and
  // the closing section. They have to agree, as the functions named for one surface differ from
  // those of the other.
  const isMask = shader.entry.attach === 'mask';
  const files = connectedFiles(shader);
  const points = (texts: readonly string[]) => texts.map((text) => `- ${text}`);
  // A file that declares everything itself can only call what is listed once it includes the header.
  const ownHeader = includesHeader(shader)
    ? []
    : [
        `This file has no #include line yet. Begin with #include "${model.headerFileName}" in place of its #version, precision, output and uniform declarations.`,
      ];
  // The empty strings become bare comment lines that separate the sections. The include rule, when
  // needed, comes before the general rules, because the first of those speaks of an existing
  // #include line.
  const lines = [
    ...opening,
    ...points([...ownHeader, ...firstRules, ...(isMask ? maskRules : frameRules), ...lastRules]),
    '',
    ...(isMask ? maskInputLines(files, maskArtworkName(shader)) : passInputLines(files)),
    '',
    ...(isMask
      ? ['EXECUTION SURFACE', ...points(maskSurface)]
      : ['ENABLED RUNTIME INPUTS', ...points(runtimeInputs(shader))]),
    '',
  ];
  // File names end up in these lines, and a line break in one would end the comment and leave the
  // rest as GLSL; onOneLine guards against that. The API reference is inserted without a prefix,
  // so it has to arrive as comments already.
  return [
    aiBriefStartMarker,
    ...lines.map((line) => (line ? `// ${onOneLine(line)}` : '//')),
    apiReferenceComment(model),
    aiBriefEndMarker,
  ].join('\n');
}

/**
 * Gives a line even when nothing is enabled, so that the heading above it never stands over an
 * empty list.
 */
function runtimeInputs(shader: EditedShader): readonly string[] {
  const enabled = enabledRuntimeInputs(shaderResources(shader));
  return enabled.length > 0 ? enabled : ['None beyond the main scene input.'];
}

function maskArtworkName({ manifest }: EditedShader): string {
  return fileBaseName(stringOr(faceMaskOf(manifest).textureFile));
}

function maskInputLines(files: readonly ConnectedFile[], artwork: string): string[] {
  // The artwork is named when the manifest gives a file for it; otherwise the text speaks of the
  // mask texture in general. Either way the reader is told not to declare a sampler, since the
  // renderer binds it.
  const builtIn = [
    'BUILT-IN MASK INPUT',
    artwork
      ? `- ${artwork} is the Face Mask artwork; read it with sampleMask(maskUv).`
      : '- sampleMask(maskUv) reads the face-mask texture or current sequence/video frame selected by Studio.',
    '- It is already bound by the Face Mask renderer; do not declare a sampler for it.',
  ];
  if (files.length === 0) {
    return [...builtIn, '- No additional images or sequence/video inputs are connected.'];
  }
  // The number printed is the index that sampleMaskInput expects, so it is taken from the
  // connected file rather than counted here.
  return [
    ...builtIn,
    '',
    'ADDITIONAL MASK INPUTS — ordered exactly as shown in Studio',
    ...files.map(
      ({ index, fileName, media }) =>
        `- input ${index}: ${fileName} (${media === 'video' ? 'sequence/video' : 'image'}); read with sampleMaskInput(${index}, maskUv).`,
    ),
    '- Use maskInputIsSequence(i) and maskInputFrame(i) when timing depends on the source kind.',
  ];
}

function passInputLines(files: readonly ConnectedFile[]): string[] {
  if (files.length === 0) {
    return [
      'CONNECTED FILES',
      '- None. No image or sequence/video assets are connected to this pass.',
    ];
  }
  // Prints the uniform name beside the index, because a pass can read a file through sampleInput
  // or through its own sampler. The mask version offers the index alone.
  return [
    'CONNECTED FILES',
    ...files.map(
      ({ index, uniformName, fileName, media }) =>
        `- input ${index}: ${uniformName} -> ${fileName} (${media}); read with sampleInput(${index}, uv) or the named sampler when declared.`,
    ),
  ];
}

/** The text with the brief on top, in place of an earlier one. */
export function placeAiBrief(text: string, brief: string): string {
  const start = text.indexOf(aiBriefStartMarker);
  const end = text.indexOf(aiBriefEndMarker);
  // Cuts from the start marker through the end marker and keeps the text on both sides. If either
  // is missing or they stand in the wrong order, the text stays whole, so no shader code is lost
  // to a damaged brief.
  const rest =
    start >= 0 && end >= start
      ? text.slice(0, start) + text.slice(end + aiBriefEndMarker.length)
      : text;
  // GLSL takes a version line only as the very first one.
  const [version = ''] = /^#version[^\n]*\n/.exec(rest) ?? [];
  // A version line goes first with its line break, then the brief, then the code without that
  // line. Trimming the code's leading blank space before adding one empty line stops the gap from
  // growing each time the brief is replaced.
  return `${version}${brief}\n\n${rest.slice(version.length).trimStart()}`;
}

/** Changes with the files that the shader reads, which its brief names. */
export function aiBriefSignature(shader: EditedShader): string {
  const { attach } = shader.entry;
  // Meant for comparing as a string, so the order of the inputs counts: swapping two files changes
  // it, as their indexes in the brief change too. The missing flag is included although the input
  // lines do not print it. Edits to the shader code alone matter only as far as they alter the
  // connected files.
  return JSON.stringify({
    maskSource: attach === 'mask' ? maskArtworkName(shader) : null,
    inputs: connectedFiles(shader).map(({ uniformName, fileName, media, missing }) => [
      uniformName,
      fileName,
      media,
      missing,
    ]),
  });
}
