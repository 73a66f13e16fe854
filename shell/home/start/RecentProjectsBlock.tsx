/*
 * Shows the first few recent projects that match the home search, as cards or as a list. The query
 * and the layout live in the home screen's store, so the buttons here write to that store and the
 * block redraws from it. Both views get the same cut rows.
 */
import { Button } from '../../../ui/controls/Button';
import { useHomeScreen } from '../homeScreen';
import type { ProjectActions } from '../projects/projectActions';
import { projectMatches } from '../projects/projectRows';
import type { RecentProjectRow } from '../projects/recentProjectRows';
import styles from '../Section.module.css';
import { Block } from './Block';
import { RecentCards } from './RecentCards';
import { RecentList } from './RecentList';

interface RecentProjectsBlockProps extends ProjectActions {
  readonly rows: readonly RecentProjectRow[];
  readonly now: number;
}

const shownCount = 4;

export function RecentProjectsBlock({ rows, now, ...actions }: RecentProjectsBlockProps) {
  const query = useHomeScreen((home) => home.query);
  const isGrid = useHomeScreen((home) => home.recentsLayout) === 'grid';
  // Setters are read without subscribing; the two hook calls above are what redraw the block.
  const { setSection, setRecentsLayout } = useHomeScreen.getState();
  // Filtering comes before the cut, so a search reaches projects beyond the first four: if only
  // the sixth of seven rows matches, that one is shown.
  const shown = rows.filter((row) => projectMatches(row, query)).slice(0, shownCount);

  // An empty `shown` has two causes, told apart by the unfiltered `rows`: a search without
  // matches, or no projects at all.
  const drawProjects = () => {
    if (shown.length === 0) {
      return (
        <p className={styles.empty}>
          {rows.length > 0
            ? 'Nothing matches that search.'
            : 'Nothing here yet. Start a filter above, or open a .kelvraproj from disk.'}
        </p>
      );
    }
    return isGrid ? (
      <RecentCards rows={shown} now={now} onOpen={actions.onOpen} />
    ) : (
      <RecentList rows={shown} now={now} {...actions} />
    );
  };

  return (
    <Block
      title="Pick up where you left off"
      tools={
        <>
          <Button variant="quiet" onClick={() => setSection('projects')}>
            {rows.length > 0 ? `All ${rows.length} projects` : 'All projects'}
          </Button>
          <Button
            variant="quiet"
            aria-pressed={isGrid}
            onClick={() => setRecentsLayout(isGrid ? 'list' : 'grid')}
          >
            {isGrid ? 'Show as a list' : 'Show as a grid'}
          </Button>
        </>
      }
    >
      {drawProjects()}
    </Block>
  );
}
