import { stringOr } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { patchFaceMask } from '../../document/manifest/faceMask';
import { changeHair } from '../../document/manifest/hair';
import { withAssetText } from '../../document/parameters/textFiles';
import { useProjectStore } from '../../document/store/projectStore';
import { type EditedShader, faceMaskOf } from './editedShader';
import { patchPass } from './wiring';

/** Stores the text in the file, as one step to undo. */
export function saveShaderText(shader: EditedShader): void {
  const { assets, entry, text } = shader;
  const file = withAssetText(entry.asset, text.endsWith('\n') ? text : `${text}\n`);
  useProjectStore.getState().updateContents({
    manifest: withOwnCopies(shader),
    assets: assets.map((asset) => (asset === entry.asset ? file : asset)),
  });
}

/** The engine takes a text in the manifest before the file, so a copy there follows the file. */
function withOwnCopies(shader: EditedShader): FilterManifest {
  const { entry, manifest, text: fragmentShader } = shader;
  if (entry.attach === 'hair') return changeHair(manifest, { fragmentShader });
  if (entry.attach === 'mask') {
    return stringOr(faceMaskOf(manifest).fragmentShader).trim()
      ? patchFaceMask(manifest, { fragmentShader })
      : manifest;
  }
  return stringOr(entry.pass?.shader).trim()
    ? patchPass(shader, { shader: fragmentShader })
    : manifest;
}
