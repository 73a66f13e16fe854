/*
 * Finds the first layer in the open project's stack that relies on a given file. The type of the
 * file decides what is compared: the resolved file for a shader, the inputs of a pass for a colour
 * table, and asset keys for the rest. A project has to be open, and the result is undefined when
 * no layer matches.
 */
import { asObject, stringOr } from '../../../base/json';
import type { ChainPass } from '../../../document/filterManifest';
import { getAtPointer } from '../../../document/manifest/pointer';
import {
  findEntryKeyByFileName,
  findReferencedFile,
  resolveAssetKey,
  resolveSequenceKey,
} from '../../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import type { LayerStackRow } from '../../../document/stack/layerStackRow';
import { passInputSources } from '../../../document/stack/passInputSources';
import { openProject } from '../openFilter';

/** A layer that runs the shader, grades by the colour table or shows the picture. */
export function findDependentRow(asset: ProjectAsset, key: string): LayerStackRow | undefined {
  const { manifest, assets } = openProject()!;
  return currentLayerStack(manifest, assets).find(({ source }) => {
    const construct = asObject(getAtPointer(manifest, source.path));
    if (asset.type === 'shader') {
      const path = stringOr(construct.shaderFile) || stringOr(construct.fragmentShaderFile);
      // A layer without a shader file gives an empty path, which must not be looked up as a name.
      return path !== '' && findReferencedFile(assets, path, 'shader') === asset;
    }
    if (asset.type === 'lut')
      return passInputSources(construct as unknown as ChainPass).includes(key);
    const { shaderMode, textureFile, backgroundImage, backgroundSequence } = construct;
    // A test that doesn't apply leaves false here, which can't equal the key.
    const keys = [
      construct.type === 'media' && resolveAssetKey(manifest, stringOr(construct.source)),
      // A mask that is a shader only keeps the paint it had before.
      shaderMode !== 'shader' && findEntryKeyByFileName(manifest.assets, stringOr(textureFile)),
      resolveAssetKey(manifest, stringOr(backgroundImage)),
      resolveSequenceKey(manifest, stringOr(backgroundSequence)),
    ];
    return keys.includes(key);
  });
}
