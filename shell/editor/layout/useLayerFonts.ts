import { useEffect, useState } from 'react';
import { nonEmptyStringOr } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { findProjectFile } from '../../../document/manifest/projectFiles';
import { useProjectStore } from '../../../document/store/projectStore';
import { isTextLayer, listLayers } from './placedLayers';

/** From the texts' font assets to the family that each is registered as. */
export type FontFamilies = ReadonlyMap<string, string>;

const noFonts: FontFamilies = new Map();

/** The fonts of the text layers, each from when it has loaded. */
export function useLayerFonts(): FontFamilies {
  const [families, setFamilies] = useState(noFonts);
  const assets = useProjectStore(({ project }) => project?.assets);
  const entries = useProjectStore(({ project }) => project?.manifest.assets);
  // As one text, so that nothing happens here while layers only move.
  const keyList = useProjectStore(({ project }) => fontKeys(project?.manifest.layers));

  useEffect(() => {
    const keys: readonly string[] = JSON.parse(keyList);
    const faces: FontFace[] = [];
    let isCurrent = true;
    setFamilies(noFonts);
    for (const key of keys) {
      const bytes = findProjectFile({ assets: entries }, assets ?? [], key)?.data;
      if (!bytes) continue;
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
  }, [keyList, entries, assets]);

  return families;
}

function fontKeys(layers: FilterManifest['layers']): string {
  const keys = new Set<string>();
  for (const layer of listLayers(layers)) {
    const key = isTextLayer(layer) && nonEmptyStringOr(layer.fontAsset, undefined);
    if (key) keys.add(key);
  }
  return JSON.stringify([...keys].sort());
}
