/*
 * Draws the home screen: the navigation rail, a splitter, the chosen section and, on the home
 * section, the getting-started aside. Section and rail width live in the useHomeScreen store, so a
 * choice made elsewhere redraws this layout as well. Recent projects and templates are gathered
 * here once and shared by the rail's counts and the sections. Opening and creating projects and
 * logging out are passed up through the callbacks.
 */
import { useRef, useState } from 'react';
import { MyLibrarySection } from '../../account/MyLibrarySection';
import { listTemplates, type TemplateEntry } from '../../import/templates/templateCatalogue';
import { classNames } from '../../ui/controls/classNames';
import { Splitter } from '../../ui/controls/Splitter';
import type { ChecklistStepId } from '../../workbench/firstFilterChecklist';
import { useShellUi } from '../../workbench/shellUi';
import styles from './HomeLayout.module.css';
import { homeRailBounds, useHomeScreen } from './homeScreen';
import { ProjectsSection } from './projects/ProjectsSection';
import { useRecentProjectRows } from './projects/recentProjectRows';
import { HomeRail } from './rail/HomeRail';
import sectionStyles from './Section.module.css';
import { SectionNotice } from './SectionNotice';
import { useSearchShortcut } from './searchShortcut';
import { GettingStartedAside } from './start/GettingStartedAside';
import { HomeSection } from './start/HomeSection';
import type { StartingPointId } from './startingPoints';
import { TemplatesSection } from './templates/TemplatesSection';
import { isHandAuthored } from './templates/templateRows';

export interface HomeLayoutProps {
  /** Draws a frame around the home screen. */
  readonly framed?: boolean;
  readonly accountName?: string;
  /**
   * Has no default: the rail receives undefined when the caller gives none.
   */
  readonly onLogout?: () => void;
  /** Milliseconds since the epoch. */
  readonly now?: number;
  readonly onOpenProject?: (path: string) => void;
  readonly onRevealProject?: (path: string) => void;
  readonly onOpenFile?: () => void;
  readonly onNewProject?: (startingPoint: StartingPointId) => void;
  readonly onUseTemplate?: (template: TemplateEntry, name?: string) => void;
  readonly onAskAi?: (text: string) => void;
}

/**
 * Stands in for a callback the caller left out, so the sections can call theirs without a check.
 */
const doNothing = () => {};
const suggestionCount = 3;

/** What the window shows while no filter is being edited. */
export function HomeLayout({
  framed = false,
  accountName = 'You',
  onLogout,
  now = Date.now(),
  onOpenProject = doNothing,
  onRevealProject = doNothing,
  onOpenFile = doNothing,
  onNewProject = doNothing,
  onUseTemplate = doNothing,
  onAskAi = doNothing,
}: HomeLayoutProps) {
  const theme = useShellUi((shell) => shell.theme);
  const section = useHomeScreen((home) => home.section);
  const railW = useHomeScreen((home) => home.railW);
  const { setSection, setRailW } = useHomeScreen.getState();
  const { rows, forget } = useRecentProjectRows();
  // Passing the function itself makes React call it for the initial state only, so the list keeps
  // its identity between renders.
  const [templates] = useState(listTemplates);
  // The rail's count and the aside's suggestions use this subset, while the templates section gets
  // the full list.
  const handAuthored = templates.filter(isHandAuthored);

  // Whichever section has a search field puts it here.
  const searchRef = useRef<HTMLInputElement>(null);
  useSearchShortcut(searchRef);

  // Shared by the home and projects sections, so both show the same rows and act on them alike.
  const projects = {
    rows,
    now,
    searchRef,
    onNewProject,
    onOpen: onOpenProject,
    onReveal: onRevealProject,
    onForget: forget,
  };
  // Passes on the template alone, so that no further argument from a section is taken for the
  // optional name.
  const openTemplate = (template: TemplateEntry) => onUseTemplate(template);

  const continueWith = (step: ChecklistStepId) => {
    // Steps other than these two lead to a new blank project.
    if (step === 'openedTemplate') setSection('templates');
    else if (step === 'connectedPhone') useShellUi.getState().setLivePreviewSetupOpen(true);
    else onNewProject('blank');
  };

  const drawSection = () => {
    switch (section) {
      case 'home':
        return (
          <HomeSection
            {...projects}
            accountName={accountName}
            onOpenFile={onOpenFile}
            onAskAi={onAskAi}
          />
        );
      case 'projects':
        return <ProjectsSection {...projects} />;
      case 'library':
        return (
          <div className={sectionStyles.section}>
            <MyLibrarySection searchRef={searchRef} />
          </div>
        );
      case 'templates':
        return (
          <TemplatesSection
            templates={templates}
            searchRef={searchRef}
            onUseTemplate={openTemplate}
            onNewProject={onNewProject}
          />
        );
      // Any section without a case above gets a notice, so a new one needs its case here to show
      // content.
      default:
        return <SectionNotice section={section} />;
    }
  };

  // Keying main by the section makes React build it anew on each change, so local state and scroll
  // position don't carry over from one section to the next.
  return (
    <div data-theme={theme} className={classNames(styles.home, framed && styles.framed)}>
      <div className={styles.rail} style={{ width: railW }}>
        <HomeRail
          projectCount={rows.length}
          templateCount={handAuthored.length}
          accountName={accountName}
          onLogout={onLogout}
          onNewProject={() => onNewProject('blank')}
        />
      </div>
      <Splitter
        axis="x"
        direction={1}
        label="Resize the navigation rail"
        forRegion="rail"
        bounds={homeRailBounds}
        value={railW}
        onChange={setRailW}
      />
      <main key={section} className={styles.main}>
        {drawSection()}
      </main>
      {section === 'home' && (
        <GettingStartedAside
          templates={handAuthored.slice(0, suggestionCount)}
          onUseTemplate={openTemplate}
          onContinue={continueWith}
        />
      )}
    </div>
  );
}
