import { asList, asObject, type JsonObject, stringOr } from '../../base/json';
import type {
  ChainPass,
  FilterManifest,
  PassInput,
  PassUniform,
} from '../../document/filterManifest';
import { hairPassId } from '../../document/manifest/hair';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import { faceMaskHeaderRequest, passHeaderRequest } from '../../document/package/generatedHeaders';
import { assetText } from '../../document/parameters/textFiles';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import type { HeaderRequest } from '../header/headerRequest';
import { headerIncludePattern, shaderAsShipped } from '../header/splice';
import { listShaderFiles, type ShaderFileEntry } from './listShaderFiles';

/** A shader file under its author's hands. All that the workspace shows follows from this record. */
export interface EditedShader {
  readonly entry: ShaderFileEntry;
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
  /** As typed, saved or not. */
  readonly text: string;
}

/** The file in the project as it is now; without a text of its own, as it is stored. */
export function findEditedShader(
  project: Pick<ProjectRecord, 'manifest' | 'assets'> | null,
  assetId: string,
  text?: string,
): EditedShader | undefined {
  const entry = listShaderFiles(project).find(({ asset }) => asset.id === assetId);
  if (!project || !entry) return undefined;
  const { manifest, assets } = project;
  return { entry, manifest, assets, text: text ?? assetText(entry.asset) };
}

export const faceMaskOf = ({ metadata }: FilterManifest): JsonObject =>
  asObject(metadata?.faceMask);
export const hairOf = ({ metadata }: FilterManifest): JsonObject => asObject(metadata?.hair);

/** The request by which the package writes this very shader's header. */
export function shippedHeaderRequest({ entry, manifest, text }: EditedShader): HeaderRequest {
  if (entry.attach === 'mask') return faceMaskHeaderRequest(faceMaskOf(manifest), text);
  return passHeaderRequest(manifest, entry.pass ?? passWithout(entry, manifest), text);
}

/** The shader as the package holds it. */
export const shippedShader = (shader: EditedShader) =>
  shaderAsShipped(shader.text, shippedHeaderRequest(shader));

/** What stands in for the pass of a file that no pass runs yet. */
function passWithout({ attach }: ShaderFileEntry, manifest: FilterManifest): ChainPass {
  if (attach !== 'hair') return { id: '' };
  const { inputs, uniforms } = hairOf(manifest);
  return {
    id: hairPassId,
    inputs: asList(inputs) as PassInput[],
    uniforms: asList(uniforms) as PassUniform[],
  };
}

/** Whether the package puts a header before the text; any other brings all it needs itself. */
export const includesHeader = ({ text }: Pick<EditedShader, 'text'>) =>
  headerIncludePattern.test(text);

/** Vertex shaders can be edited here, but neither checked nor given a header. */
export function isVertexShader({ entry, manifest, assets }: EditedShader): boolean {
  const { asset, pass } = entry;
  if (/\.(?:vert|vsh)$/i.test(asset.name)) return true;
  if (pass) return false;
  return asList(manifest.chain?.passes).some((other) => {
    const path = stringOr(asObject(other).vertexShaderFile);
    return findReferencedFile(assets, path, 'shader') === asset;
  });
}
