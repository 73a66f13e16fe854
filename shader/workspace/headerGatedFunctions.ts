/*
 * Works out whether a function the shader lacks would be declared if a resource were switched on,
 * and makes the manifest change that switches it on. fixForSymbol looks the name up in the table,
 * tries the change, generates the header for the shader as it would then stand, and offers the
 * resource only if the name is among its symbols. Where nothing can be changed, the manifest comes
 * back as the same object, and fixForSymbol reads that identity as having no fix to offer.
 */
import type { FilterManifest } from '../../document/filterManifest';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { historyDelay } from '../draft/history';
import type { ShaderResource } from '../draft/shaderDraft';
import { generateShaderHeader } from '../header/generate';
import type { GeneratedHeader } from '../header/generatedHeader';
import {
  type EditedShader,
  findEditedShader,
  includesHeader,
  shippedHeaderRequest,
} from './editedShader';
import { passInputsOf } from './fileInputs';
import { patchPass } from './wiring';

interface GatedFunction {
  readonly name: string;
  readonly resource: ShaderResource;
  /** How messages name the resource. */
  readonly words: string;
}

/** Functions that a header declares only for passes that read the resource. */
export const headerGatedFunctions: readonly GatedFunction[] = [
  { name: 'personMask', resource: 'person', words: 'the person cut-out' },
  { name: 'hasPersonMask', resource: 'person', words: 'the person cut-out' },
  { name: 'hairMask', resource: 'hair', words: 'the hair cut-out' },
  { name: 'faceDepth', resource: 'depth', words: 'face and head depth' },
  { name: 'hasFaceDepth', resource: 'depth', words: 'face and head depth' },
  { name: 'facePoint', resource: 'face', words: 'face landmarks' },
  { name: 'facePoint3D', resource: 'face', words: 'face landmarks' },
  { name: 'faceTransform', resource: 'face', words: 'face landmarks' },
  { name: 'hasFace', resource: 'face', words: 'face landmarks' },
  { name: 'handPoint', resource: 'hand', words: 'hand landmarks' },
  { name: 'hasHand', resource: 'hand', words: 'hand landmarks' },
  { name: 'sampleFeedback', resource: 'fb', words: 'its own last frame' },
  { name: 'sampleHistory', resource: 'hist', words: 'the colour frame from earlier' },
  { name: 'historyMask', resource: 'histMask', words: 'the person cut-out from then' },
];

/**
 * A resource without a row here, such as hair or depth, gets no change from applyResourceFix, so
 * its functions are never offered as a fix. Feedback has no row either, because it is switched on
 * at the pass and not in the metadata.
 */
const resourceCapabilityFlags: { readonly [resource in ShaderResource]?: readonly string[] } = {
  person: ['backgroundSegmentationRequired'],
  face: ['faceTrackingRequired'],
  hand: ['handTrackingRequired'],
  hist: ['temporalEffectsRequired'],
  // The delayed cut-out is one of the cut-outs kept in the history.
  histMask: ['temporalEffectsRequired', 'backgroundSegmentationRequired'],
};

/** Switches a resource on for the shader; the same manifest where that can't be done or is done. */
export function applyResourceFix(shader: EditedShader, resource: ShaderResource): FilterManifest {
  if (resource === 'fb') return turnFeedbackOn(shader);
  const { manifest } = shader;
  // Only an exact true counts as on. For histMask with the segmentation flag already true, just
  // temporalEffectsRequired is left to write.
  const missing = resourceCapabilityFlags[resource]?.filter(
    (flag) => manifest.metadata?.[flag] !== true,
  );
  if (!missing?.length) return manifest;
  const on = Object.fromEntries(missing.map((flag) => [flag, true]));
  // Where the history begins, its delay is written too: the runtime's own is another one.
  const delay = missing.includes('temporalEffectsRequired') && {
    frameDelayCount: historyDelay(manifest),
  };
  // When the history was on already, delay is false and spreads to nothing, so a frameDelayCount
  // that is stored stays as it is.
  return mergeAtPointer(manifest, '/metadata', { ...on, ...delay });
}

function turnFeedbackOn(shader: EditedShader): FilterManifest {
  const { pass } = shader.entry;
  const inputs = passInputsOf(shader);
  const hasInput = inputs.some(({ type }) => type === 'feedback');
  // Feedback takes both the flag and an input. A pass that has the input but not the flag gets the
  // flag alone, so no second feedback input is added.
  if (!pass || (hasInput && pass.enableFeedback === true)) return shader.manifest;
  return patchPass(shader, {
    enableFeedback: true,
    ...(!hasInput && { inputs: [...inputs, { type: 'feedback', uniformName: 'u_feedback' }] }),
  });
}

/** The resource that would bring the missing function, if the shader can have it where it runs. */
export function fixForSymbol(
  name: string | undefined,
  shader: EditedShader,
): ShaderResource | undefined {
  const gated = headerGatedFunctions.find((row) => row.name === name);
  if (!gated || !includesHeader(shader)) return undefined;
  const manifest = applyResourceFix(shader, gated.resource);
  if (manifest === shader.manifest) return undefined;
  const { assets, entry, text } = shader;
  // The shader is looked up again under the changed manifest, with the same text, because the
  // header has to be generated for that state and not for the present one.
  const turnedOn = findEditedShader({ manifest, assets }, entry.asset.id, text);
  const isDeclared =
    turnedOn && shippedHeader(turnedOn).symbols.some(({ symbol }) => symbol === name);
  return isDeclared ? gated.resource : undefined;
}

export const shippedHeader = (shader: EditedShader): GeneratedHeader =>
  generateShaderHeader(shippedHeaderRequest(shader));
