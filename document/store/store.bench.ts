/*
 * Times the edit of one layer in a manifest of 1,000, first as a bare merge and then through the
 * project store, each against copying a list of that length equally often. The second run works on
 * the shared store, so a project has to be created and given the large manifest before it starts.
 */
import { measure } from '../../scripts/benchHarness';
import type { FilterManifest } from '../filterManifest';
import { defaultManifest } from '../manifest/defaultManifest';
import { mergeAtPointer } from '../manifest/pointer';
import { useProjectStore } from './projectStore';

const repeats = 20_000;

const layers = Array.from({ length: 1000 }, (_, index) => ({
  id: `media_${index}`,
  type: 'media' as const,
  opacity: 1,
}));
const manifest: FilterManifest = { ...defaultManifest, layers };

/** What a drag of one layer's opacity does on every move. */
function edit(current: FilterManifest, step: number): FilterManifest {
  // Step 5,000 of 20,000 writes 0.25, so each step of a run sets a different value.
  return mergeAtPointer(current, '/layers/500', { opacity: step / repeats });
}

let copy: readonly unknown[] = layers;
function copyLayers(): void {
  for (let step = 0; step < repeats; step += 1) copy = [...copy];
}

await measure('Edit of one layer in 1,000 against one copy of the list', {
  ours: () => {
    let current = manifest;
    for (let step = 0; step < repeats; step += 1) current = edit(current, step);
  },
  bare: copyLayers,
  limit: 5,
});

const store = useProjectStore.getState();
store.createNewProject('Bench');
store.updateManifest(manifest);

await measure('The same edit through the project store', {
  ours: () => {
    for (let step = 0; step < repeats; step += 1) {
      // Read anew on each step: `store` is a snapshot of the state, good for its actions but not
      // for the current project.
      const current = useProjectStore.getState().project!.manifest;
      store.updateManifest(edit(current, step));
    }
  },
  bare: copyLayers,
});
