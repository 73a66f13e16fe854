import type { LayerKindId } from '../../import/add-layer/layerKinds';
import { loadAppPart } from '../../workbench/appParts';
import { useShellUi } from '../../workbench/shellUi';
import starterGradeUrl from './starter_grade.cube?url';

interface Seed {
  /** What is added, as in "Add a layer". */
  readonly kind: LayerKindId;
  /** A file that ships with the program, in place of the author's. */
  readonly file?: { readonly fileName: string; readonly url: string };
  /** The layer only shows with all controls on. */
  readonly needsEverything?: boolean;
}

const seeds: ReadonlyMap<string, Seed> = new Map<string, Seed>([
  ['face', { kind: 'model-layer' }],
  ['colour', { kind: 'lut', file: { fileName: 'starter_grade.cube', url: starterGradeUrl } }],
  ['background', { kind: 'bg-blur' }],
  ['beauty', { kind: 'beauty' }],
  ['game', { kind: 'script', needsEverything: true }],
]);

/** Gives a new filter its first layer. Without one it is still a filter, so failures are only logged. */
export async function seedStartingPoint(startingPoint: string): Promise<void> {
  const seed = seeds.get(startingPoint);
  if (!seed) return;
  if (seed.needsEverything) useShellUi.getState().setMode('everything');
  try {
    const { runAddLayer } = await loadAppPart('AddLayer');
    const file = seed.file && {
      fileName: seed.file.fileName,
      data: await fetchShippedFile(seed.file.url),
    };
    await runAddLayer(seed.kind, file);
  } catch (error) {
    console.warn('[start-point] could not seed', startingPoint, error);
  }
}

async function fetchShippedFile(url: string): Promise<Uint8Array> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(String(response.status));
  return new Uint8Array(await response.arrayBuffer());
}
