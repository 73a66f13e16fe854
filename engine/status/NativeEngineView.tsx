/*
 * Mounts a muted video and a canvas, hands both to `proveEngine` after the first render, and
 * merges the partial reports that come back into one state. The text lines are drawn from that
 * state alone. Unmounting aborts the signal, and that is how the run learns that it must let go of
 * camera and loop.
 */
import { useEffect, useRef, useState } from 'react';
import styles from './NativeEngineView.module.css';
import { type EngineReport, proveEngine } from './proveEngine';

const stageNames = ['grab', 'infer', 'render', 'read', 'paint'] as const;

/** Proves the whole road of a frame without a project: engine, camera, filter, models, loop. */
export function NativeEngineView() {
  const video = useRef<HTMLVideoElement>(null);
  const canvas = useRef<HTMLCanvasElement>(null);
  const [report, setReport] = useState<EngineReport>({ status: 'starting…' });
  useEffect(() => {
    if (!video.current || !canvas.current) return;
    const closing = new AbortController();
    // Each change holds just the fields that are new, so it is spread over the earlier report.
    // Replacing the state would let a stats report wipe out `status`.
    void proveEngine(video.current, canvas.current, closing.signal, (change) =>
      setReport((before) => ({ ...before, ...change })),
    );
    return () => closing.abort();
  }, []);

  const { status, error, glRenderer } = report;
  // Stats with 0 fps count as none, which hides both the rate and the stage times.
  const stats = report.stats && report.stats.fps > 0 ? report.stats : undefined;
  return (
    <main className={styles.view}>
      <p className={styles.line}>
        Native engine preview — status: <b>{status}</b>
        {stats && (
          <>
            {' · '}
            <b>{stats.fps} fps</b> · {stats.frame}ms/frame
          </>
        )}
      </p>
      {stats && (
        <p className={styles.small}>
          {stageNames.map((name) => `${name} ${stats[name]}`).join(' · ')} (ms)
        </p>
      )}
      {glRenderer && <p className={styles.small}>{glRenderer}</p>}
      {error && (
        <p role="alert" className={styles.error}>
          {error}
        </p>
      )}
      <video ref={video} muted playsInline className={styles.camera} />
      <canvas ref={canvas} className={styles.canvas} />
    </main>
  );
}
