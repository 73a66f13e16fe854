import { BrandMark } from '../../../ui/controls/BrandMark';
import { Button } from '../../../ui/controls/Button';
import { classNames } from '../../../ui/controls/classNames';
import { IconButton } from '../../../ui/controls/IconButton';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { shellModeOptions } from '../../../workbench/shellModeOptions';
import { type ShellMode, useShellUi } from '../../../workbench/shellUi';
import { HomeCameraIcon, HomeMoonIcon, HomePlusIcon, HomeSunIcon, SignOutIcon } from '../homeIcons';
import { useHomeScreen } from '../homeScreen';
import { type HomeSectionId, homeSectionIcons, homeSections } from '../homeSections';
import { useDevicePreviewSummary } from './devicePreviewSummary';
import styles from './HomeRail.module.css';
import { nameInitials } from './nameInitials';

interface HomeRailProps {
  readonly projectCount: number;
  readonly templateCount: number;
  readonly accountName: string;
  readonly onLogout?: () => void;
  readonly onNewProject: () => void;
}

/** The home screen's sections, then the program's own settings, devices and account. */
export function HomeRail(props: HomeRailProps) {
  const { projectCount, templateCount, accountName, onLogout, onNewProject } = props;
  return (
    <div className={styles.rail}>
      <div className={styles.brand}>
        <BrandMark size={26} />
        <p>
          Kelvra <span className={styles.product}>Studio</span>
        </p>
      </div>
      <Button variant="primary" icon={<HomePlusIcon size={14} />} onClick={onNewProject}>
        New filter
      </Button>
      <Sections counts={{ projects: projectCount, templates: templateCount }} />
      <EditorControls />
      <DevicePreview />
      <Account name={accountName} onLogout={onLogout} />
    </div>
  );
}

interface SectionsProps {
  readonly counts: Readonly<Partial<Record<HomeSectionId, number>>>;
}

function Sections({ counts }: SectionsProps) {
  const current = useHomeScreen((home) => home.section);
  const { setSection } = useHomeScreen.getState();
  return (
    <nav aria-label="Studio" className={styles.sections}>
      {homeSections.map(({ id, label }) => {
        const Icon = homeSectionIcons[id];
        return (
          <Button
            key={id}
            variant="quiet"
            icon={<Icon />}
            aria-current={id === current ? 'page' : undefined}
            className={classNames(styles.section, id === current && styles.current)}
            onClick={() => setSection(id)}
          >
            <span className={styles.label}>{label}</span>
            {counts[id] !== undefined && <span className={styles.count}>{counts[id]}</span>}
          </Button>
        );
      })}
    </nav>
  );
}

const modeNotes: Readonly<Record<ShellMode, string>> = {
  guided: 'Guided hides shader code, bones and scripts until you ask for them.',
  everything: 'Everything shows shader code, bones and scripts alongside the rest.',
};

function EditorControls() {
  const mode = useShellUi((shell) => shell.mode);
  const { setMode } = useShellUi.getState();
  return (
    <div className={styles.controls}>
      <p className={styles.caption}>Editor controls</p>
      <SegmentedControl
        aria-label="Editor controls"
        items={shellModeOptions}
        value={mode}
        onChange={(value) => setMode(value as ShellMode)}
      />
      <p className={styles.note}>{modeNotes[mode]}</p>
    </div>
  );
}

function DevicePreview() {
  const { name, state, tone } = useDevicePreviewSummary();
  return (
    <div className={styles.devices}>
      <HomeCameraIcon />
      <span className={styles.label}>{name}</span>
      <StatusPill tone={tone}>{state}</StatusPill>
    </div>
  );
}

function Account({ name, onLogout }: { readonly name: string; readonly onLogout?: () => void }) {
  const isDark = useShellUi((shell) => shell.theme) === 'dark';
  const { toggleTheme } = useShellUi.getState();
  return (
    <div className={styles.account}>
      <span aria-hidden className={styles.avatar}>
        {nameInitials(name)}
      </span>
      <span className={styles.label}>{name}</span>
      <IconButton
        label={`Switch to the ${isDark ? 'light' : 'dark'} theme`}
        className={styles.tool}
        onClick={toggleTheme}
      >
        {isDark ? <HomeSunIcon /> : <HomeMoonIcon />}
      </IconButton>
      {onLogout && (
        <IconButton label="Sign out" className={styles.tool} onClick={onLogout}>
          <SignOutIcon />
        </IconButton>
      )}
    </div>
  );
}
