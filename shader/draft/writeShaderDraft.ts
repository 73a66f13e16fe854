/*
 * Turns a shader draft into a new project asset and a filter manifest that refers to it.
 * `writeShaderDraft` declares the source files in the manifest first, then settles a file name
 * nobody else has, and branches on where the draft attaches: the mask block, the hair block or a
 * new pass of the chain. The manifest travels as a value from step to step, so each step has to be
 * given the result of the one before. `assets` is only read here; the returned asset still has to
 * be added to the project.
 */
import { freeName } from '../../base/freeName';
import { asList, asObject, type JsonObject, stringOr } from '../../base/json';
import { fileStem } from '../../base/paths';
import type {
  ChainPass,
  FaceMaskBlock,
  FilterManifest,
  ManifestMetadata,
  PassInput,
} from '../../document/filterManifest';
import { chooseAssetKey } from '../../document/manifest/assetEntries';
import { backgroundSegmentationPassId, bgSequencePassId } from '../../document/manifest/backdrop';
import {
  cameraInput,
  customShaderPassId,
  isPassIdTaken,
  orderAfter,
  withPasses,
} from '../../document/manifest/chainPasses';
import { ensureChain } from '../../document/manifest/defaultManifest';
import { patchFaceMask } from '../../document/manifest/faceMask';
import { hairPassId } from '../../document/manifest/hair';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { faceMaskContract } from '../contract/faceMaskContract';
import { packagePathForAsset, withSourceDeclared } from './draftAssets';
import { shaderBaseName, shaderFileName, shaderFilePath } from './draftNames';
import { draftPassUniforms, faceMaskValues } from './draftUniforms';
import { clampHistoryDelay, storedHistoryDelay } from './history';
import { newId } from './newId';
import type { ShaderDraft, ShaderInputSlot } from './shaderDraft';

export interface WrittenShader {
  readonly asset: ProjectAsset;
  readonly manifest: FilterManifest;
  /** Package path of the shader file. */
  readonly path: string;
  /** Null for the face mask, which is no pass. */
  readonly passId: string | null;
  readonly target:
    | 'chain.passes'
    | 'metadata.hair.fragmentShaderFile'
    | 'metadata.faceMask.fragmentShaderFile';
}

interface Project {
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
}

/**
 * Makes a file of the draft and wires it into the filter. For the hair the caller then hands the new
 * block to `setHair`, which builds its pass.
 */
export function writeShaderDraft(
  draft: ShaderDraft,
  before: FilterManifest,
  assets: readonly ProjectAsset[],
  maskArtwork?: ProjectAsset,
): WrittenShader {
  // Entries may be undefined: there may be no mask artwork, and a slot may match no asset. The
  // reducer below skips these.
  const sources = [maskArtwork, ...draft.inputs.map((slot) => slotAsset(slot, assets))];
  // Has to come before the wiring, since the source keys and package paths of the inputs are
  // looked up in this manifest and not in `before`.
  const manifest = sources.reduce(
    (declared, asset) => (asset ? withSourceDeclared(declared, asset) : declared),
    before,
  );
  // The asset's path and the manifest's reference are both derived from `file`. From here on only
  // `named` may be used, or the two could name different files.
  const named = { ...draft, file: uniqueShaderBase(draft.file, assets) };
  const project = { manifest, assets };
  const file = { asset: shaderAsset(named), path: shaderFilePath(named) };
  if (draft.attach === 'mask') {
    return {
      ...file,
      manifest: withMaskShader(project, named, maskArtwork),
      passId: null,
      target: 'metadata.faceMask.fragmentShaderFile',
    };
  }
  if (draft.attach === 'hair') {
    return {
      ...file,
      manifest: withHairShader(project, named),
      passId: hairPassId,
      target: 'metadata.hair.fragmentShaderFile',
    };
  }
  // Its id and order are worked out against the passes already in the manifest, so it is made
  // before the list below is extended by it.
  const pass = chainPass(project, named);
  return {
    ...file,
    manifest: withCapabilities(
      withPasses(manifest, [...ensureChain(manifest).passes, pass]),
      named,
    ),
    passId: pass.id,
    target: 'chain.passes',
  };
}

