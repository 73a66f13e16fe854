/*
 * Shows the recent projects as a table that can be searched, filtered by content and sorted. The
 * rows come from the caller, while query, filter and order live in the useHomeScreen store and so
 * are still set when the author returns to the section. Each render derives the visible rows from
 * both, and the controls write back to the store, which brings the next render. An empty list and
 * a search without matches get different messages.
 */
import type { Ref } from 'react';
import type { ContentKind } from '../../../document/stack/projectContents';
import { Button } from '../../../ui/controls/Button';
import { SearchField } from '../../../ui/controls/SearchField';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { Select } from '../../../ui/controls/Select';
import { HomePlusIcon } from '../homeIcons';
import { useHomeScreen } from '../homeScreen';
import styles from '../Section.module.css';
import { SectionHeader } from '../SectionHeader';
import { ProjectsTable } from './ProjectsTable';
import type { ProjectActions } from './projectActions';
import {
  contentFilterChoices,
  holdsKind,
  isUnmeasured,
  type ProjectSort,
  projectMatches,
  projectSortOptions,
  sortProjectRows,
} from './projectRows';
import type { RecentProjectRow } from './recentProjectRows';

/**
 * The file actions are inherited from ProjectActions; this section does not call them itself but
 * hands them on to the table.
 */
interface ProjectsSectionProps extends ProjectActions {
  readonly rows: readonly RecentProjectRow[];
  readonly now: number;
  readonly searchRef: Ref<HTMLInputElement>;
  /**
   * The button here passes "blank", so a new filter begins without a kind chosen for it.
   */
  readonly onNewProject: (startingPoint: 'blank') => void;
}

/** Every project that was saved on this machine lately. */
export function ProjectsSection(props: ProjectsSectionProps) {
  // What is left in actions is onOpen, onReveal and onForget. A prop added to this component must
  // be taken out here, or it travels on to ProjectsTable.
  const { rows, now, searchRef, onNewProject, ...actions } = props;
  // Called without a selector, the hook renders this section again on each change of the store.
  // The rest object is there for its setters.
  const { projectQuery, projectFilter, projectSort, ...home } = useHomeScreen();
  // Counted over all rows and not just the visible ones, so the line under the title does not
  // change with the search.
  const unmeasured = rows.filter(isUnmeasured).length;
  // Built from the unfiltered rows; taken from the visible ones, the choices would shrink as soon
  // as a filter was set.
  const choices = contentFilterChoices(rows);
  // A row has to pass both the query and the filter, and a null filter lets each row through. With
  // 5 rows, 3 matching the query and 1 of those holding the kind, the status reads "1 of 5
  // projects shown."
  const shown = sortProjectRows(
    rows.filter(
      (row) =>
        projectMatches(row, projectQuery) && (!projectFilter || holdsKind(row, projectFilter)),
    ),
    projectSort,
  );

  return (
    <section aria-labelledby="projects-title" className={styles.section}>
      <SectionHeader
        title="Projects"
        titleId="projects-title"
        lead={`Every filter Studio has opened on this machine. Size and targets are measured by opening the package — ${unmeasured > 0 ? `${unmeasured} still to go.` : 'all done.'}`}
      >
        <SearchField
          searchRef={searchRef}
          label="Search projects"
          value={projectQuery}
          onChange={home.setProjectQuery}
        />
        <Button
          variant="primary"
          icon={<HomePlusIcon size={14} />}
          onClick={() => onNewProject('blank')}
        >
          New filter
        </Button>
      </SectionHeader>

      <div className={styles.filters}>
        {/* A filter that is set must stay within reach, whatever the projects hold by now. */}
        {(choices.length > 1 || projectFilter) && (
          <SegmentedControl
            aria-label="Filter by what is in the project"
            items={choices}
            value={projectFilter ?? 'all'}
            onChange={(value) =>
              home.setProjectFilter(value === 'all' ? null : (value as ContentKind))
            }
          />
        )}
        <Select
          aria-label="Sort projects"
          options={projectSortOptions}
          value={projectSort}
          onChange={(value) => home.setProjectSort(value as ProjectSort)}
          className={styles.sort}
        />
      </div>
      <p role="status" className={styles.hidden}>
        {shown.length} of {rows.length} projects shown.
      </p>

      {rows.length === 0 && (
        <p className={styles.empty}>
          No projects yet. Studio lists the filters it has opened on this machine; make one, or open
          a .kelvraproj from disk.
        </p>
      )}
      {rows.length > 0 && <ProjectsTable rows={shown} now={now} {...actions} />}
      {rows.length > 0 && shown.length === 0 && (
        <p className={styles.empty}>
          Nothing matches. {unmeasured > 0 && `${unmeasured} project(s) are still being measured.`}
        </p>
      )}
    </section>
  );
}
