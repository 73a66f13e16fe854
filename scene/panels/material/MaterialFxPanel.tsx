/*
 * Ties together the material, dissolve and trigger settings of one rule at a time. A target,
 * either pinned by the host or chosen in the picker, selects the rule from the config; the
 * sections edit it and return a complete new rule. That rule is put back under its target, and the
 * host gets the whole set of rules. The rules belong to the host, and only the choice of target
 * lives here.
 */
import type { Ref } from 'react';
import type { JsonObject } from '../../../base/json';
import { InfoNote } from '../../../scripting/triggers/views/Notes';
import { TriggerBindingEditor } from '../../../scripting/triggers/views/TriggerBindingEditor';
import { CollapsibleSection } from '../../../ui/controls/CollapsibleSection';
import {
  type MaterialRules,
  patchDissolveTrigger,
  readDissolve,
  ruleFor,
  withRule,
} from '../../materialFx';
import { DissolveSettings } from './DissolveSettings';
import { MaterialConflicts } from './MaterialConflicts';
import styles from './MaterialFxPanel.module.css';
import { MaterialSettings } from './MaterialSettings';
import { TargetPicker } from './TargetPicker';
import { useMaterialTarget } from './useMaterialTarget';

interface MaterialFxPanelProps {
  /** The model's name, for the panel's texts. */
  readonly assetName: string;
  readonly materialNames: readonly string[];
  readonly config: MaterialRules | undefined;
  /** Gets all rules; nothing when none is left. */
  readonly onChange: (config: MaterialRules | undefined) => void;
  readonly blendshapesRequired: boolean;
  readonly onRequireBlendshapes: (isRequired: boolean) => void;
  /** Edits the rule of this target only. */
  readonly pinnedTarget?: string;
  /** The author came for the trigger: it stands open. */
  readonly showsTrigger?: boolean;
  /** The heading of the trigger's settings. */
  readonly triggerRef?: Ref<HTMLButtonElement>;
}

/** Effects that the filter's engine applies to a model's materials. */
export function MaterialFxPanel(props: MaterialFxPanelProps) {
  // The trigger section uses showsTrigger as its key as well: defaultOpen counts only on mounting,
  // so a change has to remount the section to open or close it.
  const { assetName, materialNames, config, onChange, pinnedTarget, showsTrigger = false } = props;
  const { blendshapesRequired, onRequireBlendshapes } = props;
  // Called even when a target is pinned, since hooks can't be conditional; its target then goes
  // unused.
  const [ownTarget, pickTarget] = useMaterialTarget(assetName, config);
  const target = pinnedTarget ?? ownTarget;
  // Without a rule for this target, the Dissolve and Dissolve Trigger sections show only a hint,
  // and the checkbox in the Material section is the way to create one.
  const rule = ruleFor(config, target);
  // The sections write through this, and null takes the rule away. It starts from the config of
  // this render, so a second call before the host has passed the new config down would undo the
  // first.
  const store = (next: JsonObject | null) => onChange(withRule(config, target, next));

  // Replaces the whole config with a single entry, so all other rules are dropped, not just the
  // ones in conflict.
  const keepOnly = (key: string) => {
    // Marks the target as picked, so that the panel stays on the kept rule when the shorter set of
    // rules arrives.
    pickTarget(key);
    onChange({ [key]: ruleFor(config, key) });
  };
  const missing = <p className={styles.note}>Turn on Material FX in the Material section first.</p>;
  return (
    <div className={styles.panel}>
      <CollapsibleSection title="Material" defaultOpen={false}>
        <div className={styles.settings}>
          <MaterialConflicts config={config} materialNames={materialNames} onKeepOnly={keepOnly} />
          {pinnedTarget === undefined && (
            <TargetPicker
              assetName={assetName}
              materialNames={materialNames}
              config={config}
              target={target}
              onPick={pickTarget}
            />
          )}
          <MaterialSettings rule={rule} onChange={store} />
        </div>
      </CollapsibleSection>
      <CollapsibleSection title="Dissolve" defaultOpen={false}>
        <div className={styles.settings}>
          {rule ? <DissolveSettings rule={rule} onChange={store} /> : missing}
        </div>
      </CollapsibleSection>
      <CollapsibleSection
        key={String(showsTrigger)}
        headingRef={props.triggerRef}
        title="Dissolve Trigger"
        defaultOpen={showsTrigger}
      >
        {rule ? (
          <TriggerBindingEditor
            trigger={readDissolve(rule).trigger}
            onPatch={(patch) => store(patchDissolveTrigger(rule, patch))}
            blendshapesRequired={blendshapesRequired}
            onRequireBlendshapes={onRequireBlendshapes}
            target="progress"
            noneHint="Progress stays wherever Start hidden left it."
          >
            <InertTrigger rule={rule} />
          </TriggerBindingEditor>
        ) : (
          missing
        )}
      </CollapsibleSection>
    </div>
  );
}

/**
 * Explains why the trigger has no visible effect just now; the binding can still be edited.
 * Dissolve being off is checked first, so a rule that is both off and static gets only that
 * message. With dissolve on and not static, nothing is shown.
 */
function InertTrigger({ rule }: { readonly rule: unknown }) {
  const { enabled, isStatic } = readDissolve(rule);
  if (!enabled) {
    return (
      <InfoNote>
        The trigger drives dissolve progress, and Dissolve is off — turn it on for this to do
        anything visible.
      </InfoNote>
    );
  }
  if (!isStatic) return null;
  return (
    <InfoNote>
      <p>
        Dissolve is <strong>Static</strong> — it holds the fixed Progress from the Dissolve section
        and this trigger is inert. Turn Static off to animate progress from a face gesture.
      </p>
    </InfoNote>
  );
}
