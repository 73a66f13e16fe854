/*
 * Draws one template as a radio card with its name, its description and a preview of its code. The
 * preview is filled with the values passed in, so the selected card follows what the user types. A
 * warning pill counts unmet needs, but the card can still be selected, since the sheet explains
 * below what is missing.
 */
import { pluralize } from '../../../base/pluralize';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { RadioCard } from '../../../ui/modal/RadioCard';
import { previewLuaTemplate } from '../fillLuaTemplate';
import type { LuaTemplate, SlotValues } from '../luaTemplates';
import styles from './EventTemplateSheet.module.css';

interface LuaTemplateCardProps {
  readonly template: LuaTemplate;
  readonly values: SlotValues;
  readonly selected: boolean;
  /** How many of its needs the project doesn't meet. */
  readonly missing: number;
  readonly onSelect: () => void;
}

export function LuaTemplateCard(props: LuaTemplateCardProps) {
  const { template, values, selected, missing, onSelect } = props;
  // The preview may hold only part of the code; truncated then adds a last line with an ellipsis.
  const { lines, truncated } = previewLuaTemplate(template, values);
  return (
    <RadioCard
      name="lua-template"
      selected={selected}
      onSelect={onSelect}
      title={
        <span className={styles.cardTitle}>
          {template.name}
          {missing > 0 ? (
            <StatusPill tone="warning" className={styles.pill}>
              needs {pluralize(missing, 'thing')}
            </StatusPill>
          ) : (
            <StatusPill shape="tag" className={styles.pill}>
              Lua
            </StatusPill>
          )}
        </span>
      }
      body={
        <>
          {template.description}
          <code className={styles.code}>
            {lines.join('\n')}
            {truncated && '\n  …'}
          </code>
        </>
      }
    />
  );
}
