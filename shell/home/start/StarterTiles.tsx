/*
 * Draws the home screen's starting points as tiles, in the order of `homeStartTiles`, and reports
 * the chosen one by its id. Texts come from that table and icons from `StartingPointIcon`, so a
 * new tile needs no change here.
 */
import { classNames } from '../../../ui/controls/classNames';
import { StartingPointIcon } from '../StartingPointIcon';
import { homeStartTiles, type StartingPointId } from '../startingPoints';
import { Block } from './Block';
import styles from './StarterTiles.module.css';

interface StarterTilesProps {
  /**
   * Also called for the `blank` tile, which differs here in its styling only.
   */
  readonly onNewProject: (startingPoint: StartingPointId) => void;
}

export function StarterTiles({ onNewProject }: StarterTilesProps) {
  return (
    <Block
      title="Or start it yourself"
      note="Pick a starting point. A filter can mix as many of these as you like."
    >
      <div className={styles.tiles}>
        {homeStartTiles.map(({ id, title, note }) => (
          <button
            key={id}
            type="button"
            className={classNames(styles.tile, id === 'blank' && styles.blank)}
            onClick={() => onNewProject(id)}
          >
            <StartingPointIcon id={id} />
            <span className={styles.title}>{title}</span>
            <span className={styles.note}>{note}</span>
          </button>
        ))}
      </div>
    </Block>
  );
}
