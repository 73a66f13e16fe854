import { asList, isObject, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import type { PassInput } from '../../document/filterManifest';
import { findProjectFile, findReferencedFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import type { ShaderInputSlot } from '../draft/shaderDraft';
import { declaredUniform, uniformStatements } from '../header/glslText';
import { type EditedShader, faceMaskOf } from './editedShader';

/** A picture or clip that the shader reads, as the manifest has it. */
export interface ConnectedFile extends ShaderInputSlot {
  /** What the header's readers call it by. */
  readonly index: number;
}

/** Samplers that the runtime binds by itself. */
const builtInSamplerNames: ReadonlySet<string> = new Set([
  'inputImageTexture',
  'segmentationMask',
  'hairMatte',
  'u_previousFrame',
  'u_previousSegmentationMask',
  'u_depthMask',
  'u_feedback',
  'u_texture',
  'u_textureArray',
]);

export const passInputsOf = ({ entry }: Pick<EditedShader, 'entry'>) =>
  asList(entry.pass?.inputs).filter(isObject) as PassInput[];

export const isFileInput = ({ type }: PassInput) => type === 'asset' || type === 'sequence';

export function connectedFiles(shader: EditedShader): ConnectedFile[] {
  if (shader.entry.attach === 'mask') {
    return (asList(faceMaskOf(shader.manifest).inputs).filter(isObject) as PassInput[]).map(
      (input, index) => ({
        ...slotOf(input, index),
        id: stringOr(input.id) || `slot_${index}`,
        uniformName: `u_maskInput${index}`,
        index,
      }),
    );
  }
  // The header's readers count the output of an earlier pass as well.
  const readable = passInputsOf(shader).filter(
    (input) => isFileInput(input) || input.type === 'previous_pass',
  );
  return readable
    .map((input, index) => ({ input, index }))
    .filter(({ input }) => isFileInput(input))
    .map(({ input, index }, place) => ({ ...slotOf(input, place), index }));
}

function slotOf(input: PassInput, place: number): ShaderInputSlot {
  const source = stringOr(input.path) || stringOr(input.source);
  const uniformName = stringOr(input.uniformName);
  return {
    // The same for as long as the input is there, wherever it moves.
    id: `slot_${uniformName}`,
    fileName: fileBaseName(source) || `input ${place + 1}`,
    missing: source === '',
    media: input.type === 'sequence' ? 'video' : 'image',
    uniformName,
  };
}

/** The project's file behind an input of a pass. */
export function assetOfInput(
  { manifest, assets }: Pick<EditedShader, 'manifest' | 'assets'>,
  input: PassInput | undefined,
): ProjectAsset | undefined {
  return (
    findProjectFile(manifest, assets, stringOr(input?.source)) ??
    findReferencedFile(assets, stringOr(input?.path))
  );
}

/** The samplers that the text itself declares and an author can connect a file to. */
export function declaredSamplerNames(text: string): string[] {
  const names = uniformStatements(text)
    .filter(({ type }) => /^sampler(?:2D|2DArray|Cube)$/.test(type))
    .flatMap(({ type, names }) =>
      names.split(',').map((declarator) => declaredUniform(type, declarator).name),
    );
  return [...new Set(names)].filter((name) => name && !builtInSamplerNames.has(name));
}

/** One row for each sampler that has a file or waits for one. */
export function passInputRows(shader: EditedShader): string[] {
  const inputs = passInputsOf(shader);
  // A sampler that reads another pass, or this one's last frame, waits for no file.
  const taken = new Set(
    inputs.filter((input) => !isFileInput(input)).map(({ uniformName }) => uniformName),
  );
  const declared = declaredSamplerNames(shader.text).filter((name) => !taken.has(name));
  const connected = inputs.filter(isFileInput).map(({ uniformName }) => stringOr(uniformName));
  return [...new Set([...declared, ...connected])];
}
