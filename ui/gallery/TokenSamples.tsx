/*
 * Draws a swatch for each surface, line, fill and hue, and a line of writing for each text colour.
 * Every name is turned into a CSS custom property, so edge-2 reads var(--edge-2), and must match
 * one in the style sheets to show its colour.
 */
import styles from './Gallery.module.css';
import { Samples } from './Samples';

/**
 * Names are parted by exactly one space; a second space would yield an empty name.
 */
const surfaces = 'stage well page panel card btn btn-hover chip seg track pill knob'.split(' ');
const lines = 'edge edge-2 line line-3 ring'.split(' ');
const fills = 'accent accent-btn accent-btn-hover accent-btn-active good bad bad-hover'.split(' ');
const hues = 't-beauty t-colour t-bg tint-face'.split(' ');
/**
 * Some names recur from the lists above, such as accent. Their keys don't clash, because these
 * spans form an array of their own.
 */
const texts = 'text text-2 muted dim faint accent good bad t-beauty t-colour t-bg'.split(' ');

export function TokenSamples() {
  return (
    <Samples title="Tokens">
      {[...surfaces, ...lines, ...fills, ...hues].map((token) => (
        <span key={token} className={styles.swatch}>
          <i style={{ background: `var(--${token})` }} />
          {token}
        </span>
      ))}
      {texts.map((token) => (
        <span key={token} style={{ color: `var(--${token})` }}>
          Text in {token}
        </span>
      ))}
    </Samples>
  );
}
