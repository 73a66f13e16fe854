/*
 * Renders the finished API reference model: a note with the contract version, the draft's problems
 * if there are any, the sections and what is unavailable. It holds no state and works nothing out,
 * so what is listed is decided where the model is built.
 */
import { ApiEntryRow } from '../../../ui/modal/ApiEntryRow';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import type { ApiReferenceModel } from '../buildApiReference';
import styles from './ShaderApiSheet.module.css';

/**
 * A problem's severity is also the name of its style class, so a new severity needs a class in the
 * style sheet. Problems are keyed by message, and sections and entries by id, so these must differ
 * within their list.
 */
export function ApiReferenceView({ model }: { readonly model: ApiReferenceModel }) {
  const { contractVersion, problems, sections, unsupported } = model;
  return (
    <>
      <div className={styles.note}>
        <p>
          Studio-generated author API for the selected runtime. Everything here is already declared
          in your file by the header Studio writes.
        </p>
        <p>
          Contract {contractVersion}. Nothing the catalogue marks dead, degenerate or unmapped is
          listed above — the header will not declare it, so you cannot call it.
        </p>
      </div>
      {problems.length > 0 && (
        <section className={styles.section}>
          <SectionLabel aside="from the header generator">Problems with this draft</SectionLabel>
          {problems.map(({ severity, message }) => (
            <p key={message} className={styles[severity]}>
              {message}
            </p>
          ))}
        </section>
      )}
      {sections.map(({ id, title, aside, entries, emptyNote }) => (
        <section key={id} className={styles.section}>
          <SectionLabel aside={aside}>{title}</SectionLabel>
          {entries.length === 0 && <p className={styles.text}>{emptyNote}</p>}
          {entries.map((entry) => (
            <ApiEntryRow key={entry.id} {...entry} />
          ))}
        </section>
      ))}
      <section className={styles.section}>
        <SectionLabel>Not available here</SectionLabel>
        <p className={styles.text}>{unsupported}</p>
      </section>
    </>
  );
}
