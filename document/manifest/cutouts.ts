import { asList, asObject, stringOr } from '../../base/json';
import { glslIdentifiers } from '../../shader/header/glslText';
import { assetText } from '../parameters/textFiles';
import type { ProjectRecord } from '../projectRecord';
import { backgroundSegmentationPassId } from './backdrop';
import { isLayerShown, layerBlocks } from './layerBlocks';
import { mergeAtPointer } from './pointer';
import { findReferencedFile } from './projectFiles';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

/** What the engine cuts out for the layer of that name, and for every shader that reads it. */
const cutouts = [
  {
    flag: 'backgroundSegmentationRequired',
    layer: layerBlocks.backgroundSegmentation,
    names: [
      'personMask',
      'hasPersonMask',
      'historyMask',
      'segmentationMask',
      'u_previousSegmentationMask',
    ],
  },
  {
    flag: 'hairSegmentationRequired',
    layer: layerBlocks.hair,
    names: ['hairMask', 'hasHairMask', 'hairMatte'],
  },
] as const;

/** An edit that ends a cut-out for its own layer leaves it on for the shaders that read it. */
export function keepCutouts<Edited extends Contents>(before: Contents, after: Edited): Edited {
  const kept = cutouts.filter(
    ({ flag, names }) =>
      before.manifest.metadata?.[flag] === true &&
      after.manifest.metadata?.[flag] !== true &&
      isReadByShader(after, names),
  );
  return kept.length > 0 ? withFlags(after, kept, true) : after;
}

/** Ends the cut-outs whose last reader the edit has removed: they cost a model run every frame. */
export function endCutouts<Edited extends Contents>(before: Contents, after: Edited): Edited {
  const ended = cutouts.filter(
    ({ flag, layer, names }) =>
      after.manifest.metadata?.[flag] === true &&
      !isLayerShown(after.manifest, { ...layer, flags: [] }) &&
      isReadByShader(before, names) &&
      !isReadByShader(after, names),
  );
  return ended.length > 0 ? withFlags(after, ended, false) : after;
}

function withFlags<Edited extends Contents>(
  contents: Edited,
  changed: readonly { readonly flag: string }[],
  isOn: boolean,
): Edited {
  const flags = Object.fromEntries(changed.map(({ flag }) => [flag, isOn]));
  return { ...contents, manifest: mergeAtPointer(contents.manifest, '/metadata', flags) };
}

/** Hidden passes count: the author may show them again. The backdrop's own asks for itself. */
function isReadByShader({ manifest, assets }: Contents, names: readonly string[]): boolean {
  return asList(asObject(manifest.chain).passes)
    .map(asObject)
    .filter(({ id }) => id !== backgroundSegmentationPassId)
    .some(({ shader, shaderFile }) => {
      const file = findReferencedFile(assets, stringOr(shaderFile), 'shader');
      // The engine takes the text before the file.
      const used = glslIdentifiers(stringOr(shader) || (file ? assetText(file) : ''));
      return names.some((name) => used.has(name));
    });
}
