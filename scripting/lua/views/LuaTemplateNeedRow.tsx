/*
 * Draws one need as a row: a mark, its description, a control or hint for its value and, if unmet,
 * the reason. The row keeps no state; the value comes in from the sheet and edits go back through
 * onChange.
 */
import { classNames } from '../../../ui/controls/classNames';
import { Select } from '../../../ui/controls/Select';
import { TextInput } from '../../../ui/controls/TextInput';
import { CheckIcon } from '../../../ui/modal/dialogIcons';
import { needSlot } from '../luaTemplates';
import { describeRecipeNeed, type RecipeNeedStatus } from '../recipeNeeds';
import styles from './EventTemplateSheet.module.css';

interface LuaTemplateNeedRowProps {
  readonly status: RecipeNeedStatus;
  readonly value: string;
  readonly onChange: (value: string) => void;
}

export function LuaTemplateNeedRow({ status, value, onChange }: LuaTemplateNeedRowProps) {
  const { need, met, detail } = status;
  return (
    <div className={styles.need}>
      <span className={classNames(styles.mark, met ? styles.met : styles.unmet)}>
        {met ? <CheckIcon /> : '•'}
      </span>
      <span>{describeRecipeNeed(need)}</span>
      <NeedValue status={status} value={value} onChange={onChange} />
      {!met && <p className={classNames(styles.needDetail, styles.unmet)}>{detail}</p>}
    </div>
  );
}

function NeedValue({ status, value, onChange }: LuaTemplateNeedRowProps) {
  const { need, met, detail, options } = status;
  const label = describeRecipeNeed(need);
  // Must come before the test for empty options: free text never has any, so it would otherwise
  // read "nothing in this project".
  if (need.kind === 'freeText') {
    return (
      <TextInput
        aria-label={label}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        className={styles.needValue}
      />
    );
  }
  // The detail shows here only when the need is met; when it isn't, the row prints it below, so it
  // never appears twice.
  if (needSlot(need) === null) return <span className={styles.hint}>{met && detail}</span>;
  // Here the value still holds the need's fallback, but the unmet need keeps it from being
  // written.
  if (options.length === 0) return <span className={styles.hint}>nothing in this project</span>;
  return (
    <Select
      aria-label={label}
      value={value || undefined}
      onChange={onChange}
      options={options.map((option) => ({ ...option, label: option.value }))}
      className={styles.needValue}
    />
  );
}
