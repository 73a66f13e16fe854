import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { asList, ownMember } from '../../base/json';
import { textFilesOf } from '../../document/parameters/textFiles';
import { useOfShownProject } from '../../workbench/useShownProject';
import { collectReactions } from './collectReactions';
import type { ReactionEntry } from './reactionEntry';

const nothing: readonly ReactionEntry[] = [];

/** The open filter's reactions. Edits that can't concern them, such as moving a layer, cost nothing. */
export function useReactions(): readonly ReactionEntry[] {
  const manifest = useOfShownProject(
    useShallow((project) => {
      if (!project) return null;
      const { layers: _layers, lighting: _lighting, ...parts } = project.manifest;
      return parts;
    }),
  );
  const assets = useOfShownProject((project) => project?.assets);
  return useMemo(
    () =>
      manifest && assets
        ? collectReactions(manifest, { assets, files: textFilesOf(assets, 'script') })
        : nothing,
    [manifest, assets],
  );
}

/** How many reactions media layers have, which only their own settings show. */
export function useLayerReactionCount(): number {
  return useOfShownProject((project) =>
    asList(project?.manifest.layers).reduce<number>(
      (count, layer) => count + asList(ownMember(layer, 'triggers')).length,
      0,
    ),
  );
}
