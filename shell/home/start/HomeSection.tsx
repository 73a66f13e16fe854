import type { Ref } from 'react';
import { Button } from '../../../ui/controls/Button';
import { SearchField } from '../../../ui/controls/SearchField';
import { HomeOpenFileIcon } from '../homeIcons';
import { useHomeScreen } from '../homeScreen';
import { homeGreeting, homeSummaryLine } from '../homeTexts';
import type { ProjectActions } from '../projects/projectActions';
import type { RecentProjectRow } from '../projects/recentProjectRows';
import styles from '../Section.module.css';
import { SectionHeader } from '../SectionHeader';
import type { StartingPointId } from '../startingPoints';
import { AiPrompt } from './AiPrompt';
import { RecentProjectsBlock } from './RecentProjectsBlock';
import { StarterTiles } from './StarterTiles';

interface HomeSectionProps extends ProjectActions {
  readonly rows: readonly RecentProjectRow[];
  readonly now: number;
  readonly accountName: string;
  readonly searchRef: Ref<HTMLInputElement>;
  readonly onOpenFile: () => void;
  readonly onNewProject: (startingPoint: StartingPointId) => void;
  readonly onAskAi: (text: string) => void;
}

/** Where a session begins: ask, start something, or go on with what was open last. */
export function HomeSection(props: HomeSectionProps) {
  const { rows, now, accountName, searchRef, onOpenFile, onNewProject, onAskAi, ...actions } =
    props;
  const query = useHomeScreen((home) => home.query);
  const { setQuery } = useHomeScreen.getState();
  const [firstName] = accountName.trim().split(/\s+/);

  return (
    <section aria-labelledby="home-title" className={styles.section}>
      <SectionHeader
        title={`${homeGreeting(now)}, ${firstName}`}
        titleId="home-title"
        lead={homeSummaryLine(rows.length, rows[0]?.lastOpened, now)}
      >
        <SearchField
          searchRef={searchRef}
          label="Search projects and templates"
          value={query}
          onChange={setQuery}
          keyHint="⌘K"
        />
        <Button icon={<HomeOpenFileIcon size={15} />} onClick={onOpenFile}>
          Open file
        </Button>
      </SectionHeader>
      <AiPrompt onAsk={onAskAi} />
      <StarterTiles onNewProject={onNewProject} />
      <RecentProjectsBlock rows={rows} now={now} {...actions} />
    </section>
  );
}
