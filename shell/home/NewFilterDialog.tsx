/*
 * Asks for a starting point, a name and either nothing or a template to begin with, then reports
 * the answer through one of two callbacks. NewFilterDialog holds these choices in local state;
 * StartingPoints and QuickTemplates draw them and report clicks. Both the footer button and the
 * Enter key end in create, which alone decides which callback is called. The dialog doesn't close
 * itself after creating, so that is left to the caller. The footer note explains a missing
 * template or says whether a live preview will show the filter.
 */
import { type KeyboardEvent, useId, useState } from 'react';
import { listTemplates, type TemplateEntry } from '../../import/templates/templateCatalogue';
import { Button } from '../../ui/controls/Button';
import { classNames } from '../../ui/controls/classNames';
import { Field } from '../../ui/controls/Field';
import { ListRow } from '../../ui/controls/ListRow';
import { useRovingRows } from '../../ui/controls/rovingRows';
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { TextInput } from '../../ui/controls/TextInput';
import { DialogCard } from '../../ui/modal/DialogCard';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { HomeArrowRightIcon } from './homeIcons';
import styles from './NewFilterDialog.module.css';
import { useDevicePreviewState } from './rail/devicePreviewSummary';
import { StartingPointIcon } from './StartingPointIcon';
import { type StartingPointId, startingPoints } from './startingPoints';
import { Thumbnail } from './Thumbnail';
import { isHandAuthored } from './templates/templateRows';

export const untitledFilterName = 'Untitled filter';
export const filterNamePlaceholder = 'Kitsune mask v4';
export const quickTemplateCount = 2;

export interface NewFilterDialogProps {
  /** The starting point that is chosen at first. */
  readonly initial?: StartingPointId;
  readonly onCancel: () => void;
  readonly onCreate: (name: string, startingPoint: StartingPointId) => void;
  /**
   * Without it the template choice is disabled. The name is undefined when the field was left
   * blank.
   */
  readonly onUseTemplate?: (template: TemplateEntry, name?: string) => void;
  /** Leads to the templates, from wherever the dialog was opened. */
  readonly onShowTemplates: () => void;
}

/**
 * Ties the note to the create button through aria-describedby; being a fixed id, it is unique only
 * while one such dialog is on the page.
 */
const footerNoteId = 'new-filter-note';

type StartFrom = 'blank' | 'template';

/** Where every new filter begins. */
export function NewFilterDialog(props: NewFilterDialogProps) {
  const { initial = 'blank', onCancel, onCreate, onUseTemplate, onShowTemplates } = props;
  const titleId = useId();
  // Filtered once for the initial state, so the entries stay the same objects for as long as the
  // dialog is mounted; QuickTemplates compares them by identity.
  const [templates] = useState(() => listTemplates().filter(isHandAuthored));
  const [name, setName] = useState('');
  // A later change of initial has no effect while the dialog stays mounted.
  const [startingPoint, setStartingPoint] = useState(initial);
  const [startFrom, setStartFrom] = useState<StartFrom>('blank');
  // Survives a switch back to blank, so returning to the templates finds the earlier pick still
  // marked.
  const [template, setTemplate] = useState<TemplateEntry>();
  const isTemplateMissing = startFrom === 'template' && !template;

  const create = () => {
    // Needed beside the disabled button, because Enter in the name field gets here without it.
    if (isTemplateMissing) return;
    const typed = name.trim();
    // A name of spaces counts as none: a template then gets undefined, a blank start gets
    // "Untitled filter". The starting point isn't passed along with a template.
    if (startFrom === 'template' && template) onUseTemplate?.(template, typed || undefined);
    else onCreate(typed || untitledFilterName, startingPoint);
  };

  const createOnEnter = (event: KeyboardEvent) => {
    // While an input method is composing, Enter confirms the characters and must not create the
    // filter.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    create();
  };

  return (
    <ModalOverlay onClose={onCancel} labelledBy={titleId}>
      <DialogCard
        width={600}
        scrollBody
        title="Start a new filter"
        titleId={titleId}
        subtitle="Pick a starting point. You can add anything else later — filters aren’t locked to one kind."
        onClose={onCancel}
        footer={
          <>
            <FooterNote isTemplateMissing={isTemplateMissing} />
            <Button variant="quiet" onClick={onCancel}>
              Cancel
            </Button>
            <Button
              variant="primary"
              disabled={isTemplateMissing}
              aria-describedby={footerNoteId}
              onClick={create}
            >
              Create filter
              <HomeArrowRightIcon size={15} />
            </Button>
          </>
        }
      >
        <div className={styles.form}>
          <StartingPoints chosen={startingPoint} onChoose={setStartingPoint} />
          <Field label="Call it">
            <TextInput
              autoFocus
              placeholder={filterNamePlaceholder}
              value={name}
              onChange={(event) => setName(event.target.value)}
              onKeyDown={createOnEnter}
              className={styles.name}
            />
          </Field>
          <Field
            label="Start from"
            hint={templateObstacle(templates.length, onUseTemplate !== undefined)}
          >
            <SegmentedControl
              aria-label="Start from"
              items={[
                { value: 'blank', label: 'Nothing yet' },
                {
                  value: 'template',
                  label: 'A template',
                  disabled: templates.length === 0 || !onUseTemplate,
                },
              ]}
              value={startFrom}
              onChange={(value) => setStartFrom(value as StartFrom)}
            />
            {/* Beside the choice: another line would move it away from under the pointer. */}
            {startFrom === 'template' && (
              <QuickTemplates
                templates={templates}
                chosen={template}
                onChoose={setTemplate}
                onShowAll={onShowTemplates}
              />
            )}
          </Field>
        </div>
      </DialogCard>
    </ModalOverlay>
  );
}

