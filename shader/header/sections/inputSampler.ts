import { findContractUniform } from '../../contract/shaderContract';
import { isGlslIdentifier } from '../glslText';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderInput } from '../headerRequest';
import { reservedShaderNames } from '../reservedNames';

/** Parameters of the readers, behind which a sampler of that name would be out of reach. */
const readerParameters = ['i', 'p'];

/**
 * Declares an input's sampler. False when its name can't be had: the reader then does without it, so
 * that the rest of the shader still compiles.
 */
export function declareInputSampler(
  header: HeaderBuilder,
  { type, uniformName }: HeaderInput,
  remark?: string,
): boolean {
  const glslType = type === 'sequence' ? 'highp sampler2DArray' : 'sampler2D';
  const usable =
    isGlslIdentifier(uniformName) &&
    !readerParameters.includes(uniformName) &&
    (typeTakenBy(header, uniformName) ?? glslType) === glslType;
  if (usable) header.uniform(glslType, uniformName, remark);
  else {
    header.problem(
      'error',
      'input.sampler.name',
      `Input "${uniformName}" can't be read: a shader can't have a ${type} sampler of that name here. Rename it.`,
    );
  }
  return usable;
}

/** What the name stands for already. An input may share a sampler, such as `inputImageTexture`. */
function typeTakenBy(header: HeaderBuilder, name: string): string | undefined {
  const declared = header.typeOf(name);
  if (declared || !reservedShaderNames(header.attachPoint).has(name)) return declared;
  return findContractUniform(name)?.glslType ?? 'reserved';
}
