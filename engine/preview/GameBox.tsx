/*
 * Shows the controls of a running game and its latest events. The buttons send a command to the
 * engine's driver through the session; the events come down from the panel, which mounts this box
 * while its event list is set.
 */
import type { GameEvent } from '../../bridge/engine/kelvraNative';
import { Button } from '../../ui/controls/Button';
import styles from './GameBox.module.css';
import type { PreviewSession } from './previewSession';

interface GameBoxProps {
  readonly session: PreviewSession;
  readonly events: readonly GameEvent[];
}

const shownEvents = 8;

/** Runs the filter's game, and shows what it last reported. */
export function GameBox({ session, events }: GameBoxProps) {
  // The list is left out until a first event arrives. Rows are keyed by position, so they are
  // reused as newer events push older ones out.
  return (
    <section aria-label="Game" className={styles.box}>
      <h3 className={styles.heading}>Game</h3>
      <div className={styles.buttons}>
        <Button onClick={() => session.game((driver) => driver.gameRestart())}>Restart</Button>
        <Button onClick={() => session.game((driver) => driver.gamePause())}>Pause</Button>
        <Button onClick={() => session.game((driver) => driver.gameResume())}>Resume</Button>
      </div>
      <p className={styles.hint}>Click the preview to tap</p>
      {events.length > 0 && (
        <ol className={styles.events}>
          {events.slice(-shownEvents).map(({ event, data }, index) => (
            <li key={index}>{data ? `${event} ${JSON.stringify(data)}` : event}</li>
          ))}
        </ol>
      )}
    </section>
  );
}
