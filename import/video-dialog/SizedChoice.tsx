/*
 * Joins a segmented control to a list of sizes in the row's note. Both are built from the same
 * `items`, so their order and their selected option agree.
 */
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { SettingRow } from '../../ui/modal/SettingRow';
import { OptionSizeList } from './OptionSizeList';

interface SizedItem<Value> {
  readonly value: Value;
  readonly label: string;
  /**
   * Names the option in the size list, where it can differ from the button: the button "12 fps"
   * goes with "48f" for a range of 4 seconds.
   */
  readonly sizeLabel: string;
  /** What the whole sequence would take; null while unknown. */
  readonly bytes: number | null;
}

interface SizedChoiceProps<Value> {
  readonly label: string;
  /** For assistive technology. */
  readonly name: string;
  readonly value: Value;
  readonly items: readonly SizedItem<Value>[];
  readonly measuring: boolean;
  readonly onChange: (value: Value) => void;
}

/** A choice with the price of each option under it. */
export function SizedChoice<Value extends string>(props: SizedChoiceProps<Value>) {
  const { label, name, value, items, measuring, onChange } = props;
  // The option's value serves as the React key, so values must be unique within a row.
  const entries = items.map((item) => ({
    key: item.value,
    label: item.sizeLabel,
    bytes: item.bytes,
    active: item.value === value,
  }));
  return (
    <SettingRow label={label} note={<OptionSizeList measuring={measuring} entries={entries} />}>
      <SegmentedControl
        aria-label={name}
        value={value}
        items={items}
        onChange={(next) => onChange(next as Value)}
      />
    </SettingRow>
  );
}
