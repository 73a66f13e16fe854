/*
 * Draws the panel beside the sign-in form: a slogan, a mock filter with its layers over a drawn
 * face, and a few closing lines. Everything in it is fixed, with no state, props or requests, so
 * the "Preview up to date" pill and the frame rate are part of the picture and measure nothing.
 */
import { StatusPill } from '../ui/controls/StatusPill';
import styles from './SignInShowcase.module.css';

/**
 * The names serve as React keys and must stay distinct. The colours are CSS variables, so their
 * values are up to the stylesheets.
 */
const sampleLayers = [
  { name: 'Neon glasses', kind: 'face', colour: 'var(--accent)' },
  { name: 'Freckles', kind: 'face mask', colour: 'var(--t-beauty)' },
  { name: 'Teal & orange', kind: 'LUT', colour: 'var(--t-colour)' },
] as const;

/** What the program is for, told beside the form by a filter in the making. */
export function SignInShowcase() {
  return (
    <aside className={styles.panel}>
      <p className={styles.caption}>Kelvra Studio</p>
      <p className={styles.line}>Build a filter, watch it on your own face, hand it to your app.</p>

      <figure className={styles.mock} aria-label="A filter with three layers on a face">
        <div className={styles.picture}>
          <FaceOutline />
          <div className={styles.pills}>
            <StatusPill tone="good" className={styles.pill}>
              Preview up to date
            </StatusPill>
            <span className={styles.speed}>60 fps</span>
          </div>
        </div>
        <ul className={styles.layers}>
          {sampleLayers.map(({ name, kind, colour }) => (
            <li key={name} className={styles.layer}>
              <span className={styles.chip} style={{ background: colour }} />
              {name}
              <span className={styles.kind}>{kind}</span>
            </li>
          ))}
        </ul>
      </figure>

      <p className={styles.promise}>
        Your projects, shared assets and connected phones follow the account — sign in on another
        machine and they are waiting.
      </p>
      <p className={styles.platforms}>iOS · Android · Web</p>
    </aside>
  );
}

/**
 * Drawn in a box of 120 by 150 units, mirrored around x = 60. The lenses span 22 to 55 and 65 to
 * 98, and the bridge fills the gap from 55 to 65, so moving one means moving the others. The
 * glasses come last because SVG paints later shapes on top.
 */
function FaceOutline() {
  return (
    <svg className={styles.face} viewBox="0 0 120 150" aria-hidden="true">
      <path d="M60 8c29 0 45 21 45 52 0 19-5 39-15 54-8 13-19 25-30 25s-22-12-30-25C20 99 15 79 15 60 15 29 31 8 60 8Z" />
      <path d="M27 58c5-4 18-4 24 0M69 58c6-4 19-4 24 0M60 64v20c0 4-4 5-8 5M45 108c9 6 21 6 30 0" />
      <g className={styles.glasses}>
        <rect x="22" y="56" width="33" height="23" rx="9" />
        <rect x="65" y="56" width="33" height="23" rx="9" />
        <path d="M55 65c3-3 7-3 10 0" />
      </g>
    </svg>
  );
}
