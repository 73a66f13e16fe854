/*
 * Readies the Meshopt and Draco decoders for unpackGlb.
 */
import dracoUrl from 'draco3d/draco_decoder.wasm?url';
import createDraco from 'draco3d/draco_decoder_nodejs.js';
import { MeshoptDecoder } from 'meshoptimizer/decoder';
import type { ModelDecoders } from '../../gltf/unpack/unpackGlb';

/** Loads the decoders from the program's own files. */
export async function loadModelDecoders(): Promise<ModelDecoders> {
  await MeshoptDecoder.ready;
  // Draco gets its WebAssembly as bytes, so that it needn't look for the file itself.
  const wasmBinary = await (await fetch(dracoUrl)).arrayBuffer();
  return { meshopt: MeshoptDecoder, draco: await createDraco({ wasmBinary }) };
}
