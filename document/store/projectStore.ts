/*
 * Holds the open project, the selected asset and the unsaved mark, and offers the actions that
 * change them. Edits run through `edit` into `commit`, which tidies the new record, notes the old
 * one in the history and then replaces the state; a few actions that also move the selection call
 * `commit` themselves. Opening a project, undo and redo, and the settling actions set the state
 * directly, so they record nothing. The history lives beside the state and is shared by the whole
 * module.
 */
import { create } from 'zustand';
import { asObject, isObject, type JsonObject, stringOr } from '../../base/json';
import type { ChainPass, FaceMaskBlock, FilterManifest, GameBlock } from '../filterManifest';
import { setGameWorldByFile, setHeadAnchorByFile } from '../manifest/anchors';
import { withAssetShown, withPlayingModelsShown } from '../manifest/assetVisibility';
import { type BackgroundSegmentationConfig, setBackdrop } from '../manifest/backdrop';
import { setCustomPass } from '../manifest/chainPasses';
import { keepCutouts } from '../manifest/cutouts';
import { defaultManifest, withProjectName } from '../manifest/defaultManifest';
import { withEntryKeys } from '../manifest/entryKeys';
import { patchFaceMask } from '../manifest/faceMask';
import { withManifestType } from '../manifest/gameType';
import { type HairConfig, setHair } from '../manifest/hair';
import { normaliseLutAsset, normaliseProjectLuts } from '../manifest/lutPasses';
import { copyPhysics } from '../manifest/physics';
import { mergeAtPointer } from '../manifest/pointer';
import { withAssetText } from '../parameters/textFiles';
import type {
  AssetAnimationConfig,
  AssetAnimationState,
  AssetTransform,
  EditableContents,
  PhysicsConfig,
  ProjectAsset,
  ProjectRecord,
  SpringBoneConfig,
} from '../projectRecord';
import { withDuplicate } from './duplicateAsset';
import { ProjectHistory } from './projectHistory';
import { withoutAsset } from './removeAsset';
import { renameShader, type ShaderFileName } from './renameShaderFile';

/** What `loadProject` takes: records from files may lack an id. */
export type LoadedProject = Omit<ProjectRecord, 'id'> & { readonly id?: string };

/**
 * With no project open, `project` is null and edits have no effect.
 */
export interface ProjectState {
  readonly project: ProjectRecord | null;
  readonly selectedAssetId: string | null;
  /** Unsaved changes exist. */
  readonly isDirty: boolean;
}

/** Every action that finds no project, or no asset of the given id, leaves all as it is. */
export interface ProjectActions {
  createNewProject(name: string): void;
  /**
   * Forgets the undo history and the selection, as does every way of opening or closing a project.
   */
  loadProject(record: LoadedProject): void;
  clearProject(): void;
  /** Called by saves, so it leaves the project clean. */
  renameProject(name: string): void;
  setDirty(isDirty: boolean): void;

  /**
   * Always counts as an edit, even when the manifest says the same; callers that may have nothing
   * to change compare first.
   */
  updateManifest(manifest: FilterManifest): void;
  /** For what follows from the project by itself: no edit of its author, and no undo step. */
  settleManifest(manifest: FilterManifest): void;
  /**
   * Like `settleManifest`, it neither dirties the project nor moves its modified time.
   */
  settleAssets(assets: readonly ProjectAsset[]): void;
  /** For edits that change several parts at once. */
  updateContents(contents: EditableContents): void;
  setManifestType(type: string): void;
  renameLayer(layerId: string, name: string): void;
  /**
   * Null takes the custom pass out.
   */
  setCustomShaderPass(pass: ChainPass | null): void;
  setBackgroundSegmentationConfig(config: BackgroundSegmentationConfig | null): void;
  setHairConfig(config: HairConfig | null): void;
  setFaceMaskConfig(config: FaceMaskBlock | null): void;
  patchFaceMaskConfig(patch: Partial<FaceMaskBlock>): void;
  /**
   * Does nothing while the manifest has no game block; `setManifestType` brings one.
   */
  setGameConfig(patch: Partial<GameBlock>): void;
  setGameUiConfig(patch: Readonly<Record<string, string>>): void;

