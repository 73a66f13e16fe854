/*
 * Chooses which rule the panel edits, from a list or by a typed name pattern. Picking only reports
 * the target through onPick; it creates no rule. The typed text is the only local state and is
 * cleared once used.
 */
import { useState } from 'react';
import { asObject } from '../../../base/json';
import { pluralize } from '../../../base/pluralize';
import { Button } from '../../../ui/controls/Button';
import { Field } from '../../../ui/controls/Field';
import { Select } from '../../../ui/controls/Select';
import { TextInput } from '../../../ui/controls/TextInput';
import { allMaterialsKey, type MaterialRules } from '../../materialFx';
import styles from './MaterialFxPanel.module.css';

interface TargetPickerProps {
  readonly assetName: string;
  readonly materialNames: readonly string[];
  readonly config: MaterialRules | undefined;
  readonly target: string;
  readonly onPick: (target: string) => void;
}

export function TargetPicker(props: TargetPickerProps) {
  const { assetName, materialNames, config, target, onPick } = props;
  const [pattern, setPattern] = useState('');
  // Keys of the rules there are, used to mark options and for the count; a config that is
  // undefined gives none.
  const configured = Object.keys(asObject(config));
  // The Set drops duplicates and keeps first-come order. With materials Glass and Body, rules for
  // "*" and "Gl*" and target "Gl*", the list is "*", Glass, Body, "Gl*". The target itself is
  // added because a freshly typed pattern has no rule yet, and the Select would otherwise have no
  // option for its value.
  const targets = new Set([allMaterialsKey, ...materialNames, ...configured, target]);
  const pickPattern = () => {
    // Needed for the Enter key, which gets here even while the button is disabled for blank text.
    if (pattern.trim() === '') return;
    onPick(pattern.trim());
    setPattern('');
  };
  const count = materialNames.length;
  return (
    <>
      <Field layout="stacked" label="Applies to">
        <Select
          value={target}
          options={[...targets].map((key) => ({
            value: key,
            label: `${key === allMaterialsKey ? 'All materials (*)' : key}${
              configured.includes(key) ? '  • configured' : ''
            }`,
          }))}
          onChange={onPick}
        />
      </Field>
      <p className={styles.note}>
        {count === 0
          ? `No material names found in ${assetName} — "*" targets every material either way.`
          : `${pluralize(count, 'material')} in ${assetName}${
              configured.length > 0 ? ` · ${configured.length} configured` : ''
            }`}
      </p>
      <div className={styles.pattern}>
        <TextInput
          aria-label="Material pattern"
          placeholder="or a pattern — Glass*, *_FX"
          value={pattern}
          onChange={(event) => setPattern(event.target.value)}
          onKeyDown={(event) => {
            if (event.key === 'Enter') pickPattern();
          }}
        />
        <Button disabled={pattern.trim() === ''} onClick={pickPattern}>
          Use
        </Button>
      </div>
    </>
  );
}
