/*
 * Lays out the property sections for one selected model. What the file contains comes from
 * readModel, what the filter says of it comes from the manifest through useModelEntry, and both
 * are handed to the panels as props. Material and blendshape edits go into the manifest at once,
 * while physics and animation are kept on the asset until their save handler applies them. Parse
 * failures are announced in a toast and partly repeated inside the sections.
 */
import { useEffect } from 'react';
import { asObject, isObject } from '../../../../base/json';
import { readModelHeadAnchor } from '../../../../document/manifest/anchors';
import { isGame } from '../../../../document/manifest/gameType';
import {
  setBlendshapesRequired,
  setModelBlendshapes,
  setModelMaterial,
} from '../../../../document/manifest/modelEntries';
import type { ProjectAsset } from '../../../../document/projectRecord';
import { editManifest } from '../../../../document/store/editManifest';
import { useProjectStore } from '../../../../document/store/projectStore';
import { MorphBindingEditor } from '../../../../scene/panels/blendshapes/MorphBindingEditor';
import { MaterialFxPanel } from '../../../../scene/panels/material/MaterialFxPanel';
import { PhysicsPanel } from '../../../../scene/panels/physics/PhysicsPanel';
import { AnimationTriggerConfig } from '../../../../scene/panels/playback/AnimationTriggerConfig';
import { readMorphBindings } from '../../../../scene/rig/morphBindings';
import { GameWorldPanel } from '../../../../scripting/game/GameWorldPanel';
import { Checkbox } from '../../../../ui/controls/Checkbox';
import { CollapsibleSection } from '../../../../ui/controls/CollapsibleSection';
import { toast } from '../../../../ui/notices/toast';
import styles from '../section.module.css';
import { useModelEntry } from './modelEntry';
import { type ModelReadings, readingErrors, readModel } from './modelReadings';
import {
  animationOf,
  applyAnimation,
  applyPhysics,
  editModel,
  setAnimation,
} from './modelSettings';
import { TransformSettings } from './TransformSettings';

interface ModelProps {
  readonly asset: ProjectAsset;
}

/** Everything about the selected model. */
export function ModelSections({ asset }: ModelProps) {
  // Cheap to call on each render: the result is cached by the asset's byte array, so the file is
  // parsed once for the same array.
  const readings = readModel(asset);
  // Without an open project this is false, and the game section stays out.
  const inGame = useProjectStore(({ project }) => project !== null && isGame(project.manifest));
  useUnreadableNotice(asset.name, readings);
  // The key on the physics panel remounts it when another asset is selected, so local state can't
  // carry over from one model to the next. Bones recorded on the asset take precedence over those
  // read from the file, even if that recorded list is empty.
  return (
    <>
      {inGame && <GameWorld asset={asset} />}
      <CollapsibleSection title="Physics" defaultOpen={false}>
        <PhysicsPanel
          key={asset.id}
          assetId={asset.id}
          config={asset.physicsConfig}
          availableBones={asset.rigBones ?? readings.rig.bones}
          boneReadError={readings.rig.error}
          modelHasSkins={readings.rig.hasSkins}
          onSave={() => applyPhysics(asset)}
        />
      </CollapsibleSection>
      <CollapsibleSection title="Transform">
        <TransformSettings asset={asset} />
      </CollapsibleSection>
      <Materials asset={asset} readings={readings} />
      <CollapsibleSection title="Blendshapes" defaultOpen={false}>
        <Blendshapes asset={asset} readings={readings} />
      </CollapsibleSection>
      <CollapsibleSection title="Animation" defaultOpen={false}>
        <Animation asset={asset} readings={readings} />
      </CollapsibleSection>
    </>
  );
}

/** Once for each selection, not at every change of the project. */
function useUnreadableNotice(name: string, readings: ModelReadings): void {
  // A joined string compares by value, so the effect below runs again only when the name or the
  // text of the errors differs. A fresh array or object here would raise the toast at each render.
  const errors = readingErrors(readings);
  useEffect(() => {
    if (!errors) return;
    toast.error(
      `Could not read "${name}"`,
      `${errors}\n\nThe panels below are empty because the file could not be parsed, not because the model has nothing in it.`,
    );
  }, [name, errors]);
}

