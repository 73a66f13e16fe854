/*
 * Logs once what the page's context offers, then the process's memory every two seconds, marking
 * notable growth.
 */
import type { EngineRuntime } from './engineRuntime';

const intervalMs = 2000;
const notableGrowthMiB = 100;

/** Writes the process's memory to the console for the life of the page. */
export function startMemoryLog(runtime: EngineRuntime): void {
  try {
    const hasSubtle = Boolean(globalThis.crypto?.subtle);
    console.info(
      `[native-mem] secureContext=${globalThis.isSecureContext} subtle=${hasSubtle} protocol=${location.protocol}`,
    );
  } catch (error) {
    console.warn('[native-mem] context probe failed:', error);
  }
  let mark = 0;
  setInterval(() => {
    const memory = runtime.readMemory();
    if (!memory) return;
    const { rssMiB, heapMiB, externalMiB, arrayBuffersMiB } = memory;
    const [rss, heap, ext, buffers] = [rssMiB, heapMiB, externalMiB, arrayBuffersMiB].map(
      Math.round,
    );
    // The mark rises only with a flagged reading and doesn't fall again. After a flag at 250 MiB
    // the next comes above 350, so slow growth is caught as well. The first reading is flagged if
    // it is above 100.
    const hasGrown = rssMiB > mark + notableGrowthMiB;
    if (hasGrown) mark = rssMiB;
    console.info(
      `[native-mem] rssMB=${rss} heapMB=${heap} extMB=${ext} abMB=${buffers}${hasGrown ? '  <== GREW' : ''}`,
    );
  }, intervalMs);
}
