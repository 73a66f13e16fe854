import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { nonEmptyStringOr } from '../../../document/manifest/readers';
import type { ProjectRecord } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { findProjectAssetForKey } from '../../store/projectAssetLookup';
import { isTextLayer, listLayers } from './placedLayers';

/** From the texts' font assets to the family that each is registered as. */
export type FontFamilies = ReadonlyMap<string, string>;

const noFonts: FontFamilies = new Map();

/** The fonts of the text layers, each from when it has loaded. */
export function useLayerFonts(): FontFamilies {
  const [families, setFamilies] = useState(noFonts);
  const files = useProjectStore(useShallow(({ project }) => fontFiles(project)));

  useEffect(() => {
    const faces: FontFace[] = [];
    let isCurrent = true;
    setFamilies(noFonts);
    for (const [key, bytes] of files) {
      const family = `kelvra-layer-font-${key.replace(/[^\w-]/g, '_')}`;
      const face = new FontFace(family, bytes as BufferSource);
      face.load().then(
        () => {
          if (!isCurrent) return;
          document.fonts.add(face);
          faces.push(face);
          setFamilies((known) => new Map(known).set(key, family));
        },
        // The text keeps the default face.
        () => {},
      );
    }
    return () => {
      isCurrent = false;
      for (const face of faces) document.fonts.delete(face);
    };
  }, [files]);

  return families;
}

function fontFiles(project: ProjectRecord | null): ReadonlyMap<string, Uint8Array> {
  const files = new Map<string, Uint8Array>();
  if (!project) return files;
  const { manifest, assets } = project;
  for (const layer of listLayers(manifest.layers)) {
    const key = isTextLayer(layer) && nonEmptyStringOr(layer.fontAsset, undefined);
    if (!key || files.has(key)) continue;
    const bytes = findProjectAssetForKey(key, manifest, assets)?.data;
    if (bytes) files.set(key, bytes);
  }
  return files;
}
