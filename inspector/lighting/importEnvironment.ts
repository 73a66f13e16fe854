import { fileStem } from '../../base/paths';
import { getNativeBridge } from '../../bridge/engine/getNativeBridge';
import { hostBridge } from '../../bridge/hostBridge';
import type { ProjectAsset } from '../../document/projectRecord';
import { currentOpening, otherProjectOpen } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { nextPaint } from '../../ui/nextPaint';

/** Package paths of the two files that an environment is baked into. */
export interface EnvironmentFiles {
  readonly diffuse: string;
  readonly specular: string;
}

export interface ImportedEnvironment {
  readonly name: string;
  readonly files: EnvironmentFiles;
}

const longestName = 48;

const environmentNameOf = (fileName: string): string =>
  `hdr_${fileStem(fileName).replace(/[^\w-]/g, '_')}`.slice(0, longestName);

/** Not every engine can bake a picture; better known before the author chooses one. */
export async function canImportEnvironment(): Promise<boolean> {
  return (await getNativeBridge()?.reflectionAvailable()) ?? false;
}

/**
 * Lets the author pick a Radiance picture and has the engine bake it into two files of the project.
 * Null when the author cancels; throws with what to tell otherwise.
 */
export async function importEnvironment(onBaking: () => void): Promise<ImportedEnvironment | null> {
  const host = hostBridge();
  if (!host?.openFile) throw new Error('File import is only available in the desktop app.');
  const opening = currentOpening();
  const file = await host.openFile([{ name: 'Radiance HDR environment', extensions: ['hdr'] }]);
  if (!file) return null;
  const engine = getNativeBridge();
  if (!engine?.importHdr) {
    throw new Error('This engine build has no HDR import — rebuild the Studio engine.');
  }
  const name = environmentNameOf(file.fileName);
  onBaking();
  // The engine works on this very thread: what should be seen meanwhile must be drawn before.
  await nextPaint();
  const baked = await engine.importHdr(file.filePath, name);
  if (!baked.ok) throw new Error(baked.error || 'The HDR could not be baked.');
  const { diffuse, specular } = baked;
  if (!diffuse || !specular) {
    throw new Error(
      'The native engine baked the HDR but did not return package data. Rebuild the Studio dylib.',
    );
  }
  if (currentOpening() !== opening) throw new Error(otherProjectOpen);
  const stamp = Date.now().toString(36);
  return {
    name,
    files: {
      diffuse: addEnvironmentFile(name, stamp, 'diff', diffuse),
      specular: addEnvironmentFile(name, stamp, 'spec', specular),
    },
  };
}

function addEnvironmentFile(
  name: string,
  stamp: string,
  part: 'diff' | 'spec',
  data: Uint8Array,
): string {
  const fileName = `${name}-${stamp}_${part}.kelvraenv`;
  const asset = {
    id: `environment-${part}-${stamp}`,
    type: 'environment',
    name: fileName,
    originalPath: `environments/${fileName}`,
    data,
    metadata: { fileSize: data.length, mimeType: 'application/x-kelvra-environment' },
  } as const satisfies ProjectAsset;
  useProjectStore.getState().addAsset(asset);
  return asset.originalPath;
}
