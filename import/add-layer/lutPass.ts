import { freeName } from '../../base/freeName';
import type { ChainPass, FilterManifest } from '../../document/filterManifest';
import { appendPass, cameraInput, isPassIdTaken } from '../../document/manifest/chainPasses';
import {
  buildLutPassShader,
  type LutPassOptions,
  lutPassDefaults,
} from '../../shader/colour/lutPassShader';

interface ColourTable {
  readonly key: string;
  readonly name: string;
  readonly size: Pick<LutPassOptions, 'lutSize' | 'atlasSize'>;
  /** How much of the grade shows, all of it unless given. */
  readonly intensity?: number;
}

/** Grades the picture with a colour table of the project, after all passes that are there. */
export function addLutPass(
  manifest: FilterManifest,
  { key, name, size, intensity = 1 }: ColourTable,
) {
  const wanted = `lut_${key.replace(/[^A-Za-z0-9_]/g, '_')}`;
  const id = freeName(wanted, (taken) => isPassIdTaken(manifest, taken));
  const pass: ChainPass = {
    id,
    name,
    shader: buildLutPassShader({ ...lutPassDefaults, ...size, intensity }).shader,
    inputs: [cameraInput, { type: 'asset', source: key, uniformName: lutPassDefaults.samplerName }],
    uniforms: [],
  };
  return { id, manifest: appendPass(manifest, pass) };
}
