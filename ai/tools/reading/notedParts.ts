import { asObject, stringOr } from '../../../base/json';
import { withoutExtension } from '../../../base/paths';
import { playsSound } from '../../../document/manifest/audio';
import { isGame } from '../../../document/manifest/gameType';
import type { ProjectRecord } from '../../../document/projectRecord';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import { findRunningScript } from '../gameScript';

/** By the label of a part's note, up to the name in brackets: whether the filter has the part. */
const notedParts: ReadonlyMap<string, (project: ProjectRecord, name: string) => boolean> = new Map([
  [
    'game script',
    (project) => isGame(project.manifest) && findRunningScript(project) !== undefined,
  ],
  [
    'background shader',
    ({ manifest }) => asObject(manifest.metadata?.backgroundSegmentation).mode === 'custom',
  ],
  ['face mask', ({ manifest }) => asObject(manifest.metadata?.faceMask).shaderMode === 'shader'],
  [
    'face shader',
    ({ manifest, assets }, name) =>
      currentLayerStack(manifest, assets).some(
        ({ source, title }) => source.kind === 'pass' && title === name,
      ),
  ],
  // The file's name ends in the time at which it was made.
  ['LUT', hasFile((file) => stringOr(/^ai_lut_(.*)_/.exec(file)?.[1]))],
  ['texture', hasFile(withoutExtension)],
  ['audio trigger', ({ manifest }, name) => playsSound(manifest, name, 'triggers')],
  ['audio', ({ manifest }, name) => playsSound(manifest, name, 'tracks')],
]);

function hasFile(noteNameOf: (file: string) => string) {
  return ({ assets }: ProjectRecord, name: string) =>
    assets.some((asset) => noteNameOf(asset.name) === name);
}

/** An undo or a removal takes the part, not its note: a redo brings both back. */
export function isNotedPartThere(project: ProjectRecord, label: string): boolean {
  const [, kind = '', name = ''] = /^([^(]*?)(?: \((.*)\))?$/s.exec(label) ?? [];
  return notedParts.get(kind)?.(project, name) ?? true;
}
