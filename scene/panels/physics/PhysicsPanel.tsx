/*
 * Edits the physics config of one asset, from the switch for the whole model down to single
 * chains. The config comes in as a prop, readPhysics turns it into values to show, and each edit
 * goes through patchPhysics into the project store, whose owner passes the new config back down.
 * Only the selected chain is local state; it is an index, so it has to be kept in step as chains
 * are added and removed. Bones reach a chain through addBone, whether clicked or dropped.
 */
import { useState } from 'react';
import type { PhysicsConfig } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { toast } from '../../../ui/notices/toast';
import { BoneCards } from './BoneCards';
import { PhysicsChainCard } from './PhysicsChainCard';
import styles from './PhysicsPanel.module.css';
import { type PhysicsBoneGroup, patchPhysics, readPhysics } from './physicsConfig';
import { SolverSettings } from './SolverSettings';

interface PhysicsPanelProps {
  readonly assetId: string;
  /**
   * Undefined until physics is first switched on, and again after Clear; the solver, chains, notes
   * and actions are then not shown.
   */
  readonly config: PhysicsConfig | undefined;
  readonly availableBones?: readonly string[];
  /**
   * Set when reading the model failed, and shown in place of the bone list if that is empty.
   */
  readonly boneReadError?: string | null;
  readonly modelHasSkins?: boolean;
  /** Writes the block into the filter. */
  readonly onSave?: () => void;
}

/** Which of a model's bones the filter's runtime lets swing, and how. */
export function PhysicsPanel(props: PhysicsPanelProps) {
  // Skins are assumed unless the caller says otherwise, which decides the wording when no bones
  // are listed.
  const { assetId, config, availableBones = [], boneReadError, modelHasSkins = true } = props;
  const { onSave } = props;
  // The index as last chosen, which may point past the end; use selected below, which is checked
  // against the current chains. With chosen at 2 and two chains left it is null.
  const [chosen, setSelected] = useState<number | null>(null);
  const { groups, isOn, notes } = readPhysics(config);
  // Undo may have taken the chain away.
  const selected = chosen !== null && chosen < groups.length ? chosen : null;

  // Replaces the asset's whole config; null removes it.
  const store = (next: PhysicsConfig | null) =>
    useProjectStore.getState().setAssetPhysicsConfig(assetId, next);
  // Starts from the config of this render, so two calls in one handler would both build on the
  // same old config and the second would win. Put changes that belong together into one patch.
  const change = (patch: Partial<PhysicsConfig>) => store(patchPhysics(config, patch));
  // Expects the full list of chains, not just the changed one, since it replaces the list that is
  // stored.
  const setGroups = (next: readonly PhysicsBoneGroup[]) =>
    change({ boneGroups: next.map((group) => ({ ...group })) });

  // Appends at the end without looking for duplicates, so picking the same bone twice lists it
  // twice.
  const addBone = (bone: string, index: number) => {
    const group = groups[index];
    // Covers physics being off, an index without a chain, and a drop that carried no text.
    if (!isOn || !group || !bone) return;
    setGroups(groups.with(index, { ...group, bones: [...group.bones, bone] }));
  };
  const pickBone = (bone: string) => {
    // Without a selection the click goes to the first chain; only when there is no chain at all is
    // the user told to make one.
    if (groups.length > 0) return addBone(bone, selected ?? 0);
    const help = 'Create a chain first, then drag or click bones to add them.';
    toast.info('No chain selected', help);
  };
  // The chains behind the removed one move up by one, and the selection must follow its chain:
  // with index 2 selected, removing 0 makes it 1, removing 2 clears it, and removing 3 leaves it
  // as it is.
  const removeGroup = (index: number) => {
    setGroups(groups.toSpliced(index, 1));
    if (selected === index) setSelected(null);
    else if (selected !== null && selected > index) setSelected(selected - 1);
  };
  const clear = () => {
    const loss = 'Every setting in this panel is discarded. This cannot be undone.';
    // Cancelling leaves both the config and the selection untouched.
    if (!window.confirm(`Clear the physics configuration?\n\n${loss}`)) return;
    // Otherwise the old index would count again as soon as enough chains had been added.
    setSelected(null);
    store(null);
  };

  return (
    <div className={styles.panel}>
      <Checkbox
        label="Enable runtime physics for this model"
        checked={isOn}
        onChange={(enabled) => {
          // Switching off is written only if there is a config, so that no config is created just
          // to say physics is off.
          if (enabled || config) change({ enabled });
        }}
      />
      <p className={styles.note}>
        Physics uses rigged bones from your GLB export. Define chains that should behave like jiggle
        bones (ears, tassels, etc.).
      </p>
      {availableBones.length > 0 ? (
        <BoneCards bones={availableBones} groups={groups} selected={selected} onPick={pickBone} />
      ) : (
        <MissingBones error={boneReadError} hasSkins={modelHasSkins} />
      )}
      {config && (
        <>
          <SolverSettings config={config} onChange={change} />
          <div className={styles.heading}>
            <h4>Bone Chains</h4>
            <Button
              disabled={!isOn}
              onClick={() => {
                // The length before adding is the new chain's index: with two chains the new one
                // is called "Chain 3" and index 2 gets selected. Names may repeat after removals,
                // which does no harm here because chains are told apart by index.
                setGroups([...groups, { name: `Chain ${groups.length + 1}`, bones: [] }]);
                setSelected(groups.length);
              }}
            >
              Add Chain
            </Button>
          </div>
          {groups.length === 0 && (
            <p className={styles.note}>
              Add a chain for each accessory section you want simulated. Use bone names from Blender
              (e.g. <code>Ear.L</code>).
            </p>
          )}
          <ul className={styles.chains}>
            {groups.map((group, index) => (
              <li key={index}>
                <PhysicsChainCard
                  group={group}
                  disabled={!isOn}
                  onChange={(next) => setGroups(groups.with(index, next))}
                  onRemove={() => removeGroup(index)}
                  onSelect={() => setSelected(index)}
                  onDropBone={(bone) => {
                    // The bone goes to the chain it was dropped on, whichever was selected;
                    // selecting that chain afterwards sends later clicks there too.
                    addBone(bone, index);
                    setSelected(index);
                  }}
                />
              </li>
            ))}
          </ul>
          <label className={styles.stacked}>
            Notes / authoring tips
            <textarea
              rows={3}
              disabled={!isOn}
              placeholder="Bone naming conventions, constraints, etc."
              className={styles.notes}
              value={notes}
              onChange={(event) => change({ notes: event.target.value })}
            />
          </label>
          <div className={styles.actions}>
            <Button variant="primary" disabled={!onSave} onClick={onSave}>
              Save Physics to Manifest
            </Button>
            <Button variant="quiet" onClick={clear}>
              Clear
            </Button>
          </div>
        </>
      )}
    </div>
  );
}

interface MissingBonesProps {
  readonly error: string | null | undefined;
  readonly hasSkins: boolean;
}

/**
 * Explains an empty bone list, telling apart a failed read, skins without joints and a model
 * without a rig.
 */
function MissingBones({ error, hasSkins }: MissingBonesProps) {
  // Comes first because after a failed read hasSkins says nothing reliable about the model.
  if (error) {
    return (
      <p className={styles.error}>
        This model could not be read, so no bones could be listed — this is not the same as the
        model having no rig. {error}
      </p>
    );
  }
  return (
    <p className={styles.note}>
      {hasSkins
        ? 'The model was read successfully, but its skins name no joints. Nothing here can be driven.'
        : 'No rig/bone data detected in this GLB. Ensure the mesh is parented to an armature before exporting.'}
    </p>
  );
}
