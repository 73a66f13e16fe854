/*
 * Lays out the preview around one PreviewSession, which holds the running state while this
 * component mostly draws it. The session's view store drives what appears: the absent notice, the
 * idle hint, the canvas with its overlays, the game box, the footer and errors. User input goes
 * back through the session, as with mirroring and game taps. The toolbar and the stage are hidden
 * rather than removed when the engine is absent, so the canvas stays mounted and the session keeps
 * its reference.
 */
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { Reshape2dPreviewOverlay } from '../../face/reshape/overlay/Reshape2dPreviewOverlay';
import { Checkbox } from '../../ui/controls/Checkbox';
import { brokenPartsText, useEnginePreview } from '../useEnginePreview';
import { EngineAbsent } from './EngineAbsent';
import styles from './EnginePreviewPanel.module.css';
import { GameBox } from './GameBox';
import { IdleHint } from './IdleHint';
import { PreviewFooter } from './PreviewFooter';
import { PreviewVeil } from './PreviewVeil';
import { type BuildPackage, PreviewSession } from './previewSession';
import { SafeAreaGuide } from './SafeAreaGuide';
import { tapGame, tapGameByKey } from './tapGame';

export const engineCanvasId = 'kelvra-engine-canvas';

interface EnginePreviewPanelProps {
  /** Gives the encrypted package of the filter to show. */
  readonly buildPackage: BuildPackage;
}

/** The open filter, drawn by the real engine. Keeps running while it is hidden. */
export function EnginePreviewPanel({ buildPackage }: EnginePreviewPanelProps) {
  // The initialiser creates the session once per mount; a plain call in the body would make a new
  // one on each render.
  const [session] = useState(() => new PreviewSession(buildPackage));
  // What open() returns goes to React as the cleanup, so it runs on unmount.
  useEffect(() => session.open(), [session]);
  useEffect(() => {
    // Hands a changed builder to the same session. Making it a dependency of the effect above
    // would reopen the preview instead.
    session.buildPackage = buildPackage;
  }, [session, buildPackage]);
  const view = useStore(session.view);
  const { phase, error, mirror, frame, gameEvents, canvasNumber } = view;
  const broken = useEnginePreview((preview) => preview.broken);
  const canvasRef = useRef<HTMLCanvasElement>(null);
  // Width over height for the stylesheet: a frame of 400 by 300 gives about 1.33.
  const ratio = frame.width / frame.height;

  return (
    <section aria-label="Engine preview" className={styles.panel}>
      {phase === 'absent' && <EngineAbsent />}
      <div className={styles.toolbar} hidden={phase === 'absent'}>
        <Checkbox checked={mirror} onChange={(isOn) => session.setMirror(isOn)} label="Mirror" />
      </div>
      <div className={styles.stage} hidden={phase === 'absent'}>
        <div className={styles.frame} style={{ '--ratio': ratio } as React.CSSProperties}>
          <canvas
            key={canvasNumber}
            ref={(canvas) => {
              // React passes null when a canvas goes away. A new `canvasNumber` changes the key,
              // so the old element is dropped here and its successor is set, which is how a lost
              // graphics context gets a fresh canvas.
              session.canvas = canvas;
              canvasRef.current = canvas;
            }}
            id={engineCanvasId}
            className={styles.canvas}
            data-shown={phase === 'running' && view.hasPicture}
            {...(gameEvents && {
              role: 'button',
              tabIndex: 0,
              'aria-label': 'Tap the game',
              // The handlers and the button role exist while `gameEvents` is set, and an empty
              // list counts as set. A filter without a game keeps a plain canvas that takes no
              // focus.
              onPointerDown: (event) => tapGame(session, event),
              onKeyDown: (event) => tapGameByKey(session, event),
            })}
          />
          {view.supportsReshape2d === false && (
            <Reshape2dPreviewOverlay canvasRef={canvasRef} active={phase === 'running'} />
          )}
          {phase === 'running' && <SafeAreaGuide frame={frame} />}
        </div>
        {phase === 'idle' && <IdleHint />}
        <PreviewVeil session={session} />
        {gameEvents && <GameBox session={session} events={gameEvents} />}
      </div>
      <div className={styles.bottom}>
        {phase === 'running' && <PreviewFooter session={session} />}
        {broken.length > 0 && (
          <p role="alert" className={styles.error}>
            {brokenPartsText(broken)}
          </p>
        )}
        {error && (
          <p role="alert" className={styles.error} data-warning={phase === 'running'}>
            {error}
          </p>
        )}
      </div>
    </section>
  );
}