  selectAsset(id: string | null): void;
  /** Writes no manifest entry: that is `addManifestAssetEntry`. */
  addAsset(asset: ProjectAsset): void;
  /** Gives the id of the copy. */
  duplicateAsset(id: string): string | null;
  removeAsset(id: string): void;
  renameShaderFile(id: string, fileName: string): ShaderFileName;
  setAssetText(id: string, text: string): void;
  setAssetVisibility(id: string, visible: boolean): void;
  /**
   * Works once per asset, and only while its `autoRecenter` is set.
   */
  bakeAssetCenterOffset(id: string, offset: ProjectAsset['centerOffset']): void;
  setAssetTransform(id: string, patch: Partial<AssetTransform>): void;
  /**
   * Doesn't mark the project as changed, but undo does take it back.
   */
  setAssetAnimationState(id: string, patch: Partial<AssetAnimationState>): void;
  setAssetAnimationConfig(id: string, patch: Partial<AssetAnimationConfig>): void;
  setAssetSpringBoneConfig(id: string, config: SpringBoneConfig | null): void;
  setAssetPhysicsConfig(id: string, config: PhysicsConfig | null): void;
  setAssetGameWorld(id: string, isInWorld: boolean): void;
  setAssetHeadAnchor(id: string, anchor: JsonObject | null): void;

  undo(): void;
  redo(): void;
  canUndo(): boolean;
  canRedo(): boolean;
}

/**
 * Fills what neither the asset nor the patch gives. A patch with just a position, on an asset
 * without a transform, ends up with no rotation and a scale of 1.
 */
const newTransform: AssetTransform = { position: [0, 0, 0], rotation: [0, 0, 0], scale: [1, 1, 1] };

const newAnimationState: AssetAnimationState = {
  selectedClipIndex: 0,
  isPlaying: false,
  currentTime: 0,
  playbackSpeed: 1,
  loop: true,
};

/**
 * An empty trigger and type, so that a patch of the speed alone still gives a whole config.
 */
const newAnimationConfig: AssetAnimationConfig = {
  trigger: '',
  type: '',
  loop: true,
  playbackSpeed: 1,
};

const maxLayerNameLength = 80;

/** For changes that a save may do without: playback in the editor, a centring offset. */
const unmarked = { stamps: false, dirties: false };

/**
 * Outside the state, so a change here notifies nobody by itself. Subscribers learn of it from the
 * state change that follows.
 */
const history = new ProjectHistory();

/** What the undo history holds, for the importer's log. */
export const undoHistoryStats = () => history.stats();

/** Keeps what was done so far apart from the edits to come, which undo would merge otherwise. */
export const endUndoStep = () => history.endStep();
/** For an edit in several parts with a wait between them; `endUndoStep` must follow. */
export const continueUndoStep = () => history.continueStep();

