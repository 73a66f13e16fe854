/*
 * Fills the main area with two ways to begin, a new filter or a saved project, and a list of
 * recent projects. The list and the count of running tasks come from the classic window store, and
 * while a task runs nothing here can open a project. Clicks go to the same file commands that the
 * header bar uses. Removing a recent entry changes the record first and then reloads the store,
 * which draws the list again.
 */
import { FolderOpen, Plus, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { BrandMark } from '../../../ui/controls/BrandMark';
import { IconButton } from '../../../ui/controls/IconButton';
import { icon } from '../../../ui/icons/icon';
import { type RecentProjectEntry, removeRecentProject } from '../../recents/recentProjects';
import { shortenPath } from '../../recents/shortenPath';
import { reloadRecentProjects, useClassicWindow } from '../classicWindow';
import { newFilter, openFilter } from './fileCommands';
import styles from './StartScreen.module.css';

/**
 * Made once, outside the components: an icon component created during a render would be a new type
 * each time, and React would mount it afresh.
 */
const NewIcon = icon(Plus, 18);
const OpenIcon = icon(FolderOpen, 18);
const RemoveIcon = icon(X, 13);

/**
 * Each text is also the React key of its list item, so no two may be equal.
 */
const strengths = [
  '3D model alignment',
  'GLB / GLTF',
  'Blendshapes',
  'PBR materials',
  '.kelvra export',
];

/** Stands in the editor's place while no project is open. */
export function StartScreen() {
  // Holds back opening, from the large button as well as from the recent rows. Creating a new
  // filter stays possible.
  const isBusy = useClassicWindow(({ running }) => running > 0);
  const recentProjects = useClassicWindow((store) => store.recentProjects);
  return (
    <main className={styles.screen}>
      <div className={styles.heading}>
        <BrandMark size={40} />
        <h1 className={styles.title}>Kelvra Studio</h1>
        <p className={styles.dim}>
          Create and edit professional AR face filters for the Kelvra SDK
        </p>
      </div>
      <div className={styles.columns}>
        <section aria-labelledby="classic-start" className={styles.column}>
          <h2 id="classic-start" className={styles.caption}>
            Start
          </h2>
          <LargeButton
            icon={<NewIcon />}
            label="Create New Filter"
            note="Start a fresh AR filter project"
            onClick={newFilter}
          />
          <LargeButton
            icon={<OpenIcon />}
            label="Open Project"
            note="Resume a saved .kelvraproj"
            disabled={isBusy}
            onClick={() => openFilter()}
          />
          <ul className={styles.chips}>
            {strengths.map((strength) => (
              <li key={strength}>{strength}</li>
            ))}
          </ul>
        </section>
        <section aria-labelledby="classic-recent" className={styles.column}>
          <h2 id="classic-recent" className={styles.caption}>
            Recent
          </h2>
          {recentProjects.length === 0 ? (
            <div className={styles.empty}>
              <p>No recent projects</p>
              <p className={styles.dim}>Create or open a project to get started</p>
            </div>
          ) : (
            <ul className={styles.recents}>
              {recentProjects.map((entry) => (
                <RecentRow key={entry.path} entry={entry} disabled={isBusy} />
              ))}
            </ul>
          )}
        </section>
      </div>
    </main>
  );
}

/**
 * `disabled` may be left out, as the button for a new filter does; undefined then counts as
 * enabled.
 */
interface LargeButtonProps {
  readonly icon: ReactNode;
  readonly label: string;
  readonly note: string;
  readonly disabled?: boolean;
  readonly onClick: () => void;
}

/**
 * Uses `aria-disabled` instead of `disabled`, so the button can still take the focus. The browser
 * goes on sending clicks to such a button, which is why the handler checks `disabled` itself.
 * `disabled || undefined` leaves the attribute out when the button is enabled. The prop `icon` is
 * renamed because the module already imports a function of that name.
 */
const LargeButton = ({ icon: sign, label, note, disabled, onClick }: LargeButtonProps) => (
  <button
    type="button"
    aria-disabled={disabled || undefined}
    className={styles.large}
    onClick={() => !disabled && onClick()}
  >
    <span className={styles.sign}>{sign}</span>
    <span>
      <span className={styles.label}>{label}</span>
      <span className={styles.note}>{note}</span>
    </span>
  </button>
);

/**
 * The list uses `entry.path` as the React key, which asks for one entry per path.
 */
interface RecentRowProps {
  readonly entry: RecentProjectEntry;
  readonly disabled: boolean;
}

/**
 * Opens its project by path, without the file picker. If that fails, `openFilter` takes the path
 * off the recent list, so the row goes away; declining to discard unsaved changes leaves it where
 * it is. The full path is in the tooltip, since the row shows a shortened one.
 */
function RecentRow({ entry: { path, name }, disabled }: RecentRowProps) {
  // Works while a task runs too, as `disabled` holds back only the button that opens.
  const remove = () => {
    removeRecentProject(path);
    // The rows are drawn from the classic window store, so the removal shows only after this
    // reload.
    reloadRecentProjects();
  };
  return (
    <li className={styles.recent}>
      <button
        type="button"
        title={path}
        aria-disabled={disabled || undefined}
        className={styles.open}
        onClick={() => !disabled && openFilter(path)}
      >
        <span className={styles.label}>{name}</span>
        <span className={styles.note}>{shortenPath(path)}</span>
      </button>
      <IconButton
        label={`Remove ${name} from recent`}
        title="Remove from recent"
        className={styles.remove}
        onClick={remove}
      >
        <RemoveIcon />
      </IconButton>
    </li>
  );
}