/** The base itself, or its next number, whose shader path no file has, whatever the case. */
export function uniqueShaderBase(base: string, assets: readonly ProjectAsset[]): string {
  // An asset without an original path counts as lying in `assets/` under its own name.
  const taken = new Set(
    assets.map(({ originalPath, name }) => (originalPath || `assets/${name}`).toLowerCase()),
  );
  // Whole paths are compared, not bases, so a file of the same base in another folder doesn't push
  // the number up.
  return freeName(shaderBaseName(base), (file) => taken.has(shaderFilePath({ file })));
}

/** Studio replaces and removes the passes of these ids as it makes them anew. */
const generatedPassIds = [
  hairPassId,
  customShaderPassId,
  backgroundSegmentationPassId,
  bgSequencePassId,
];

/**
 * The ids of generated passes count as taken even while the manifest has no such pass.
 */
export const uniquePassId = (name: string, manifest: FilterManifest): string =>
  freeName(
    shaderBaseName(name),
    (id) => generatedPassIds.includes(id) || isPassIdTaken(manifest, id),
  );

export function nextPassOrder(manifest: FilterManifest): number {
  const { passes } = ensureChain(manifest);
  return passes.length === 0 ? 0 : orderAfter(passes);
}

/** The requirement flags that the draft switches on; it switches none off. */
export function draftCapabilityFlags({ attach, resources }: ShaderDraft): ManifestMetadata {
  const { hair, person, hist, histMask, face, hand } = resources;
  // `histMask` counts twice, as the delayed mask needs both the person cut-out and the history. On
  // its own it yields `backgroundSegmentationRequired` and `temporalEffectsRequired`.
  const flags = {
    hairSegmentationRequired: attach === 'hair' || hair,
    backgroundSegmentationRequired: attach === 'bg' || person || histMask,
    temporalEffectsRequired: hist || histMask,
    faceTrackingRequired: face,
    handTrackingRequired: hand,
  };
  // Flags that are off are dropped, not written as `false`: the result is merged over the
  // metadata, where a `false` would switch off what another pass relies on.
  return Object.fromEntries(Object.entries(flags).filter(([, isOn]) => isOn));
}

function shaderAsset(draft: ShaderDraft): ProjectAsset {
  // The size below is taken from the encoded bytes, so a character outside ASCII counts as more
  // than one.
  const data = new TextEncoder().encode(`${draft.code.join('\n')}\n`);
  const name = shaderFileName(draft);
  return {
    id: newId('asset'),
    type: 'shader',
    name,
    originalPath: shaderFilePath(draft),
    data,
    metadata: { fileSize: data.byteLength, mimeType: 'text/plain', originalFileName: name },
  };
}

function withMaskShader(
  project: Project,
  draft: ShaderDraft,
  artwork: ProjectAsset | undefined,
): FilterManifest {
  const { manifest, assets } = project;
  const pathOf = (asset: ProjectAsset) => packagePathForAsset(asset, manifest);
  // The limit cuts the slots before the lookup, so a slot without an asset still uses up its
  // place. With the second of three gone, the ids are `mask_input_0` and `mask_input_2`.
  const inputs = draft.inputs.slice(0, faceMaskContract.shaderInputLimit).flatMap((slot, place) => {
    const asset = slotAsset(slot, assets);
    if (!asset) return [];
    const type = asset.type === 'sequence' ? 'sequence' : 'asset';
    return [{ id: `mask_input_${place}`, type, source: pathOf(asset) }];
  });
  // Without inputs of its own the draft leaves `inputs` out of the patch, so those already in the
  // block count for the contract version too: none new and two earlier give 3, none at all gives
  // 2.
  const earlier = asList(asObject(manifest.metadata?.faceMask).inputs);
  const patch: Partial<FaceMaskBlock> = {
    enabled: true,
    shaderMode: 'shader',
    ...(artwork && { textureFile: pathOf(artwork) }),
    // Shader text in the block itself would be taken before the file.
    fragmentShader: undefined,
    fragmentShaderFile: shaderFilePath(draft),
    contractVersion: inputs.length + earlier.length > 0 ? 3 : 2,
    values: faceMaskValues(draft.values),
    ...(inputs.length > 0 && { inputs }),
  };
  // Set whatever the draft's resources say; the mask doesn't go through `withCapabilities`.
  return mergeAtPointer(patchFaceMask(manifest, patch), '/metadata', {
    faceTrackingRequired: true,
    requires3DRenderer: true,
  });
}