/**
 * An empty list is named first, since being able to open templates would not help then; undefined
 * leaves the field without a hint.
 */
function templateObstacle(templateCount: number, canOpen: boolean): string | undefined {
  if (templateCount === 0) return 'No templates were found in this build.';
  return canOpen ? undefined : 'This window cannot open a template — it was given no way to.';
}

interface StartingPointsProps {
  readonly chosen: StartingPointId;
  readonly onChoose: (id: StartingPointId) => void;
}

function StartingPoints({ chosen, onChoose }: StartingPointsProps) {
  // A single row, the one at tabStop, is marked as tabbable. A chosen id that isn't listed gives
  // -1, which becomes 0 so that the first row is the initial stop.
  const { tabStop, setTabStop, handleKey } = useRovingRows({
    count: startingPoints.length,
    columns: 2,
    initial: Math.max(
      startingPoints.findIndex(({ id }) => id === chosen),
      0,
    ),
  });
  return (
    <div
      role="listbox"
      aria-label="Starting point"
      className={styles.startingPoints}
      onKeyDown={handleKey}
    >
      {startingPoints.map(({ id, title, note }, place) => (
        <ListRow
          key={id}
          selected={id === chosen}
          tabbable={place === tabStop}
          icon={<StartingPointIcon id={id} />}
          label={title}
          secondary={note}
          className={classNames(styles.startingPoint, id === 'blank' && styles.blank)}
          onSelect={() => {
            onChoose(id);
            // Moves the tab stop along with the choice; without this the tabbable row could differ
            // from the one just clicked.
            setTabStop(place);
          }}
        />
      ))}
    </div>
  );
}

interface QuickTemplatesProps {
  readonly templates: readonly TemplateEntry[];
  readonly chosen: TemplateEntry | undefined;
  readonly onChoose: (template: TemplateEntry) => void;
  readonly onShowAll: () => void;
}

/**
 * Offers the first two templates in the list's order; the last button shows the full count, so
 * nine templates give two buttons and "All 9".
 */
function QuickTemplates({ templates, chosen, onChoose, onShowAll }: QuickTemplatesProps) {
  return (
    <div className={styles.templates}>
      {templates.slice(0, quickTemplateCount).map((template) => (
        <Button
          key={template.id}
          variant="quiet"
          aria-pressed={template === chosen}
          icon={<Thumbnail kind={template.category} className={styles.swatch} />}
          className={styles.template}
          onClick={() => onChoose(template)}
        >
          {template.name}
        </Button>
      ))}
      <Button variant="quiet" onClick={onShowAll}>
        All {templates.length}
      </Button>
    </div>
  );
}

/** In one place, so that the buttons stay in theirs. */
function FooterNote({ isTemplateMissing }: { readonly isTemplateMissing: boolean }) {
  // Read on every render because a hook can't be called conditionally, even when the template
  // warning takes its place.
  const previewNote = useLivePreviewNote();
  return (
    <p id={footerNoteId} className={styles.previewNote}>
      {isTemplateMissing ? 'Pick a template, or go back to “Nothing yet”.' : previewNote}
    </p>
  );
}

/** Whether the new filter will be live anywhere. */
export function useLivePreviewNote(): string {
  // A listed device wins over the running flag: one device gives the first text whatever the
  // status says, and a missing status counts as not running.
  const { devices, status } = useDevicePreviewState();
  if (devices.length > 0) return 'Your camera is running, so you’ll see it live straight away.';
  return status?.isRunning
    ? 'Live preview is running and waiting for a device to join.'
    : 'Nothing is previewing right now, so you will not see this live until something is.';
}
