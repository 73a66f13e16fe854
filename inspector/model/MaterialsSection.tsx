/*
 * Lists the materials of a model next to the effects set for the chosen one. The list joins names
 * from the asset with names from the manifest's rules, and the panel's edits go back into the
 * entry's `material`. The choice is local state, but a new selection in the shell can override it.
 */
import { useState } from 'react';
import { asObject } from '../../base/json';
import { setBlendshapesRequired } from '../../document/manifest/modelEntries';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { allMaterialsKey, ruleFor } from '../../scene/materialFx';
import { MaterialFxPanel } from '../../scene/panels/material/MaterialFxPanel';
import { useShellUi } from '../../workbench/shellUi';
import { InspectorList } from '../fields/InspectorList';
import { InspectorSection } from '../pieces/InspectorSection';
import { useWantedField } from '../pieces/useWantedField';
import { materialEffectSummary } from './materialEffectSummary';
import { materialNamesOf } from './modelNames';
import type { ModelProps } from './modelProps';

/** The model's materials and the effects that the engine lays on them. */
export function MaterialsSection({ ctx, assetKey, pointer, entry, asset }: ModelProps) {
  const { manifest, edit } = ctx;
  const rules = asObject(entry.material);
  const ownNames = materialNamesOf(asset).value;
  // The set drops repeats and keeps first places. A model with skin and hair, and rules for hair
  // and old, lists skin, hair, old and then the key for all materials. Rules for materials that
  // the model lacks thus stay reachable, and the list is never empty.
  const names = [...new Set([...ownNames, ...Object.keys(rules), allMaterialsKey])];

  const selection = useShellUi((shell) => shell.selection);
  // The selection is stored beside the name so that a later render can tell whether the shell's
  // selection has changed since the choice was made.
  const [choice, setChoice] = useState({ selection, name: selection?.material });
  // Setting state during render makes React render again at once, before the children show the old
  // choice. Storing the new selection makes this condition false next time, which ends the loop.
  if (choice.selection !== selection) {
    // Whoever opened a material elsewhere, such as a reaction's owner, wants to see it here.
    const { material } = selection ?? {};
    // A selection without a material, or with one not listed here, keeps the previous choice.
    const isListed = material !== undefined && names.includes(material);
    setChoice({ selection, name: isListed ? material : choice.name });
  }
  // The chosen name can vanish with a change of rules or asset, so the first name steps in. It
  // exists because the key for all materials is always added.
  const chosen = names.find((name) => name === choice.name) ?? names[0]!;
  const triggerField = useWantedField<HTMLButtonElement>(
    joinPointer(pointer, 'material', chosen, 'dissolve', 'trigger'),
    { atTop: true },
  );

  return (
    <InspectorSection title="Materials" keys="material · alphaMode · dissolve">
      <InspectorList
        label="Materials on this object"
        value={chosen}
        onChange={(name) => setChoice({ selection, name })}
        rows={names.map((name) => ({
          value: name,
          label: name === allMaterialsKey ? 'Every material' : name,
          secondary: materialEffectSummary(ruleFor(rules, name)),
        }))}
      />
      <MaterialFxPanel
        assetName={asset?.name ?? assetKey}
        materialNames={ownNames}
        config={rules}
        pinnedTarget={chosen}
        showsTrigger={selection?.material !== undefined}
        triggerRef={triggerField}
        onChange={(material) => edit((now) => mergeAtPointer(now, pointer, { material }))}
        blendshapesRequired={manifest.metadata?.blendshapesRequired === true}
        onRequireBlendshapes={(isRequired) =>
          edit((now) => setBlendshapesRequired(now, isRequired))
        }
      />
    </InspectorSection>
  );
}
