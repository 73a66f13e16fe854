import { asList, asObject, isObject, stringOr } from '../../base/json';
import type {
  HeaderRequest,
  HeaderValue,
  HeaderValueKind,
} from '../../shader/header/headerRequest';
import { headerIncludePattern, spliceGeneratedHeader } from '../../shader/header/splice';
import type { ChainPass, FilterManifest } from '../filterManifest';
import { findReferencedFile } from '../manifest/projectFiles';
import { indexPackageFiles, locatePackageFile } from '../rules/packageFiles';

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
  const packageFiles = indexPackageFiles(files.keys());
  const named = [...files.keys()].map((path) => ({ path }));
  const findShaderPath = (path: string) =>
    locatePackageFile(packageFiles, path) ?? findReferencedFile(named, path, 'shader')?.path;
  for (const pass of asList(asObject(exported.chain).passes)) {
    if (!isObject(pass)) continue;
    const requestFor = (source: string) => passHeaderRequest(exported, pass as ChainPass, source);
    expandMember(pass, 'shader', requestFor);
    const path = stringOr(pass.shaderFile);
    if (path) expandFile(files, findShaderPath(path), requestFor);
  }
  const { faceMask } = asObject(exported.metadata);
  if (!isObject(faceMask)) return;
  const requestFor = (source: string) => faceMaskHeaderRequest(faceMask, source);
  expandMember(faceMask, 'fragmentShader', requestFor);
  expandFile(files, stringOr(faceMask.fragmentShaderFile), requestFor);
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
  return kind ? [{ name: stringOr(displayName) || symbol, symbol, kind }] : [];
}

function faceMaskHeaderRequest(
  faceMask: Readonly<Record<string, unknown>>,
  source: string,
): HeaderRequest {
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

function expandFile(
  files: Map<string, Uint8Array>,
  path: string | undefined,
  requestFor: RequestFor,
) {
  const bytes = path === undefined ? undefined : files.get(path);
  if (path === undefined || !bytes) return;
  const expanded = expandedSource(new TextDecoder().decode(bytes), requestFor);
  if (expanded !== undefined) files.set(path, new TextEncoder().encode(expanded));
}

function expandedSource(source: string, requestFor: RequestFor): string | undefined {
  return headerIncludePattern.test(source)
    ? spliceGeneratedHeader(source, requestFor(source)).source
    : undefined;
}
