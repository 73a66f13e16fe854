import { ownMember } from '../../base/json';
import type { AttachPoint } from './attachPoints';
import type { HelperSnippet } from './helperSnippets';
import { findContractUniform, shaderContract } from './shaderContract';

/** What the reference and the header show of the contract. Names that it doesn't know give nothing. */
export const contractVersionText = (): string => shaderContract.contractVersion;

const attachPoint = (id: string) =>
  ownMember(shaderContract.attachPoints, id) as AttachPoint | undefined;

export const parityGapUniformsAt = (id: string) => attachPoint(id)?.parityGapUniforms ?? [];
export const attachPointSymbols = (id: string) => attachPoint(id)?.symbols ?? [];
export const advertisedSymbolsAt = (id: string) => attachPoint(id)?.advertisedSymbols ?? [];

export const uniformSummary = (name: string): string => findContractUniform(name)?.summary ?? '';

/** Some uniforms mean something else after the 3D stage. */
export function uniformMeaningAt(name: string, id: string): string {
  const uniform = findContractUniform(name);
  const own = ownMember(uniform?.meaningByAttachPoint, id) as string | undefined;
  return own ?? uniform?.meaning ?? '';
}

export const helperByName = (name: string): HelperSnippet | undefined =>
  shaderContract.helpers.find((helper) => helper.name === name);
