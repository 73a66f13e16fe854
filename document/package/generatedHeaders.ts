/*
 * Replaces the include of the generated header in shaders with text made for the pass or face mask
 * that uses them. Inline shaders are rewritten in the manifest, shader files in the package map;
 * both ways build a request from the user's inputs and values and hand it to the splicer. Two
 * users of one file can need different headers, so the class keeps the author's source beside the
 * texts made of it. Passes come first, in chain order, then the face mask, and they share that
 * record.
 */
import { asList, asObject, isObject, stringOr } from '../../base/json';
import type {
  HeaderRequest,
  HeaderValue,
  HeaderValueKind,
} from '../../shader/header/headerRequest';
import { headerIncludePattern, spliceGeneratedHeader } from '../../shader/header/splice';
import type { ChainPass, FilterManifest } from '../filterManifest';
import { findReferencedFile } from '../manifest/projectFiles';
import { indexPackageFiles, locatePackageFile, type PackageFiles } from '../rules/packageFiles';
import { numberedPath } from './packagePath';

type HeaderInput = NonNullable<HeaderRequest['inputs']>[number];
type RequestFor = (source: string) => HeaderRequest;

const headerInputTypes: ReadonlySet<unknown> = new Set([
  'asset',
  'sequence',
  'previous_pass',
  'feedback',
  'depth_mask',
]);

const passValueKinds: ReadonlyMap<unknown, HeaderValueKind> = new Map([
  ['float', 'num'],
  ['int', 'int'],
  ['bool', 'bool'],
  ['vec2', 'vec'],
  ['vec3', 'col'],
  ['color', 'col'],
  ['sampler2D', 'tex'],
]);

/**
 * Differs from the table for passes: here vec3 stays vec3 instead of becoming col, vec4 is known
 * and sampler2D is not.
 */
const faceMaskValueKinds: ReadonlyMap<unknown, HeaderValueKind> = new Map([
  ['float', 'num'],
  ['int', 'int'],
  ['bool', 'bool'],
  ['color', 'col'],
  ['vec2', 'vec'],
  ['vec3', 'vec3'],
  ['vec4', 'vec4'],
]);

/**
 * Gives every shader that includes the generated header its text. Changes the export copy and the
 * map in place; the project's own buffers stay as they are.
 */
export function expandGeneratedHeaders(
  exported: FilterManifest,
  files: Map<string, Uint8Array>,
): void {
  const shaderFiles = new ShaderFiles(files);
  for (const pass of asList(asObject(exported.chain).passes)) {
    if (!isObject(pass)) continue;
    const requestFor = (source: string) => passHeaderRequest(exported, pass as ChainPass, source);
    expandMember(pass, 'shader', requestFor);
    const path = shaderFiles.find(stringOr(pass.shaderFile));
    const own = path && shaderFiles.expand(path, requestFor);
    // A changed path means that another text took the file's own path first. Otherwise the
    // manifest keeps its spelling, even if the lookup found the file under a different path.
    if (own !== path) (pass as Record<string, unknown>).shaderFile = own;
  }
  const { faceMask } = asObject(exported.metadata);
  if (!isObject(faceMask)) return;
  const requestFor = (source: string) => faceMaskHeaderRequest(faceMask, source);
  expandMember(faceMask, 'fragmentShader', requestFor);
  const path = stringOr(faceMask.fragmentShaderFile);
  // Unlike a pass, the mask's file must be in the map under exactly this path; no other spelling
  // is tried.
  const own = files.has(path) ? shaderFiles.expand(path, requestFor) : path;
  if (own !== path) (faceMask as Record<string, unknown>).fragmentShaderFile = own;
}

/** The package's shaders, each as its author wrote it and as its users need it. */
class ShaderFiles {
  readonly #files: Map<string, Uint8Array>;
  readonly #packageFiles: PackageFiles;
  /**
   * Copied before the first new text is added, so this list holds just the files the package
   * started with.
   */
  readonly #named: readonly { readonly path: string }[];
  /** From the author's file to the path of each text that was made of it. */
  readonly #expanded = new Map<string, { source: string; paths: Map<string, string> }>();

