import type { Vec3 } from '../../../base/json';

export interface SampleModel {
  /** Within "models/samples", relative to the page. */
  readonly file: string;
  /** What takes the model to the size of a face. */
  readonly scale: number;
  /** Degrees. */
  readonly rotation?: Vec3;
}

/** The models that the assistant can add without a file of the author's. */
export const sampleModels: ReadonlyMap<string, SampleModel> = new Map([
  ['sample-mustache', { file: 'mustache.glb', scale: 0.0127 }],
  ['sample-glasses', { file: 'sunglasses.glb', scale: 2.5, rotation: [0, 180, 0] }],
  ['sample-beard', { file: 'beard.glb', scale: 1 }],
]);
