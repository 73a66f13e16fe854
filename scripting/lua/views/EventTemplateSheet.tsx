/*
 * Shows the dialog in which a user picks a Lua template, fills its blanks and chooses the script
 * that receives it. All state lives in useTemplateSheet; the components here only draw it and pass
 * choices back. Picking a card changes the template, and with it the rows of needs, the clashes
 * with the script and the reason that may block writing. A clash with existing callbacks only
 * warns, while an unmet need or a missing script disables the write button.
 */
import { fileBaseName } from '../../../base/paths';
import { isGame } from '../../../document/manifest/gameType';
import { Button } from '../../../ui/controls/Button';
import { classNames } from '../../../ui/controls/classNames';
import { Select } from '../../../ui/controls/Select';
import { BackButton } from '../../../ui/modal/BackButton';
import { DialogCard } from '../../../ui/modal/DialogCard';
import { ErrorCallout } from '../../../ui/modal/ErrorCallout';
import { ModalOverlay } from '../../../ui/modal/ModalOverlay';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { useFieldId } from '../../../ui/modal/useFieldId';
import { luaTemplates, needSlot } from '../luaTemplates';
import { checkRecipeNeeds, defaultRecipeValues } from '../recipeNeeds';
import styles from './EventTemplateSheet.module.css';
import { LuaTemplateCard } from './LuaTemplateCard';
import { LuaTemplateNeedRow } from './LuaTemplateNeedRow';
import { useTemplateSheet } from './useTemplateSheet';

interface EventTemplateSheetProps {
  readonly onClose: () => void;
  /** Shows the way back to the choice that led here. */
  readonly onBack?: () => void;
  /**
   * Title and subtitle replace the standard wording when the sheet is opened from another place.
   */
  readonly title?: string;
  readonly subtitle?: string;
}

/** Writes a ready-made event handler into one of the project's scripts. */
export function EventTemplateSheet(props: EventTemplateSheetProps) {
  const { onClose, onBack, title = 'From a template' } = props;
  const titleId = useFieldId();
  // This one call holds the sheet's state. ScriptChoice gets the result as a prop, because calling
  // the hook again there would give it a separate state that the write button never sees.
  const sheet = useTemplateSheet();
  const { manifest, template, needs, missing, values, collisions, blockReason } = sheet;
  // Closes first, then writes and opens the editor. The sheet object of this render still holds
  // the template, values and target, so closing doesn't lose them.
  const write = () => {
    onClose();
    sheet.write();
  };

  // The selected card previews the values typed so far, while the others preview their defaults.
  // Each card also gets its own count of unmet needs, so users can compare templates before they
  // pick one.
  return (
    <ModalOverlay onClose={onClose} labelledBy={titleId}>
      <DialogCard
        width={660}
        scrollBody
        startsFocused
        titleId={titleId}
        eyebrow={onBack && <BackButton onClick={onBack}>Add reaction</BackButton>}
        title={title}
        subtitle={
          props.subtitle ??
          'Studio writes the Lua. These call the runtime that ships today — nothing here is a sketch.'
        }
        onClose={onClose}
        footer={
          <>
            {collisions.length > 0 ? (
              // The full story stands at the end of the sheet, where nobody may look.
              <span className={classNames(styles.hint, styles.unmet)}>
                It takes the place of your {collisions.join(', ')}: see “Write it to”.
              </span>
            ) : (
              <span className={styles.hint}>
                It becomes a plain script you can edit or delete like any other.
              </span>
            )}
            <Button variant="quiet" onClick={onClose}>
              Cancel
            </Button>
            <Button
              variant="primary"
              disabled={blockReason !== undefined}
              disabledReason={blockReason}
              onClick={write}
            >
              Write it and open
            </Button>
          </>
        }
      >
        <div className={styles.body}>
          <div role="radiogroup" aria-label="Templates" className={styles.cards}>
            {luaTemplates.map((one) => (
              <LuaTemplateCard
                key={one.id}
                template={one}
                values={one === template ? values : defaultRecipeValues(one, manifest)}
                selected={one === template}
                missing={checkRecipeNeeds(one, manifest).filter(({ met }) => !met).length}
                onSelect={() => sheet.selectTemplate(one.id)}
              />
            ))}
          </div>
          <section className={styles.section}>
            <SectionLabel aside={missing.length === 0 ? 'all met' : `${missing.length} missing`}>
              What it needs
            </SectionLabel>
            {needs.map((status, index) => {
              // A need without a slot gets an empty value, and changes from its row are ignored.
              // The row's key includes the template id because positions repeat: index 1 is an
              // image in tap-show-hide but a shader value in tap-value, and React must not carry
              // one row over to the other.
              const slot = needSlot(status.need);
              return (
                <LuaTemplateNeedRow
                  key={`${template.id} ${index}`}
                  status={status}
                  value={slot === null ? '' : (values[slot] ?? '')}
                  onChange={(value) => slot !== null && sheet.setValue(slot, value)}
                />
              );
            })}
          </section>
          <section className={styles.section}>
            <SectionLabel>Write it to</SectionLabel>
            <ScriptChoice sheet={sheet} />
          </section>
        </div>
      </DialogCard>
    </ModalOverlay>
  );
}

/**
 * Offers the scripts as targets and spells out which callbacks would be replaced in the chosen
 * one.
 */
function ScriptChoice({ sheet }: { readonly sheet: ReturnType<typeof useTemplateSheet> }) {
  const { manifest, scripts, main, target, collisions } = sheet;
  // The target falls back to the first script, so having none means the list is empty. Returning
  // here also lets the code below read target.id and target.path.
  if (!target) {
    return (
      <ErrorCallout text="This package has no Lua file. Add one with + beside Scripts in the Code tab, under Everything." />
    );
  }
  // Compares by identity, so main must be the same object as the entry in scripts. Even the main
  // script counts as running only when the package is a game.
  const runs = (script: object) => script === main && manifest !== null && isGame(manifest);
  return (
    <>
      <div className={styles.target}>
        <Select
          aria-label="Script to write into"
          value={target.id}
          onChange={sheet.chooseScript}
          options={scripts.map((script) => ({
            value: script.id,
            label: fileBaseName(script.path),
            note: runs(script) ? 'starts the filter' : 'ships, but nothing runs it',
          }))}
          className={styles.scripts}
        />
        <span className={styles.hint}>Appended at the end — nothing you wrote is touched.</span>
      </div>
      {collisions.length > 0 && (
        <ErrorCallout
          text={`${fileBaseName(target.path) || 'This script'} already defines ${collisions.join(', ')}. Lua keeps the last definition, so appending this would disconnect the one already there — rename one of them after Studio writes it.`}
        />
      )}
    </>
  );
}
