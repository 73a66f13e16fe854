/*
 * Exports a three.js object as GLB bytes; `binary` makes the exporter return an ArrayBuffer, hence
 * the cast.
 */
import type { Object3D } from 'three';
import { GLTFExporter } from 'three/examples/jsm/exporters/GLTFExporter.js';

export async function glbFile(model: Object3D): Promise<Uint8Array> {
  const file = await new GLTFExporter().parseAsync(model, { binary: true });
  return new Uint8Array(file as ArrayBuffer);
}
