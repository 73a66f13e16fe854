/*
 * Shows the signed-in author's uploaded filters with a search field and a refresh button. The hook
 * supplies the records, the loading and error state and the actions, while this component holds
 * just the search text and derives the visible rows on each render. Deletion passes from a table
 * row through a confirmation to the hook's remove.
 */
import { RefreshCw } from 'lucide-react';
import { type ReactNode, type Ref, useState } from 'react';
import { Button } from '../ui/controls/Button';
import { SearchField } from '../ui/controls/SearchField';
import { icon } from '../ui/icons/icon';
import { LibraryTable } from './LibraryTable';
import styles from './MyLibrarySection.module.css';
import type { LibraryFilter } from './studioFilters';
import { useLibraryFilters } from './useLibraryFilters';

interface MyLibrarySectionProps {
  /** Lets the home screen put the cursor into the search field. */
  readonly searchRef?: Ref<HTMLInputElement>;
}

const RefreshIcon = icon(RefreshCw, 14);

/** The filters that the author has uploaded. */
export function MyLibrarySection({ searchRef }: MyLibrarySectionProps) {
  const { signedIn, filters, error, loading, load, remove } = useLibraryFilters();
  const [query, setQuery] = useState('');
  // A query of blanks counts as no query: it trims to nothing, which every name includes, so the
  // whole list stays.
  const wanted = query.trim().toLowerCase();
  const found = filters.filter(({ name }) => name.toLowerCase().includes(wanted));

  // The browser's dialog blocks until it is answered, so nothing is removed before the author
  // agrees. The result of remove isn't awaited here.
  const confirmRemove = (filter: LibraryFilter) => {
    const question = `Delete “${filter.name}” from your library? This can’t be undone.`;
    if (window.confirm(question)) void remove(filter);
  };

  // The order of these checks decides what wins. Being signed out hides any error or records, and
  // an error replaces the table even when records are held.
  const drawBody = () => {
    if (!signedIn) {
      return (
        <Notice
          title="Sign in to see your library"
          text="Your uploaded filters live on your Kelvra account."
        />
      );
    }
    if (error) {
      return (
        <Notice title="Could not load your library" text={error}>
          <Button onClick={load}>Try again</Button>
        </Notice>
      );
    }
    // The loading text is for an empty list only, so a refresh leaves the present rows on screen.
    if (loading && filters.length === 0) {
      return (
        <p role="status" className={styles.loading}>
          Loading your library…
        </p>
      );
    }
    if (found.length > 0) return <LibraryTable filters={found} onDelete={confirmRemove} />;
    // With no query the search drops nothing, so an empty result here means that the library
    // itself is empty.
    return wanted ? (
      <Notice title="No matches" text="No filter matches that search." />
    ) : (
      <Notice
        title="Nothing uploaded yet"
        text="Build a filter, then use Export → Upload to My Library to publish it here."
      />
    );
  };

  return (
    <section className={styles.section} aria-labelledby="my-library-heading">
      <header className={styles.header}>
        <div className={styles.intro}>
          <h1 id="my-library-heading" className={styles.heading}>
            My Library
          </h1>
          <p className={styles.lead}>
            Filters you have uploaded from Studio. Add one to a project in the Kelvra Console.
          </p>
        </div>
        <SearchField
          searchRef={searchRef}
          label="Search your library"
          placeholder="Search filters"
          value={query}
          onChange={setQuery}
        />
        <Button
          variant="quiet"
          icon={<RefreshIcon />}
          disabled={loading || !signedIn}
          onClick={load}
        >
          {loading ? 'Loading' : 'Refresh'}
        </Button>
      </header>
      {drawBody()}
    </section>
  );
}

interface NoticeProps {
  readonly title: string;
  readonly text: string;
  readonly children?: ReactNode;
}

function Notice({ title, text, children }: NoticeProps) {
  return (
    <div role="status" className={styles.notice}>
      <h2 className={styles.noticeTitle}>{title}</h2>
      <p>{text}</p>
      {children}
    </div>
  );
}
