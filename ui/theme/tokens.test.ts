/*
 * Reads the theme's style sheet as text and checks, for the dark and the light block in turn, that
 * each listed text colour stands out enough from the surfaces it is paired with. Colours are
 * picked out of a block, turned into luminances and compared as a ratio. Pairs that fall short are
 * gathered as lines, so one failure names them all.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

const sheet = readFileSync(new URL('./tokens.css', import.meta.url), 'utf8');

function tokensOf(theme: string): Map<string, string> {
  // The block ends at the first closing brace that starts a line.
  const block = sheet.split(`[data-theme="${theme}"] {`)[1]?.split('\n}')[0] ?? '';
  return new Map(
    [...block.matchAll(/--([\w-]+): (#[0-9a-f]{6});/g)].map(([, name = '', hex = '']) => [
      name,
      hex,
    ]),
  );
}

function luminance(hex: string): number {
  // The offsets skip the hash: "#12a4ff" is read as 12, a4 and ff.
  const [r = 0, g = 0, b = 0] = [1, 3, 5].map((at) => {
    const channel = Number.parseInt(hex.slice(at, at + 2), 16) / 255;
    return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

function contrast(one: string, other: string): number {
  // Sorted by luminance, so the order of the arguments doesn't matter and the ratio runs from 1 to
  // 21.
  const [dark = 0, light = 0] = [luminance(one), luminance(other)].sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05);
}

/** Text colours, and the surfaces each must be readable on. */
const readable: readonly (readonly [string, string])[] = [
  ['text text-2 muted dim faint', 'page panel card'],
  ['good bad accent t-beauty t-colour t-bg', 'page panel card pill'],
  ['text text-2 muted dim', 'btn track pill'],
  ['text text-2 dim', 'chip btn-hover'],
  ['text', 'seg'],
  ['on-accent', 'accent accent-btn accent-btn-hover accent-btn-active bad bad-hover'],
];

test.each(['dark', 'light'])('text of the %s theme has a contrast of at least 4.5', (theme) => {
  const tokens = tokensOf(theme);
  const faint = readable.flatMap(([texts, surfaces]) =>
    texts.split(' ').flatMap((text) =>
      surfaces.split(' ').flatMap((surface) => {
        const ratio = contrast(tokens.get(text) ?? '', tokens.get(surface) ?? '');
        return ratio >= 4.5 ? [] : [`${text} on ${surface}: ${ratio.toFixed(2)}`];
      }),
    ),
  );
  expect(faint).toEqual([]);
});
