import { layerCountLabel } from '../../../document/stack/layerCountLabel';
import type { TemplateEntry } from '../../../import/templates/templateCatalogue';
import { Button } from '../../../ui/controls/Button';
import { classNames } from '../../../ui/controls/classNames';
import { ListRow } from '../../../ui/controls/ListRow';
import { useRovingRows } from '../../../ui/controls/rovingRows';
import { CheckIcon } from '../../../ui/modal/dialogIcons';
import {
  type ChecklistStepId,
  useFirstFilterChecklist,
} from '../../../workbench/firstFilterChecklist';
import { Thumbnail } from '../Thumbnail';
import styles from './GettingStartedAside.module.css';

interface GettingStartedAsideProps {
  readonly templates: readonly TemplateEntry[];
  readonly onUseTemplate: (template: TemplateEntry) => void;
  readonly onContinue: (step: ChecklistStepId) => void;
}

/** A hand for those who are new: what to try, and filters to take apart. */
export function GettingStartedAside({
  templates,
  onUseTemplate,
  onContinue,
}: GettingStartedAsideProps) {
  const isComplete = useFirstFilterChecklist((checklist) => checklist.complete);
  return (
    <aside aria-label="Getting started" className={styles.aside}>
      {!isComplete && <FirstFilter onContinue={onContinue} />}
      {templates.length > 0 && <Suggestions templates={templates} onUse={onUseTemplate} />}
    </aside>
  );
}

function FirstFilter({ onContinue }: Pick<GettingStartedAsideProps, 'onContinue'>) {
  const { steps, next } = useFirstFilterChecklist();
  const done = steps.filter((step) => step.done).length;
  return (
    <section aria-labelledby="first-filter-title" className={styles.card}>
      <header className={styles.header}>
        <h2 id="first-filter-title" className={styles.title}>
          Your first filter
        </h2>
        <span className={styles.count}>
          {done} of {steps.length} done
        </span>
      </header>
      <div
        role="progressbar"
        aria-label={`${done} of ${steps.length} steps done`}
        aria-valuemin={0}
        aria-valuemax={steps.length}
        aria-valuenow={done}
        className={styles.progress}
      >
        <span style={{ width: `${(100 * done) / steps.length}%` }} />
      </div>
      <ol className={styles.steps}>
        {steps.map((step) => (
          <li key={step.id} className={classNames(step.done && styles.done)}>
            <span className={styles.tick}>{step.done && <CheckIcon size={11} />}</span>
            {step.done ? <s>{step.label}</s> : step.label}
          </li>
        ))}
      </ol>
      {next && <Button onClick={() => onContinue(next.id)}>Continue</Button>}
    </section>
  );
}

interface SuggestionsProps {
  readonly templates: readonly TemplateEntry[];
  readonly onUse: (template: TemplateEntry) => void;
}

function Suggestions({ templates, onUse }: SuggestionsProps) {
  const { tabStop, handleKey } = useRovingRows({ count: templates.length });
  return (
    <section className={styles.suggestions}>
      <h2 className={styles.title}>Templates for you</h2>
      <div role="listbox" aria-label="Templates for you" onKeyDown={handleKey}>
        {templates.map((template, place) => (
          <ListRow
            key={template.id}
            tabbable={place === tabStop}
            className={styles.template}
            icon={
              <Thumbnail
                picture={template.thumbnail}
                kind={template.category}
                className={styles.thumbnail}
              />
            }
            label={template.name}
            secondary={layerCountLabel(template)}
            onSelect={() => onUse(template)}
          />
        ))}
      </div>
    </section>
  );
}
