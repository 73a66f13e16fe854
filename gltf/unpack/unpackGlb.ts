/*
 * Turns a GLB with packed shapes into plain glTF. One ModelParts holds the data throughout: Draco
 * primitives are unpacked into it, short numbers widened to floats, and texture transforms worked
 * into the coordinates. Only then are the parts joined into one buffer and written with the rest
 * of the document.
 */
import type { DecoderModule } from 'draco3d';
import type { MeshoptDecoder } from 'meshoptimizer/decoder';
import { asList } from '../../base/json';
import type { GltfDocument } from '../glbJson';
import { objectsOf, openGlb } from '../readGltf';
import { writeGlb } from '../writeGlb';
import { ModelParts } from './modelParts';
import { plainTextureTransforms, textureTransform } from './plainTextureTransforms';
import { unpackDraco } from './unpackDraco';
import { widenNumbers } from './widenNumbers';

export interface ModelDecoders {
  readonly meshopt: typeof MeshoptDecoder;
  readonly draco: DecoderModule;
}

const packings: readonly unknown[] = [
  'EXT_meshopt_compression',
  'KHR_draco_mesh_compression',
  'KHR_mesh_quantization',
  'KHR_meshopt_compression',
];

/** Whether the model's shapes are stored in a way that only some programs can read. */
export const isPackedModel = ({ extensionsUsed, extensionsRequired }: GltfDocument) =>
  [...asList(extensionsUsed), ...asList(extensionsRequired)].some((name) =>
    packings.includes(name),
  );

/** The same model in plain glTF. Throws when it can't be unpacked. */
export function unpackGlb(bytes: Uint8Array, { meshopt, draco }: ModelDecoders): Uint8Array {
  const glb = openGlb(bytes);
  const binary = glb?.chunks[1];
  if (!glb || !binary) throw new Error('Only a .glb can be unpacked.');
  const parts = new ModelParts(glb.json, binary.data, meshopt);
  const meshes = objectsOf(glb.json.meshes).map((mesh) => ({
    ...mesh,
    primitives: objectsOf(mesh.primitives).map((primitive) => unpackDraco(primitive, parts, draco)),
  }));
  const unpacked = { ...glb.json, meshes };
  // Must come before the texture transforms: those write floats but keep the accessor's component
  // type, which is float only after this step.
  widenNumbers(unpacked, parts);
  const plain = plainTextureTransforms(unpacked, parts);
  const joined = parts.join();
  // The joined parts are spread last, so that their accessors, views and buffer replace the old
  // ones, whose offsets no longer hold.
  const json: GltfDocument = {
    ...plain,
    ...joined.json,
    extensionsUsed: withoutPackings(plain, plain.extensionsUsed),
    extensionsRequired: withoutPackings(plain, plain.extensionsRequired),
  };
  // The old JSON chunk goes along just to hold its place, since writeGlb skips the first one.
  const [head, , ...others] = glb.chunks;
  const data = { type: binary.type, data: joined.binary };
  return writeGlb(json, [head!, data, ...others], glb.version);
}

/** glTF allows no empty lists. */
function withoutPackings(
  { materials }: GltfDocument,
  names: unknown,
): readonly unknown[] | undefined {
  // The transform's name stays listed while a material still uses it, and otherwise goes with the
  // packings.
  const hasTransforms = JSON.stringify(materials ?? []).includes(textureTransform);
  const gone = hasTransforms ? packings : [...packings, textureTransform];
  const left = asList(names).filter((name) => !gone.includes(name));
  return left.length > 0 ? left : undefined;
}
