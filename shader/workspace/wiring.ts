/*
 * Builds the edits that change what a shader reads: the file inputs of a chain pass, the artwork
 * and inputs of the face mask, and declared values. A builder only captures its arguments; the
 * work happens when the returned edit is given a shader, and it ends in a new manifest that the
 * caller has to store. Pass edits go through patchPass, mask input edits through editMaskInputs.
 * Since an edit works from the shader it is handed, edits in a row need the shader found again in
 * each new manifest.
 */
import { asList } from '../../base/json';
import type {
  ChainPass,
  FaceMaskBlock,
  FilterManifest,
  PassInput,
} from '../../document/filterManifest';
import { chooseAssetKey } from '../../document/manifest/assetEntries';
import { withPasses } from '../../document/manifest/chainPasses';
import { ensureChain } from '../../document/manifest/defaultManifest';
import { changeMaskValues, patchFaceMask } from '../../document/manifest/faceMask';
import { merge, mergeAtPointer } from '../../document/manifest/pointer';
import type { ProjectAsset } from '../../document/projectRecord';
import { faceMaskContract } from '../contract/faceMaskContract';
import { packagePathForAsset, withSourceDeclared } from '../draft/draftAssets';
import { draftPassUniforms, faceMaskValues } from '../draft/draftUniforms';
import type { ShaderValue } from '../draft/shaderDraft';
import { type EditedShader, faceMaskOf } from './editedShader';
import { isFileInput, passInputsOf } from './fileInputs';

/**
 * Edits of what a shader file reads. Each takes the file as it stands in the project and gives the
 * changed manifest: the same one where there is nothing to change.
 */
export type WiringEdit = (shader: EditedShader) => FilterManifest;

/** Lays the changes over the pass that runs the file. */
export function patchPass(
  { entry, manifest }: EditedShader,
  patch: Partial<ChainPass>,
): FilterManifest {
  const { pass, attach } = entry;
  if (!pass) return manifest;
  // The pass is matched by identity, not by id, so entry and manifest must belong together. With a
  // pass from an earlier manifest nothing would match and the patch would be lost.
  const passes = ensureChain(manifest).passes.map((other) =>
    other === pass ? (merge(other, patch) as ChainPass) : other,
  );
  // Only inputs are carried over to the hair block here. An empty list is truthy, so removing the
  // last input reaches the block too.
  const patched = withPasses(manifest, passes);
  // The hair's pass is made anew from its block at the next save.
  return attach === 'hair' && patch.inputs && manifest.metadata?.hair
    ? mergeAtPointer(patched, '/metadata/hair', { inputs: patch.inputs })
    : patched;
}

/**
 * Declares the asset in the manifest before the edit runs, so that the edit looks up its key or
 * path in a manifest that already knows the file.
 */
const reading =
  (asset: ProjectAsset, edit: WiringEdit): WiringEdit =>
  (shader) =>
    edit({ ...shader, manifest: withSourceDeclared(shader.manifest, asset) });

const inputType = ({ type }: ProjectAsset) => (type === 'sequence' ? 'sequence' : 'asset');

export function connectInput(name: string, asset: ProjectAsset): WiringEdit {
  return reading(asset, (shader) => {
    const { manifest } = shader;
    const inputs = passInputsOf(shader);
    const place = inputs.findIndex(({ uniformName }) => uniformName === name);
    const connection = {
      type: inputType(asset),
      uniformName: name,
      source: chooseAssetKey(manifest, asset),
      path: undefined,
    };
    // For a new name place is -1 and inputs[-1] is undefined, so the connection makes up the whole
    // input. For a known name the input's other fields stay, and so does its place in the list.
    const input = merge(inputs[place], connection) as PassInput;
    return patchPass(shader, {
      inputs: place < 0 ? [...inputs, input] : inputs.with(place, input),
    });
  });
}

/**
 * The name is picked when the edit runs, not when it is built, so it fits the inputs of that
 * moment.
 */
export const addInput =
  (asset: ProjectAsset): WiringEdit =>
  (shader) =>
    connectInput(nextInputName(passInputsOf(shader)), asset)(shader);

function nextInputName(inputs: readonly PassInput[]): string {
  // Counting gives the first guess, and inputs of every kind are then checked for the name. With
  // files u_input1 and u_input3 the guess is u_input3, which is taken, so the result is u_input4;
  // the gap at 2 isn't filled.
  let number = inputs.filter(isFileInput).length + 1;
  while (inputs.some(({ uniformName }) => uniformName === `u_input${number}`)) number += 1;
  return `u_input${number}`;
}

export const removeInput =
  (name: string): WiringEdit =>
  (shader) =>
    patchPass(shader, {
      inputs: passInputsOf(shader).filter(({ uniformName }) => uniformName !== name),
    });

