/*
 * Removes what an id names, be it a project asset, a pass of the chain or a layer row. The id is
 * tried as an asset first, then as a layer's name if the chain has no such pass, and last as a
 * pass. Rows go through removeRow, which plans the removal and gives a reason instead when the row
 * must stay. The shared state is the open project in the store; the helpers read it afresh, so a
 * search made after a removal sees its effect.
 */
import { asList, asObject, type JsonObject } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { backgroundSegmentationPassId } from '../../../document/manifest/backdrop';
import { isGame } from '../../../document/manifest/gameType';
import { hairPassId } from '../../../document/manifest/hair';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import type { LayerSource, LayerStackRow } from '../../../document/stack/layerStackRow';
import { useProjectStore } from '../../../document/store/projectStore';
import { planLayerRemoval } from '../../../layers/planLayerRemoval';
import { withoutLayer } from '../../../layers/withoutLayer';
import { assetNameOf } from '../assetNames';
import {
  chainPassIds,
  layerAndAssetIds,
  openProject,
  projectAssetIdFor,
  whyAmbiguous,
} from '../openFilter';
import { idIn } from '../toolArguments';
import { findDependentRow } from './findDependentRow';
import { findNamedLayer, findPassHolder } from './findLayerRows';

export function removeLayer(args: JsonObject): AiToolResult {
  const given = idIn(args.assetId);
  const ambiguous = whyAmbiguous(given);
  if (ambiguous) return { error: ambiguous };
  const assetId = projectAssetIdFor(given);
  if (assetId !== undefined) return removeAsset(assetId);
  // The id may come with or without its prefix: "pass:glow" and "glow" both end as "glow", while a
  // bare "pass:" becomes empty and is kept from the pass removal by the next condition.
  const id = given.replace(/^pass:/, '');
  if (!chainPassIds().includes(id) || id === '') {
    const named = findNamedLayer(id);
    if (!named) return nothingToRemove(id);
    const blocked = removeRow(named);
    return blocked ? { error: blocked } : { ok: true, removed: id, passes: chainPassIds() };
  }
  if (id === hairPassId) {
    return {
      error:
        'That pass is generated from the hair setting — call set_hair with enabled:false to remove it, not remove_layer.',
    };
  }
  // This pass goes by clearing its setting in the store, not by removing a row.
  if (id === backgroundSegmentationPassId) {
    useProjectStore.getState().setBackgroundSegmentationConfig(null);
  } else {
    const row = findRow('pass', id) ?? findPassHolder(id);
    const blocked = row ? removeRow(row) : 'That pass belongs to another layer.';
    if (blocked) return { error: blocked };
  }
  return { ok: true, removedPass: id, passes: chainPassIds() };
}

/** Removes the file with the layers and tracks that need it; a font in use stays. */
function removeAsset(assetId: string): AiToolResult {
  // The assertions rely on removeLayer, which passes on an id that projectAssetIdFor has just
  // returned, with no await in between.
  const { manifest, assets } = openProject()!;
  const asset = assets.find(({ id }) => id === assetId)!;
  const key = assetNameOf(manifest, asset);
  const texts = asList(manifest.layers).map(asObject);
  // This test comes before any removal, so a refusal leaves the project as it was.
  const written = texts.filter(({ fontAsset }) => asset.type === 'font' && fontAsset === key);
  if (written.length > 0) {
    const ids = written.map(({ id }) => id).join(', ');
    return { error: `Text layers use that font and would show nothing without it: ${ids}.` };
  }
  const ownRow = findRow('asset', key);
  if (ownRow) removeRow(ownRow);
  else {
    let row = findDependentRow(asset, key);
    // removeRow gives undefined on success, so the loop searches again after each removal until no
    // dependent row is left. A blocked row ends it, because the unchanged project could give the
    // same row for ever.
    while (row && !removeRow(row)) row = findDependentRow(asset, key);
    useProjectStore.getState().removeAsset(assetId);
  }
  // Both values were read before the removal, so the type of the removed file is still known here.
  const isGameOver = asset.type === 'script' && isGame(manifest);
  return {
    ok: true,
    removed: assetId,
    passes: chainPassIds(),
    ...(isGameOver && { note: 'A game needs its script: call write_game before you export it.' }),
  };
}

function findRow(kind: LayerSource['kind'], ref: string): LayerStackRow | undefined {
  const { manifest, assets } = openProject()!;
  const rows = currentLayerStack(manifest, assets);
  return rows.find(({ source }) => source.kind === kind && source.ref === ref);
}

/** Removes the row as the Layers panel does; gives the reason when it must stay. */
function removeRow(row: LayerStackRow): string | undefined {
  const project = openProject()!;
  const plan = planLayerRemoval(row, project.manifest, project.assets);
  // An undefined result means that the row is gone, a string that nothing was changed.
  if (!plan.blocked) useProjectStore.getState().updateContents(withoutLayer(project, plan));
  return plan.blocked;
}

/**
 * A stale id is answered as a success with noop, so executeTool doesn't see it as a failure.
 */
function nothingToRemove(id: string): AiToolResult {
  const passes = chainPassIds();
  const layers = layerAndAssetIds();
  return {
    ok: true,
    noop: true,
    passes,
    layers,
    note: `Nothing with id "${id}" exists now — it was already removed, or the id is stale (add_face_shader / make_lut mint a NEW id every call, and removing a pass changes the list). Do NOT retry this id. Current shader passes: [${passes.join(', ') || 'none'}]. Current layers/assets: [${layers.join(', ') || 'none'}]. Target one of these, or stop if what you wanted gone is already gone.`,
  };
}
