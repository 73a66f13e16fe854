/*
 * Fills a section that has no content with an icon, a title and a body, all looked up by a section
 * id whose type admits just the ids that have a text.
 */
import { homeSectionIcons, homeSectionNotices, type NoticeSectionId } from './homeSections';
import styles from './SectionNotice.module.css';

/** Says why a section has nothing to show. */
export function SectionNotice({ section }: { readonly section: NoticeSectionId }) {
  const Icon = homeSectionIcons[section];
  const { title, body } = homeSectionNotices[section];
  return (
    <section aria-label={title} className={styles.notice}>
      <Icon size={22} className={styles.icon} />
      <h1 className={styles.title}>{title}</h1>
      <p className={styles.body}>{body}</p>
    </section>
  );
}
