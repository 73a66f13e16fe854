/*
 * Adds the layers that need no file to begin with. Most functions change the manifest of the open
 * project, confirm with a toast and return the id of the row to select; hair goes through a setter
 * of the store instead. Settings under metadata have fixed row ids, since a filter holds one of
 * each, while media layers and text groups get an id of their own. All of it runs synchronously
 * and expects an open project.
 */
import { asObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { replaceBackdrop } from '../../document/manifest/backdrop';
import { patchFaceMask } from '../../document/manifest/faceMask';
import { merge, mergeAtPointer } from '../../document/manifest/pointer';
import { addParameter } from '../../document/parameters/editParameters';
import { uniqueParameterName } from '../../document/parameters/parameterDeclaration';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import { useShellUi } from '../../workbench/shellUi';
import { backdropRowId } from './importedLayers';
import { addMediaLayer } from './mediaLayer';
import { addTextGroup } from './textLayers';

/**
 * The assertion holds only while a project is open; without one, this throws.
 */
const openManifest = () => useProjectStore.getState().project!.manifest;

const patchMetadata = (patch: object) =>
  editManifest((manifest) => mergeAtPointer(manifest, '/metadata', patch));

/** Each adds its layer to the open filter and gives the id of the layer's row. */
export function addBackgroundBlur(): string {
  editManifest((manifest) =>
    replaceBackdrop(manifest, { enabled: true, mode: 'blur', blurStrength: 15 }),
  );
  toast.success('Added a background blur', 'Adjust the strength in the layer settings.');
  return backdropRowId;
}

export function addMedia(): string {
  const { id, manifest } = addMediaLayer(openManifest());
  // The new manifest was made from the open one just above, with no await between, so replacing
  // the whole manifest loses no other edit.
  editManifest(() => manifest);
  // Opens the view in which the new box can be placed, as the toast suggests.
  useShellUi.getState().setStageView('layout');
  toast.success(
    'Added a media layer',
    'Choose its picture or clip in the inspector, then place it in Layout.',
  );
  return `layer:${id}`;
}

export function addGroupOfTexts(): string {
  const { key, manifest } = addTextGroup(openManifest());
  editManifest(() => manifest);
  toast.success(
    'Added a text layer',
    'Add as many text objects to it as you need in the layer settings.',
  );
  return `group:${key}`;
}

export function addModelLayer(): string {
  // A flag is all there is to an empty model layer, so adding it again changes nothing and leads
  // to the same row.
  patchMetadata({ modelLayer: true });
  toast.success(
    'Added a 3D model layer',
    'Use + on the layer to put a model, face mask or hand surface in it.',
  );
  return 'models';
}

export function addFaceMask(): string {
  const { project, updateContents } = useProjectStore.getState();
  const { manifest, assets } = project!;
  // Both paths below switch the mask on with this patch; they differ only in what happens to the
  // paint.
  const withMask = (before: FilterManifest) => patchFaceMask(before, { enabled: true });
  // A mask that exists, even a disabled one, is only patched, and its paint is not touched.
  if (manifest.metadata?.faceMask) editManifest(withMask);
  // Without a mask, paint in the project is left over from one that was removed.
  else updateContents({ manifest: withMask(manifest), assets, faceMaskDoc: undefined });
  toast.success('Added a face mask', 'Select it and use Edit mask to paint on the face.');
  return 'meta:faceMask';
}

export function addHandSurface(): string {
  const look = { enabled: true, blendMode: 'multiply', opacity: 1 };
  // Hand tracking and hand UVs are requested in the same edit as the surface, so that one is not
  // set without the others. The look is merged with any surface settings already there.
  patchMetadata({
    handTrackingRequired: true,
    handUVRequired: true,
    handSurface: merge(openManifest().metadata?.handSurface, look),
  });
  toast.success('Added a hand surface', 'Pick its artwork in the layer settings.');
  return 'meta:handSurface';
}

export function addBeauty(): string {
  // The smoothing comes after the spread, so it replaces an earlier value while the other beauty
  // settings stay: a stored 0.9 becomes 0.4.
  const beauty = { ...asObject(openManifest().metadata?.beauty), skinSmoothing: 0.4 };
  patchMetadata({ beauty });
  toast.success('Added Beauty', 'Skin, makeup, lenses and reshape are in the layer settings.');
  return 'meta:beauty';
}

export function addHair(): string {
  useProjectStore.getState().setHairConfig({
    enabled: true,
    mode: 'color',
    color: [0.6, 0.3, 0.2, 1],
    intensity: 0.88,
  });
  toast.success('Added Hair', 'Recolour, hide or shade the hair in the layer settings.');
  return 'meta:hair';
}

/** A parameter is no layer, so there is no row to select: the Code panel lists it. */
export function addRuntimeParameter(): undefined {
  const before = openManifest();
  // Picks a name not yet used, so that adding several parameters in a row does not collide.
  const name = uniqueParameterName(before);
  // The default of 0.5 lies midway between 0 and 1, leaving room to move either way in steps of
  // 0.01.
  const range = { default: 0.5, min: 0, max: 1, step: 0.01 };
  const manifest = addParameter(before, {
    name,
    displayName: 'New value',
    type: 'float',
    ...range,
  });
  // Getting the same object back means that nothing was added. The check compares identity, so it
  // depends on addParameter returning its input untouched when it refuses; the early return keeps
  // the success toast from showing.
  if (manifest === before) {
    toast.error('That parameter could not be added', `The name "${name}" is already taken.`);
    return;
  }
  editManifest(() => manifest);
  toast.success(
    'Added a runtime parameter',
    `"${name}" — your app can set it while the filter runs.`,
  );
}