function withHairShader(project: Project, draft: ShaderDraft): FilterManifest {
  const inputs = draftPassInputs(project, draft);
  // The present block is spread first, so settings not named here survive and the draft's win over
  // the rest.
  const hair: JsonObject = {
    ...asObject(project.manifest.metadata?.hair),
    enabled: true,
    mode: 'shader',
    fragmentShaderFile: shaderFilePath(draft),
    fragmentShader: draft.code.join('\n'),
    uniforms: draftPassUniforms(draft.values),
    // A pass without any reads the camera by itself.
    inputs: inputs.length > 0 ? [cameraInput, ...inputs] : [],
  };
  return withCapabilities(mergeAtPointer(project.manifest, '/metadata', { hair }), draft);
}

function chainPass(project: Project, draft: ShaderDraft): ChainPass {
  const { manifest } = project;
  const { attach, file, resources, values } = draft;
  // An empty name falls back to the file base, which then also becomes the starting point of the
  // pass id.
  const name = draft.name || file;
  const inputs = draftPassInputs(project, draft);
  // Feedback moves up directly behind the camera, and the rest keep their order: a picture,
  // feedback and depth become camera, feedback, picture, depth.
  const isFeedback = ({ type }: PassInput) => type === 'feedback';
  return {
    id: uniquePassId(name, manifest),
    inputs: [
      cameraInput,
      ...inputs.filter(isFeedback),
      ...inputs.filter((input) => !isFeedback(input)),
    ],
    uniforms: draftPassUniforms(values),
    ...(resources.fb && { enableFeedback: true }),
    ...(attach === 'post' && { after3D: true }),
    shaderFile: shaderFilePath(draft),
    name,
    order: nextPassOrder(manifest),
    ...(attach === 'bg' && { studioPlace: 'behind-person' }),
  };
}

/** What the shader reads beside the camera picture. Files that are gone are left out. */
function draftPassInputs(project: Project, { inputs, values, resources }: ShaderDraft) {
  const { manifest, assets } = project;
  // A slot that isn't marked missing but matches no asset still gets an input, with the stem of
  // its file name as the source.
  const sourceOf = (asset: ProjectAsset | undefined, fileName: string) =>
    asset ? chooseAssetKey(manifest, asset) : fileStem(fileName);
  // The slot's media decides the type here, whereas the mask goes by the type of the asset found.
  const found: PassInput[] = inputs
    .filter(({ missing }) => !missing)
    .map((slot) => ({
      type: slot.media === 'video' ? 'sequence' : 'asset',
      uniformName: slot.uniformName,
      source: sourceOf(slotAsset(slot, assets), slot.fileName),
    }));
  for (const { kind, symbol, default: file } of values) {
    // A texture value holds its file name as the default; without one there is nothing to bind, so
    // it gets no input.
    if (kind !== 'texture' || !stringOr(file)) continue;
    const source = sourceOf(findReferencedFile(assets, file, 'image'), file);
    found.push({ type: 'asset', uniformName: symbol, source });
  }
  if (resources.fb) found.push({ type: 'feedback', uniformName: 'u_feedback' });
  if (resources.depth) found.push({ type: 'depth_mask', uniformName: 'u_depthMask' });
  return found;
}

function slotAsset({ assetId, fileName }: ShaderInputSlot, assets: readonly ProjectAsset[]) {
  // The id wins; the file name is tried only when no asset has that id.
  return assets.find(({ id }) => id === assetId) ?? findReferencedFile(assets, fileName, 'image');
}

function withCapabilities(manifest: FilterManifest, draft: ShaderDraft): FilterManifest {
  const { hist, histMask } = draft.resources;
  const stored = storedHistoryDelay(manifest);
  const { delayFrames } = draft.history;
  // A stored delay beyond what authors can choose here stays until they choose another.
  const isNewDelay =
    (hist || histMask) && !(stored !== undefined && clampHistoryDelay(stored) === delayFrames);
  // If the clamp turned a stored 90 into 30, a draft at 30 would write no delay and the 90 would
  // stay, while a draft at 12 would write 12.
  const flags = {
    ...draftCapabilityFlags(draft),
    ...(isNewDelay && { frameDelayCount: delayFrames }),
  };
  // With nothing to set, the manifest comes back as the same object.
  return Object.keys(flags).length > 0 ? mergeAtPointer(manifest, '/metadata', flags) : manifest;
}
