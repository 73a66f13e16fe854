/*
 * Draws a panel section whose heading button folds and unfolds its content. The open state lives
 * here and reaches the styles through `data-open`, while a generated id ties the button to the
 * part it controls. Folded children stay mounted, and `inert` keeps focus and clicks away from
 * them.
 */
import { ChevronDown } from 'lucide-react';
import { type ReactNode, type Ref, useId, useState } from 'react';
import { icon } from '../icons/icon';
import styles from './CollapsibleSection.module.css';

interface CollapsibleSectionProps {
  readonly title: string;
  /**
   * Read at the first drawing only; a later change doesn't move the section.
   */
  readonly defaultOpen?: boolean;
  readonly icon?: ReactNode;
  readonly headingRef?: Ref<HTMLButtonElement>;
  readonly children: ReactNode;
}

const ChevronIcon = icon(ChevronDown, 14);

/** A titled part of a panel that folds away; what is in it keeps its state meanwhile. */
export function CollapsibleSection(props: CollapsibleSectionProps) {
  // Renamed because `icon` is already the imported function that makes the chevron.
  const { title, defaultOpen = true, icon: titleIcon, headingRef, children } = props;
  const [isOpen, setOpen] = useState(defaultOpen);
  const contentId = useId();
  return (
    <section className={styles.section} data-open={isOpen}>
      <h3 className={styles.heading}>
        <button
          ref={headingRef}
          type="button"
          aria-expanded={isOpen}
          aria-controls={contentId}
          className={styles.toggle}
          onClick={() => setOpen(!isOpen)}
        >
          <ChevronIcon className={styles.chevron} />
          {titleIcon}
          {title}
        </button>
      </h3>
      <div id={contentId} inert={!isOpen} className={styles.fold}>
        <div className={styles.content}>{children}</div>
      </div>
    </section>
  );
}
