/** A face signal that fires once; a "raw" one watches a blendshape. */
export type GestureTrigger =
  | { readonly binding: 'event'; readonly gesture: string; readonly mode: 'oneshot' }
  | {
      readonly binding: 'event';
      readonly gesture: 'raw';
      readonly signal: string;
      readonly onThreshold: number;
      /**
       * gestureTriggerFor sets this below onThreshold, 0.35 against 0.5.
       */
      readonly offThreshold: number;
      readonly mode: 'oneshot';
    };

/** What an author may say, to the blendshape it means. */
export const gestureAliases: ReadonlyMap<string, string> = new Map([
  ['jawopen', 'jawOpen'],
  ['openmouth', 'jawOpen'],
  ['mouthopen', 'jawOpen'],
  ['smile', 'mouthSmileLeft'],
  ['mouthsmile', 'mouthSmileLeft'],
  ['mouthsmileleft', 'mouthSmileLeft'],
  ['mouthsmileright', 'mouthSmileRight'],
  ['browinnerup', 'browInnerUp'],
  ['browsup', 'browInnerUp'],
  ['eyebrowsup', 'browInnerUp'],
  ['raisebrows', 'browInnerUp'],
  ['mouthpucker', 'mouthPucker'],
  ['pucker', 'mouthPucker'],
  ['kiss', 'mouthPucker'],
  ['cheekpuff', 'cheekPuff'],
  ['puff', 'cheekPuff'],
]);

/**
 * Keys must be in the form that gestureTriggerFor reduces a word to, lower case without spaces,
 * underscores or hyphens, or they would never match. A plain blink means the long one.
 */
const eventGestures: ReadonlyMap<string, string> = new Map([
  ['wink', 'wink'],
  ['doubleblink', 'doubleblink'],
  ['blink', 'longblink'],
  ['longblink', 'longblink'],
]);

/**
 * Each of these resolves in gestureTriggerFor: the first three to named events, the other five to
 * raw blendshape signals.
 */
export const validGestureWords = [
  'wink',
  'blink',
  'doubleBlink',
  'jawOpen',
  'smile',
  'browsUp',
  'mouthPucker',
  'cheekPuff',
] as const;

/** "Double blink", "double_blink" and "doubleBlink" all name the same gesture. */
export function gestureTriggerFor(word: string): GestureTrigger | undefined {
  const name = word.toLowerCase().replace(/[\s_-]/g, '');
  // Named events are looked up before blendshapes, so a word added to both maps would become an
  // event.
  const gesture = eventGestures.get(name);
  if (gesture) return { binding: 'event', gesture, mode: 'oneshot' };
  // "Eyebrows up" arrives here as eyebrowsup and gives browInnerUp; a word in neither map gives
  // undefined.
  const signal = gestureAliases.get(name);
  return signal === undefined
    ? undefined
    : {
        binding: 'event',
        gesture: 'raw',
        signal,
        onThreshold: 0.5,
        offThreshold: 0.35,
        mode: 'oneshot',
      };
}