/**
 * Passes on the head anchor and the game flag as the manifest has them. A model without an entry
 * counts as outside the game world, and without a project the anchor is undefined.
 */
function GameWorld({ asset }: ModelProps) {
  const manifest = useProjectStore(({ project }) => project?.manifest);
  const entry = useModelEntry(asset);
  return (
    <GameWorldPanel
      assetId={asset.id}
      assetName={asset.name}
      headAnchor={manifest && readModelHeadAnchor(manifest, asset)}
      gameWorld={Boolean(entry?.gameWorld)}
    />
  );
}

/**
 * Applies to the whole filter, not to one model, which is why both the material panel and the
 * blendshape section can switch it.
 */
const requireBlendshapes = (isRequired: boolean) =>
  editManifest((manifest) => setBlendshapesRequired(manifest, isRequired));

/**
 * Anything but a literal true counts as off, a missing member included.
 */
const useBlendshapesRequired = () =>
  useProjectStore(({ project }) => project?.manifest.metadata?.blendshapesRequired === true);

interface ReadModelProps extends ModelProps {
  readonly readings: ModelReadings;
}

/**
 * A failed reading shows an alert but leaves the panel usable. A stored material that isn't an
 * object is passed on as undefined, and a panel that reports no rules writes null to the entry.
 * Edits go through editModel, so they change nothing while the model has no entry in the manifest.
 */
function Materials({ asset, readings: { materials } }: ReadModelProps) {
  const material = useModelEntry(asset)?.material;
  const blendshapesRequired = useBlendshapesRequired();
  return (
    <>
      {materials.error && (
        <p role="alert" className={styles.sectionError}>
          Material names could not be read from this model, so only the "*" glob is available.{' '}
          {materials.error}
        </p>
      )}
      <MaterialFxPanel
        assetName={asset.name}
        materialNames={materials.value}
        config={isObject(material) ? material : undefined}
        onChange={(rules) =>
          editModel(asset, (manifest) => setModelMaterial(manifest, asset, rules ?? null))
        }
        blendshapesRequired={blendshapesRequired}
        onRequireBlendshapes={requireBlendshapes}
      />
    </>
  );
}

/**
 * The messages tell two empty lists apart: one that came from a failed reading shows the error,
 * one without an error says that there are no morph targets. The editor appears whenever names are
 * known, even with the checkbox off, so bindings can be prepared before blendshapes are required.
 */
function Blendshapes({ asset, readings: { morphs } }: ReadModelProps) {
  const stored = useModelEntry(asset)?.blendshapes;
  const isRequired = useBlendshapesRequired();
  return (
    <div className={styles.stack}>
      <Checkbox
        label="Use blendshapes for this filter"
        checked={isRequired}
        onChange={requireBlendshapes}
      />
      {!isRequired && (
        <p className={styles.note}>
          Enable this so the model's morphs animate from the user's face on-device.
        </p>
      )}
      {morphs.error && (
        <p className={styles.error}>
          This model could not be read, so no morph targets are listed. {morphs.error}
        </p>
      )}
      {!morphs.error && morphs.value.length === 0 && (
        <p className={styles.note}>
          This model declares no morph targets. Export it with blendshapes (shape keys) enabled to
          bind them here.
        </p>
      )}
      {morphs.value.length > 0 && (
        <div className={styles.wide}>
          <MorphBindingEditor
            morphNames={morphs.value}
            bindings={readMorphBindings(asObject(stored))}
            onChange={(bindings) =>
              editModel(asset, (manifest) => setModelBlendshapes(manifest, asset, bindings))
            }
          />
        </div>
      )}
    </div>
  );
}

function Animation({ asset, readings: { clips } }: ReadModelProps) {
  // Subscribing here, and not letting animationOf fetch the manifest itself, redraws the panel
  // when another editor changes the stored animation.
  const manifest = useProjectStore(({ project }) => project?.manifest);
  // A change only updates the asset's own settings; saving is what writes them to the manifest.
  return (
    <AnimationTriggerConfig
      config={animationOf(asset, manifest)}
      availableClips={clips}
      onChange={(config) => setAnimation(asset, config)}
      onSave={() => applyAnimation(asset)}
    />
  );
}