  constructor(files: Map<string, Uint8Array>) {
    this.#files = files;
    this.#packageFiles = indexPackageFiles(files.keys());
    this.#named = [...files.keys()].map((path) => ({ path }));
  }

  find(path: string): string | undefined {
    return (
      locatePackageFile(this.#packageFiles, path) ??
      findReferencedFile(this.#named, path, 'shader')?.path
    );
  }

  /** The path under which the shader ships with this header: users with other values get another. */
  expand(path: string, requestFor: RequestFor): string {
    // The bytes in the map may already be an earlier user's text, so a repeated visit takes the
    // remembered source.
    const source =
      this.#expanded.get(path)?.source ?? new TextDecoder().decode(this.#files.get(path));
    const text = expandedSource(source, requestFor);
    if (text === undefined) return path;
    const { paths } = this.#expanded.get(path) ?? { paths: new Map<string, string>() };
    this.#expanded.set(path, { source, paths });
    const known = paths.get(text);
    if (known) return known;
    // The first text overwrites the author's path; each further one gets a numbered path, checked
    // against the map. If passes A and B need different headers and C the same as A, then A and C
    // share the original path and B gets its own.
    const ownPath = paths.size === 0 ? path : numberedPath(path, (other) => this.#files.has(other));
    this.#files.set(ownPath, new TextEncoder().encode(text));
    paths.set(text, ownPath);
    return ownPath;
  }
}

/** What the header of a pass's shader must bring. */
export function passHeaderRequest(
  manifest: FilterManifest,
  pass: ChainPass,
  source: string,
): HeaderRequest {
  const metadata = asObject(manifest.metadata);
  const face = metadata.faceTrackingRequired === true;
  return {
    attachPoint: pass.after3D === true ? 'post_3d' : 'pre_3d',
    inputs: asList(pass.inputs).flatMap((input) => {
      const { type, uniformName } = asObject(input);
      return headerInputTypes.has(type) ? [{ type, uniformName } as HeaderInput] : [];
    }),
    values: asList(pass.uniforms).flatMap(headerValueFromUniform),
    resources: {
      face,
      face3D: face,
      faceTransform: face,
      hand: metadata.handTrackingRequired === true,
      person: metadata.backgroundSegmentationRequired === true,
      hair: metadata.hairSegmentationRequired === true,
      history: metadata.temporalEffectsRequired === true,
    },
    source,
  };
}

function headerValueFromUniform(uniform: unknown): HeaderValue[] {
  const { name, displayName, type } = asObject(uniform);
  const kind = passValueKinds.get(type);
  const symbol = stringOr(name);
  // A uniform of an unlisted type is left out. One with no display name goes by its symbol: u_mix
  // of type float becomes name u_mix, symbol u_mix, kind num.
  return kind ? [{ name: stringOr(displayName) || symbol, symbol, kind }] : [];
}

/** What the header of the face mask's shader must bring. */
export function faceMaskHeaderRequest(
  faceMask: Readonly<Record<string, unknown>>,
  source: string,
): HeaderRequest {
  // Input names come from the position, so every input is kept: the second is u_maskInput1
  // whatever its type. Filtering the inputs, as for a pass, would shift the later names.
  return {
    attachPoint: 'face_mask',
    values: asList(faceMask.values).flatMap((value) => {
      const { displayName, symbol, type } = asObject(value);
      const kind = faceMaskValueKinds.get(type);
      return kind ? [{ name: stringOr(displayName), symbol: stringOr(symbol), kind }] : [];
    }),
    inputs: asList(faceMask.inputs).map(
      (input, i) => ({ type: asObject(input).type, uniformName: `u_maskInput${i}` }) as HeaderInput,
    ),
    source,
  };
}

function expandMember(holder: Record<string, unknown>, member: string, requestFor: RequestFor) {
  const expanded = expandedSource(stringOr(holder[member]), requestFor);
  if (expanded !== undefined) holder[member] = expanded;
}

/**
 * Returning undefined means that the source has no include, so callers leave the shader as it is.
 * The request is built only when there is one.
 */
function expandedSource(source: string, requestFor: RequestFor): string | undefined {
  return headerIncludePattern.test(source)
    ? spliceGeneratedHeader(source, requestFor(source)).source
    : undefined;
}