/** The open project. Edits never change a record in place: they install a new one. */
export const useProjectStore = create<ProjectState & ProjectActions>()((set, get) => {
  // Set while undo or redo installs a record. Subscribers run within `set`, and an edit that one
  // of them makes in answer would otherwise be recorded as a step and empty the redo list.
  let isRestoring = false;

  // The one way for edits into the state. Without a project in the change, or with none open, the
  // present one stays and only the other members are applied.
  const commit = ({ project, ...others }: Partial<ProjectState>) => {
    const before = get().project;
    // Runs on each edit, so callers may hand over records without caring for entry keys or
    // cutouts. Both helpers may give a record other than the one passed in, hence the comparison
    // below is made with their result.
    const after = project && before ? withEntryKeys(keepCutouts(before, project)) : before;
    // Noted first, so that subscribers already find the right answers to canUndo and canRedo.
    if (before && after && after !== before && !isRestoring) history.record(before);
    // Replacing the state costs a tenth of having the store merge it, which a drag does feel.
    set({ ...get(), ...others, project: after }, true);
  };

  /** Opens another project, or none: there is no way back over this. */
  const install = (project: ProjectRecord | null) => {
    // Cleared before the state changes, so that subscribers don't find steps of the project that
    // was just closed.
    history.clear();
    set({ project, selectedAssetId: null, isDirty: false });
  };

  // Takes undefined when there is no step left, and then changes nothing.
  const restore = (project: ProjectRecord | undefined) => {
    if (!project) return;
    isRestoring = true;
    // A subscriber that throws would otherwise leave the flag set, and no later edit could be
    // undone.
    try {
      // Past `commit`, so the very record from the history comes back, with its old modified time.
      // It counts as dirty because the saved state may be another one.
      set({ project, isDirty: true });
    } finally {
      isRestoring = false;
    }
  };

  /** Commits the members that the change gives; nothing when it gives none. */
  const edit = (
    change: (project: ProjectRecord) => Partial<ProjectRecord> | undefined,
    { stamps = true, dirties = true } = {},
  ) => {
    // Null without a project and undefined without a change both end here, before anything is
    // stamped or recorded.
    const { project, isDirty } = get();
    const changes = project && change(project);
    if (!changes) return;
    const modified = stamps ? Date.now() : project.modified;
    // The time comes after the changes and wins over one they bring along. Dirty is only ever
    // added: an edit that doesn't dirty leaves earlier unsaved changes marked.
    commit({ project: { ...project, ...changes, modified }, isDirty: isDirty || dirties });
  };

  // Helpers show that they had nothing to do by giving undefined or the same manifest. The test is
  // by identity, so an equal copy is still a step.
  const editManifest = (change: (manifest: FilterManifest) => FilterManifest | undefined) =>
    edit((project) => {
      const manifest = change(project.manifest);
      return manifest && manifest !== project.manifest ? { manifest } : undefined;
    });

  // Reads the state at the moment of the call, so an action must look again after it has committed
  // something.
  const findAsset = (id: string) => get().project?.assets.find((asset) => asset.id === id);

  const editAsset = (
    id: string,
    change: (asset: ProjectAsset) => ProjectAsset,
    marks?: { stamps?: boolean; dirties?: boolean },
  ) =>
    edit((project) => {
      // For an unknown id the index is -1, which reads as undefined and ends the edit. Passed on
      // to `with`, it would count from the end and replace the last asset.
      const index = project.assets.findIndex((asset) => asset.id === id);
      const asset = project.assets[index];
      // A new list with one asset replaced; the others stay the same objects, which the history
      // relies on when it counts bytes.
      return asset && { assets: project.assets.with(index, change(asset)) };
    }, marks);

  return {
    project: null,
    selectedAssetId: null,
    isDirty: false,

    createNewProject: (name) => {
      const now = Date.now();
      // The default manifest is cloned, so that no project shares its parts with the module's
      // constant.
      install({
        version: '1.0',
        id: crypto.randomUUID(),
        name,
        created: now,
        modified: now,
        manifest: withProjectName(structuredClone(defaultManifest), name),
        assets: [],
      });
    },

    loadProject: (record) => {
      // An empty type is treated like none. The given record is left alone; the type goes into a
      // copy.
      const manifest = stringOr(record.manifest.type)
        ? record.manifest
        : { ...record.manifest, type: 'effect' };
      // An empty id is replaced, too, not just an absent one.
      const id = record.id || crypto.randomUUID();
      // `install` goes past `commit`, so the entry keys have to be put in order here.
      const project = withEntryKeys(normaliseProjectLuts({ ...record, id, manifest }));
      install(withPlayingModelsShown(project));
    },

    clearProject: () => install(null),

    // The same name makes no step. Another one is recorded for undo like any edit, though the
    // project stays clean.
    renameProject: (name) =>
      edit(
        (project) =>
          project.name === name
            ? undefined
            : { name, manifest: withProjectName(project.manifest, name) },
        unmarked,
      ),

    setDirty: (isDirty) => set({ isDirty }),

    updateManifest: (manifest) => edit(() => ({ manifest })),

    // Commits directly, since the selection has to change together with the assets: subscribers
    // must not see a selected id that has just gone.
    updateContents: (contents) => {
      const { project, selectedAssetId } = get();
      if (!project) return;
      // Parts that the contents don't give come from the open project.
      const { manifest, assets, faceMaskDoc } = { ...project, ...contents };
      const isSelectionLeft = assets.some(({ id }) => id === selectedAssetId);
      commit({
        project: { ...project, manifest, assets, faceMaskDoc, modified: Date.now() },
        selectedAssetId: isSelectionLeft ? selectedAssetId : null,
        isDirty: true,
      });
    },

    // Set directly, so no step is recorded and the mark and the time stay. The next edit takes the
    // settled state as the one to return to.
    settleManifest: (manifest) => {
      const { project } = get();
      if (project) set({ project: { ...project, manifest } });
    },

    settleAssets: (assets) => {
      const { project } = get();
      if (project) set({ project: { ...project, assets } });
    },

    setManifestType: (type) => editManifest((manifest) => withManifestType(manifest, type)),

    renameLayer: (layerId, name) =>
      editManifest((manifest) => {
        // Trimmed before it is cut, so leading blanks don't use up the 80 characters.
        const title = name.trim().slice(0, maxLayerNameLength);
        if (layerId === 'camera' || title === '') return undefined;
        // The names of the other layers are carried over; something that isn't an object counts as
        // no names yet.
        const studioLayerNames = {
          ...asObject(manifest.metadata?.studioLayerNames),
          [layerId]: title,
        };
        return mergeAtPointer(manifest, '/metadata', { studioLayerNames });
      }),

    setCustomShaderPass: (pass) => editManifest((manifest) => setCustomPass(manifest, pass)),

    setBackgroundSegmentationConfig: (config) =>
      editManifest((manifest) => setBackdrop(manifest, config)),

    setHairConfig: (config) => editManifest((manifest) => setHair(manifest, config)),

    setFaceMaskConfig: (config) =>
      editManifest((manifest) =>
        mergeAtPointer(manifest, '/metadata', { faceMask: config ?? undefined }),
      ),

    patchFaceMaskConfig: (patch) => editManifest((manifest) => patchFaceMask(manifest, patch)),

    setGameConfig: (patch) =>
      editManifest((manifest) =>
        isObject(manifest.game) ? mergeAtPointer(manifest, '/game', patch) : undefined,
      ),

    setGameUiConfig: (patch) =>
      editManifest((manifest) =>
        isObject(manifest.game) ? mergeAtPointer(manifest, '/game/ui', patch) : undefined,
      ),

    // Neither an edit nor a step, and the id isn't checked against the assets.
    selectAsset: (selectedAssetId) => set({ selectedAssetId }),

    addAsset: (asset) => edit(({ assets }) => ({ assets: [...assets, normaliseLutAsset(asset)] })),

    duplicateAsset: (id) => {
      const { project } = get();
      const asset = findAsset(id);
      if (!project || !asset) return null;
      // Worked out before the edit, because the caller needs the id of the copy. Nothing can come
      // between the two, as both run in one go.
      const duplicate = withDuplicate(project, asset);
      edit(() => duplicate.project);
      return duplicate.id;
    },

    removeAsset: (id) => {
      const { project, selectedAssetId } = get();
      const asset = findAsset(id);
      if (!project || !asset) return;
      // Takes the asset and clears its selection in one change; another selected asset stays
      // selected.
      commit({
        project: { ...withoutAsset(project, id), modified: Date.now() },
        selectedAssetId: selectedAssetId === id ? null : selectedAssetId,
        isDirty: true,
      });
    },

    renameShaderFile: (id, fileName) => {
      const { project } = get();
      // Handles a closed project and an unknown id itself, so that the caller gets a reason
      // instead of silence. After a refusal there is no project to commit.
      const renamed = renameShader(project, findAsset(id), fileName);
      edit(() => renamed.project);
      return renamed.answer;
    },

    setAssetText: (id, text) => editAsset(id, (asset) => withAssetText(asset, text)),

    // Works on the whole project, as hiding a model changes its manifest entry along with the
    // asset, and both must be one step.
    setAssetVisibility: (id, visible) =>
      edit((project) => {
        const asset = findAsset(id);
        return asset && withAssetShown(project, asset, visible);
      }),

    bakeAssetCenterOffset: (id, centerOffset) => {
      // The flag is cleared with the first offset, so a later call, such as from loading the model
      // again, can't move the asset once more.
      if (!findAsset(id)?.autoRecenter) return;
      editAsset(id, (asset) => ({ ...asset, centerOffset, autoRecenter: false }), unmarked);
    },

    // Later spreads win: defaults, then the asset's own values, then the patch. Position, rotation
    // and scale are each replaced whole, not by axis.
    setAssetTransform: (id, patch) =>
      editAsset(id, (asset) => ({
        ...asset,
        transform: { ...newTransform, ...asset.transform, ...patch },
      })),

    // Not marked, so that playing or scrubbing a clip doesn't ask for a save. It still passes
    // through `commit`, where changes in quick succession merge into one step.
    setAssetAnimationState: (id, patch) =>
      editAsset(
        id,
        (asset) => ({
          ...asset,
          animationState: { ...newAnimationState, ...asset.animationState, ...patch },
        }),
        unmarked,
      ),

    setAssetAnimationConfig: (id, patch) =>
      editAsset(id, (asset) => ({
        ...asset,
        animationConfig: { ...newAnimationConfig, ...asset.animationConfig, ...patch },
      })),

    // A config without chains is stored as none. The change dirties the project but leaves its
    // modified time.
    setAssetSpringBoneConfig: (id, config) =>
      editAsset(
        id,
        (asset) => ({ ...asset, springBoneConfig: config?.chains?.length ? config : undefined }),
        { stamps: false },
      ),

    setAssetPhysicsConfig: (id, config) =>
      editAsset(id, (asset) => ({
        ...asset,
        physicsConfig: config ? copyPhysics(config) : undefined,
      })),

    // The asset only serves to find its manifest entry; the asset record itself stays as it is.
    // With an unknown id the change gives undefined and nothing is recorded.
    setAssetGameWorld: (id, isInWorld) => {
      const asset = findAsset(id);
      editManifest((manifest) => asset && setGameWorldByFile(manifest, asset, isInWorld));
    },

    setAssetHeadAnchor: (id, anchor) => {
      const asset = findAsset(id);
      editManifest((manifest) => asset && setHeadAnchorByFile(manifest, asset, anchor));
    },

    // The present record goes along, because the history puts it on the redo list in exchange for
    // the one it gives back.
    undo: () => {
      const { project } = get();
      if (project) restore(history.undo(project));
    },

    redo: () => {
      const { project } = get();
      if (project) restore(history.redo(project));
    },

    // Functions rather than state members: a selector has to call them, as the functions
    // themselves stay the same from state to state.
    canUndo: () => history.canUndo,
    canRedo: () => history.canRedo,
  };
});
