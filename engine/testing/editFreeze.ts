import { buildKelvraPackage } from '../../document/package/buildPackage';
import { encryptKelvraPackage } from '../../document/package/kelvraCodec';
import { buildEncryptedProjectPackage } from '../../document/package/openProjectPackage';
import { useProjectStore } from '../../document/store/projectStore';
import { PreviewSession } from '../preview/previewSession';
import { usePreviewSource } from '../previewSource';
import { useEnginePreview } from '../useEnginePreview';

/** Runs a filter with so many bytes of textures in the preview; for benchmarks in the program's page. */
export async function startLargeFilter(byteCount: number): Promise<void> {
  const { createNewProject, addAsset } = useProjectStore.getState();
  createNewProject('Large');
  const data = new Uint8Array(byteCount);
  // Noise, as pictures don't compress.
  for (let at = 0; at < byteCount; at += 65_536) {
    crypto.getRandomValues(data.subarray(at, at + 65_536));
  }
  const file = { name: 'sky.png', originalPath: 'assets/sky.png' };
  addAsset({ id: 'sky', type: 'texture', ...file, data, metadata: {} });

  const session = new PreviewSession(buildEncryptedProjectPackage);
  session.canvas = document.createElement('canvas');
  document.body.append(session.canvas);
  session.open();
  usePreviewSource.getState().chooseBundled('sample-image');
  usePreviewSource.getState().setPlaying(true);
  await new Promise<void>((resolve, reject) => {
    session.view.subscribe(({ phase, error }) => {
      if (phase === 'running') resolve();
      if (phase === 'error') reject(new Error(error));
    });
  });
  await useEnginePreview.getState().reload?.();
}

/** The longest time in which the page could do nothing else while the preview took in an edit. */
export async function longestFreeze(): Promise<number> {
  let longest = 0;
  let before = performance.now();
  const beat = setInterval(() => {
    const now = performance.now();
    longest = Math.max(longest, now - before);
    before = now;
  }, 1);
  edit();
  await useEnginePreview.getState().reload?.();
  await new Promise((resolve) => setTimeout(resolve, 20));
  clearInterval(beat);
  return longest;
}

/** For the whole package, of which an edit takes over most. */
export async function packageTime(): Promise<number> {
  const { manifest, assets } = useProjectStore.getState().project!;
  const start = performance.now();
  await encryptKelvraPackage(buildKelvraPackage(manifest, assets));
  return performance.now() - start;
}

function edit(): void {
  const { project, updateManifest } = useProjectStore.getState();
  if (project) updateManifest({ ...project.manifest });
}
