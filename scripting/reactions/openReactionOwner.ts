/*
 * Brings the user to the place where a reaction is set. A script opens in the code tab at its
 * line, while layers and passes are selected in the layers tab with their settings unfolded. For a
 * model, the matching project asset is also selected in both the project and the viewport store.
 * The project is read from the store at the time of the call, so a reaction just added must be
 * saved first.
 */
import { asObject, ownMember, stringOr } from '../../base/json';
import { parsePointer } from '../../document/manifest/pointer';
import { findProjectFile, findReferencedFile } from '../../document/manifest/projectFiles';
import type { ProjectRecord } from '../../document/projectRecord';
import { buildLayerStack } from '../../document/stack/layerStack';
import { useProjectStore } from '../../document/store/projectStore';
import { useViewportStore } from '../../scene/viewport/viewportStore';
import { type ShellSelection, useShellUi } from '../../workbench/shellUi';
import { useScriptEditorRequest } from '../editor/scriptEditorRequest';
import type { ReactionOwner } from './reactionEntry';

/** Shows the place where a reaction is set. False when there is nothing to open. */
export function openReactionOwner(owner: ReactionOwner, name: string): boolean {
  const { project } = useProjectStore.getState();
  if (!project) return false;
  switch (owner.route) {
    case 'builtIn':
      return false;
    case 'script':
      return openScript(owner, project);
    case 'layer':
    case 'pass':
      return openLayer(owner, name, project);
  }
}

function openScript({ ref, file = '', line }: ReactionOwner, { assets }: ProjectRecord): boolean {
  const scripts = assets.filter(({ type }) => type === 'script');
  // The asset id is tried first, and the path in the package serves when no script has that id.
  const script =
    scripts.find(({ id }) => id === ref) ?? findReferencedFile(scripts, file, 'script');
  if (!script) return false;
  useShellUi.getState().setTab('code');
  useScriptEditorRequest.getState().openEditor(script.id, line);
  return true;
}

function openLayer(owner: ReactionOwner, name: string, project: ProjectRecord): boolean {
  const { layerRowId, ref = '' } = owner;
  if (!layerRowId) return false;
  const { select, setTab, setPanelOverlayOpen } = useShellUi.getState();
  const isModel = layerRowId.startsWith('asset:');
  // If no row holds the path, the owner's own row id is used, which may be ambiguous when layers
  // share an id.
  select({
    id: rowHolding(owner, project) ?? layerRowId,
    name,
    kind: isModel ? 'object' : owner.route === 'pass' ? 'shader' : 'video',
    anchor: isModel ? modelAnchor(project, ref) : 'none',
    technicalName: ref,
    material: materialOf(owner),
    detail: owner.path,
  });
  setTab('layers');
  // In a narrow window the settings are folded away.
  setPanelOverlayOpen(true);
  const model = isModel && findProjectFile(project.manifest, project.assets, ref);
  // The key may lead to no file or to one that isn't a model. The row stays selected then, and the
  // function still returns true.
  if (model && model.type === 'model') {
    useProjectStore.getState().selectAsset(model.id);
    useViewportStore.getState().setSelectedModelAssetId(model.id);
  }
  return true;
}

/** Layers may share an id, and only the row's place tells them apart. */
function rowHolding({ path }: ReactionOwner, { manifest, assets }: ProjectRecord) {
  const rows = buildLayerStack(manifest, assets);
  // The closing slash keeps "/layers/1" from matching "/layers/10/triggers/0". It also means that
  // a path equal to the row's own finds nothing here.
  return rows.find(
    ({ source }) =>
      ['pass', 'layer', 'asset'].includes(source.kind) && path.startsWith(`${source.path}/`),
  )?.id;
}

function modelAnchor({ manifest }: ProjectRecord, key: string): ShellSelection['anchor'] {
  return asObject(ownMember(manifest.assets, key)).handAnchor ? 'hand' : 'face';
}

/** An asset may itself be called "material", so only its place in the path tells. */
function materialOf({ path }: ReactionOwner): string | undefined {
  const [, , block, rule, setting] = parsePointer(path);
  return block === 'material' && setting === 'dissolve' ? stringOr(rule, undefined) : undefined;
}