/** Swaps it with the neighbouring file; inputs of other kinds keep their places. */
export function moveInput(name: string, by: 1 | -1): WiringEdit {
  return (shader) => {
    const inputs = passInputsOf(shader);
    const files = inputs.filter(isFileInput);
    const file = files.find(({ uniformName }) => uniformName === name);
    // Past either end the index finds undefined, and the manifest goes back unchanged.
    const neighbour = file && files[files.indexOf(file) + by];
    if (!file || !neighbour) return shader.manifest;
    // Both places are looked up in the untouched list, so the first replacement can't mislead the
    // second. Moving A by 1 in [video, A, pass, B] gives [video, B, pass, A].
    return patchPass(shader, {
      inputs: inputs.with(inputs.indexOf(file), neighbour).with(inputs.indexOf(neighbour), file),
    });
  };
}

export const chooseMaskArtwork = (asset: ProjectAsset): WiringEdit =>
  reading(asset, ({ manifest }) => {
    if (!manifest.metadata?.faceMask) return manifest;
    const textureFile = packagePathForAsset(asset, manifest);
    // Choosing artwork also turns the mask on and sets the two metadata flags beside its block.
    return mergeAtPointer(
      patchFaceMask(manifest, { enabled: true, shaderMode: 'shader', textureFile }),
      '/metadata',
      { faceTrackingRequired: true, requires3DRenderer: true },
    );
  });

type MaskInput = NonNullable<FaceMaskBlock['inputs']>[number];

function editMaskInputs(
  change: (inputs: readonly MaskInput[], shader: EditedShader) => readonly MaskInput[],
) {
  return (shader: EditedShader): FilterManifest => {
    const { manifest } = shader;
    if (!manifest.metadata?.faceMask) return manifest;
    const inputs = asList(faceMaskOf(manifest).inputs) as MaskInput[];
    const changed = change(inputs, shader);
    // A change says that it did nothing by returning the very array it was given, so it must not
    // alter that array in place.
    if (changed === inputs) return manifest;
    return patchFaceMask(manifest, { inputs: changed, contractVersion: 3 });
  };
}

/**
 * A mask input names its file by package path, where a pass input uses the asset's key.
 */
const maskSource = (asset: ProjectAsset, { manifest }: EditedShader) => ({
  type: inputType(asset),
  source: packagePathForAsset(asset, manifest),
});

export const addMaskInput = (asset: ProjectAsset): WiringEdit =>
  reading(
    asset,
    editMaskInputs((inputs, shader) => {
      // At the limit the same array goes back, which leaves the mask as it is.
      if (inputs.length >= faceMaskContract.shaderInputLimit) return inputs;
      const id = `mask_input_${Date.now().toString(36)}`;
      return [...inputs, { id, ...maskSource(asset, shader) }];
    }),
  );

export const replaceMaskInput = (place: number, asset: ProjectAsset): WiringEdit =>
  reading(
    asset,
    editMaskInputs((inputs, shader) =>
      inputs[place]
        ? inputs.with(place, { ...inputs[place], ...maskSource(asset, shader) })
        : inputs,
    ),
  );

/**
 * toSpliced copies, which keeps the manifest's own array intact and lets the identity check see a
 * change.
 */
export const removeMaskInput = (place: number): WiringEdit =>
  editMaskInputs((inputs) => inputs.toSpliced(place, 1));

export const moveMaskInput = (place: number, by: 1 | -1): WiringEdit =>
  editMaskInputs((inputs) => {
    const [input, neighbour] = [inputs[place], inputs[place + by]];
    return input && neighbour ? inputs.with(place, neighbour).with(place + by, input) : inputs;
  });

/** Declares a value where the file's user keeps them. */
export function addValue(value: ShaderValue): WiringEdit {
  return (shader) => {
    const { entry, manifest } = shader;
    const { faceMask, hair } = manifest.metadata ?? {};
    if (entry.attach === 'mask' && faceMask) {
      // A mask keeps its values in its own block, so the pass is left alone.
      return changeMaskValues(manifest, (values) => [...values, ...faceMaskValues([value])]);
    }
    const added = draftPassUniforms([value]);
    const withAdded = (uniforms: unknown) => [...asList(uniforms), ...added] as typeof added;
    const passed = patchPass(shader, { uniforms: withAdded(entry.pass?.uniforms) });
    // patchPass doesn't copy uniforms to the hair block, so they are added here, each list growing
    // from its own entries.
    return entry.attach === 'hair' && hair
      ? mergeAtPointer(passed, '/metadata/hair', { uniforms: withAdded(hair.uniforms) })
      : passed;
  };
}
