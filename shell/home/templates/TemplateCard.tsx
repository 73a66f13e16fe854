/*
 * Draws the entries of the template gallery: a card for a template, with picture, category, words
 * and a Use button, and a card for starting empty. Both render an `li`, so they belong directly
 * inside a list. Neither keeps state; choices go out through the callbacks.
 */
import type { TemplateEntry } from '../../../import/templates/templateCatalogue';
import { Button } from '../../../ui/controls/Button';
import { HomePlusIcon } from '../homeIcons';
import { Thumbnail } from '../Thumbnail';
import styles from './TemplateCard.module.css';

interface TemplateCardProps {
  readonly template: TemplateEntry;
  readonly onUse: (template: TemplateEntry) => void;
}

export function TemplateCard({ template, onUse }: TemplateCardProps) {
  // An empty `description` is replaced on the card by `template.contents.label`, and the tooltip
  // is then left out, as it would have no text to repeat.
  const { name, description, thumbnail, category, categoryLabel, categoryColour } = template;
  return (
    <li className={styles.card}>
      <div className={styles.picture}>
        <Thumbnail picture={thumbnail} kind={category} className={styles.thumbnail} />
        <span className={styles.category}>
          <span aria-hidden className={styles.dot} style={{ background: categoryColour }} />
          {categoryLabel}
        </span>
      </div>
      <div className={styles.words}>
        <h2 className={styles.name}>{name}</h2>
        <p className={styles.note} title={description || undefined}>
          {description || template.contents.label}
        </p>
      </div>
      <Button aria-label={`Use ${name}`} className={styles.use} onClick={() => onUse(template)}>
        Use
      </Button>
    </li>
  );
}

/**
 * The whole card is a single button, unlike `TemplateCard`, where just the Use button reacts.
 */
export function EmptyProjectCard({ onStart }: { readonly onStart: () => void }) {
  return (
    <li className={styles.emptyCard}>
      <button type="button" className={styles.empty} onClick={onStart}>
        <HomePlusIcon size={22} className={styles.plus} />
        <span className={styles.name}>Empty project</span>
        <span className={styles.emptyNote}>Build it up yourself</span>
      </button>
    </li>
  );
}
