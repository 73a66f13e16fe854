/*
 * Adds, blurs, rewords, shows and hides layers on behalf of the model. Each tool first makes sure
 * that a project is open, then reads the loosely typed arguments, and returns an error before it
 * edits when they lead nowhere. Text and visibility calls find their target through
 * `findLayerRows` and fall back to a project file when no row fits.
 */
import { asList, asObject, finiteOr, type JsonObject, stringOr } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { replaceBackdrop } from '../../../document/manifest/backdrop';
import { isGame } from '../../../document/manifest/gameType';
import { getAtPointer, mergeAtPointer } from '../../../document/manifest/pointer';
import { parseParamBinding, setLayerText } from '../../../document/manifest/textLayers';
import type { LayerStackRow } from '../../../document/stack/layerStackRow';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import {
  type Contents,
  isVisibilityToggleable,
  setVisibility,
  visibilityPlaces,
} from '../../../layers/visibility';
import { noProject, openProject, projectAssetIdFor, whyAmbiguous } from '../openFilter';
import { idIn } from '../toolArguments';
import { addBeautyLayer } from './beautyTools';
import { findLayerRows } from './findLayerRows';

/**
 * All three are radii in pixels.
 */
const usualBlur = 15;
const minBlur = 2;
const maxBlur = 40;

export function addLayer(args: JsonObject): AiToolResult {
  if (!openProject()) return noProject;
  const kind = idIn(args.kind);
  if (kind === 'beauty') {
    addBeautyLayer();
    return { ok: true, added: 'beauty' };
  }
  if (kind === 'bg-blur') {
    blurBackground(usualBlur);
    return { ok: true, added: 'bg-blur', blurPx: usualBlur };
  }
  return { error: `add_layer does not support "${kind}" in Tier 1 (only beauty, bg-blur).` };
}

export function setBackgroundBlur(args: JsonObject): AiToolResult {
  if (!openProject()) return noProject;
  // A missing `enabled` counts as off, so a call with only a strength removes the backdrop.
  if (!args.enabled) {
    useProjectStore.getState().setBackgroundSegmentationConfig(null);
    return { ok: true, enabled: false };
  }
  const strength = blurRadiusPx(args.strength);
  blurBackground(strength);
  return { ok: true, enabled: true, strength, unit: 'px (2..40, UI default 15)' };
}

/**
 * Both `addLayer` and `setBackgroundBlur` end here, so they write the same kind of backdrop and
 * differ only in the radius.
 */
function blurBackground(blurStrength: number): void {
  editManifest((manifest) =>
    replaceBackdrop(manifest, { enabled: true, mode: 'blur', blurStrength }),
  );
}

function blurRadiusPx(strength: unknown): number {
  const given = finiteOr(strength, 0);
  // Zero doesn't mean no blur: it gets the usual radius, as do negative and unreadable values.
  // Turning the blur off is the job of `enabled`.
  if (given <= 0) return usualBlur;
  // Models that know other scales send a share of the whole.
  const radius = given <= 1 ? minBlur + given * (maxBlur - minBlur) : given;
  // Rounding comes last, so the result is a whole number from 2 to 40: a share of 0.25 gives 11.5
  // and then 12.
  return Math.round(Math.min(maxBlur, Math.max(minBlur, radius)));
}

export function setOccluder({ debug, mesh }: JsonObject): AiToolResult {
  if (!openProject()) return noProject;
  // Spreading false adds nothing, so a value of the wrong kind is left out. A `debug` of false
  // still gets in, as its type is what is tested.
  const patch = {
    ...(typeof debug === 'boolean' && { depthMaskDebug: debug }),
    ...((mesh === 'head' || mesh === 'face') && { depthMaskMeshType: mesh }),
  };
  // Stops here so that a call without usable values makes no edit.
  if (Object.keys(patch).length === 0) return { error: 'Pass debug and/or mesh.' };
  editManifest((manifest) => mergeAtPointer(manifest, '/metadata', patch));
  return { ok: true, ...patch };
}

export function setText(args: JsonObject): AiToolResult {
  const project = openProject();
  if (!project) return noProject;
  const id = idIn(args.assetId);
  const text = idIn(args.text);
  // An id can lead to rows of other kinds, so only a text row backed by a manifest layer is
  // accepted.
  const row = findLayerRows(id).find(
    ({ kind, source }) => kind === 'text' && source.kind === 'layer',
  );
  if (row) return setWords(row, id, text);
  const file = project.assets.find((asset) => asset.id === projectAssetIdFor(id));
  // The tool also sets the text of a script or shader file. Other files, such as pictures, go on
  // to the error below.
  if (file?.type === 'script' || file?.type === 'shader') {
    useProjectStore.getState().setAssetText(file.id, text);
    return { ok: true, assetId: id, text };
  }
  const layers = asList(project.manifest.layers).map(asObject);
  const texts = layers.filter(({ type }) => type === 'text').map((layer) => stringOr(layer.id));
  return {
    error: `No text layer with id "${id}". Text layers: ${texts.join(', ') || '(none)'}.`,
  };
}

function setWords({ source }: LayerStackRow, id: string, text: string): AiToolResult {
  const { manifest } = openProject()!;
  const layerId = source.ref ?? id;
  const layer = asObject(getAtPointer(manifest, source.path));
  // A text of $PARAM(scoreText) gives the slot "scoreText", while plain words give undefined.
  const slot = parseParamBinding(stringOr(layer.text));
  // Only a game is refused. In a filter the edit goes ahead and replaces the binding, which the
  // note in the answer then reports.
  if (slot !== undefined && isGame(manifest)) {
    return {
      error: `Text layer "${layerId}" is driven by the game script (slot "${slot}"), which overwrites it every time it calls kelvra.render.setText("${slot}", …) / kelvra.ui.*. Change what the script writes with write_game instead — static words here would cut the layer off from the script.`,
    };
  }
  editManifest((current) => setLayerText(current, source.path, text));
  return {
    ok: true,
    layerId,
    text,
    ...(slot !== undefined && {
      note: `It was bound to the parameter "${slot}"; it now shows fixed words.`,
    }),
  };
}

export function setLayerVisibility(args: JsonObject): AiToolResult {
  const project = openProject();
  if (!project) return noProject;
  const id = idIn(args.assetId);
  const visible = Boolean(args.visible);
  const ambiguous = whyAmbiguous(id);
  // An ambiguous id is turned away before anything changes, as the file and the pass of that name
  // are different targets.
  if (ambiguous) return { error: ambiguous };
  const rows = findLayerRows(id).filter((row) => isVisibilityToggleable(row, project.manifest));
  const assetId = projectAssetIdFor(id);
  // A file without a layer is still a valid target, so only an id that finds neither is an error.
  if (rows.length === 0 && assetId === undefined) {
    return { error: `No layer found with id "${id}". Call read_state.` };
  }
  const { setAssetVisibility, updateContents } = useProjectStore.getState();
  if (assetId !== undefined) setAssetVisibility(assetId, visible);
  if (rows.length > 0) {
    // The rows are folded into one update, each starting from the contents that the row before it
    // left. The project is opened again because the one read at the top predates the change of the
    // asset's own visibility.
    updateContents(
      rows.reduce<Contents>(
        (contents, row) => setVisibility(row, contents, visible),
        openProject()!,
      ),
    );
  }
  return rows.length > 0
    ? { ok: true, id, visible, changed: rows.flatMap(visibilityPlaces) }
    : {
        ok: true,
        assetId: id,
        visible,
        note: 'This asset has no drawable layer of its own, so nothing on screen changed.',
      };
}
