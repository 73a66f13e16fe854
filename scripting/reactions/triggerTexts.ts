/*
 * Puts a trigger's settings into words for the list of reactions: what sets it off, how it goes
 * on, and a warning where one is due. The binding decides which settings matter. A continuous
 * trigger is described by its signal and input range, an event trigger by its gesture and mode.
 */
import type {
  TriggerEye,
  TriggerGesture,
  TriggerMode,
  TriggerSettings,
} from '../triggers/faceSignalTrigger';
import { isBlinkSignal } from '../triggers/signals';

/**
 * Wink and raw are excluded from the type because their text depends on the eye or the signal.
 * triggerWhenText handles both before it looks here.
 */
const gestureTexts: Readonly<Record<Exclude<TriggerGesture, 'wink' | 'raw'>, string>> = {
  longBlink: 'A long blink',
  doubleBlink: 'A double blink',
};

const winkTexts: Readonly<Record<TriggerEye, string>> = {
  either: 'Either eye winks',
  left: 'Left eye winks',
  right: 'Right eye winks',
};

const modeTexts: Readonly<Record<TriggerMode, string>> = {
  toggle: 'toggles',
  momentary: 'while held',
  oneShot: 'once only',
  pingPong: 'there and back',
};

/**
 * Signals whose names would read badly when merely split into words. Others are worded by
 * signalPhrase.
 */
const signalPhrases: ReadonlyMap<string, string> = new Map([
  ['faceLost', 'tracking loss'],
  ['faceFound', 'face tracking'],
  ['faceScale', 'how big the face is'],
  ['headYaw', 'the head turn'],
  ['headPitch', 'the head tilt'],
  ['headRoll', 'the head roll'],
  ['blinkLeft', 'the left eyelid'],
  ['blinkRight', 'the right eyelid'],
]);

/** What causes the reaction. */
export function triggerWhenText({ binding, signal, gesture, eye }: TriggerSettings): string {
  // The binding is tested first because a continuous trigger still carries a gesture, which has no
  // say in what it follows.
  if (binding === 'continuous') return `Follows ${signalPhrase(signal)}`;
  if (gesture === 'wink') return winkTexts[eye];
  return gesture === 'raw' ? rawWhenText(signal) : gestureTexts[gesture];
}

/** A raw gesture is whatever its signal does. */
function rawWhenText(signal: string): string {
  if (signal === '') return 'No signal';
  return isBlinkSignal(signal) ? 'Any blink' : `Set off by ${signalPhrase(signal)}`;
}

/** How the reaction goes on from there. */
export function triggerDetailText({ binding, inputLo, inputHi, mode }: TriggerSettings): string {
  // The mode is left out for a continuous trigger. An input range of 0.2 to 0.8 reads "follows the
  // signal from 0.2 to 0.8".
  return binding === 'continuous'
    ? `follows the signal from ${inputLo} to ${inputHi}`
    : modeTexts[mode];
}

export function triggerNotes({ binding, gesture, signal }: TriggerSettings): string[] {
  // Only a raw gesture on a blink signal is warned about; the named blink gestures get no note.
  return binding === 'event' && gesture === 'raw' && isBlinkSignal(signal)
    ? [
        'A raw blink fires 15-20 times a minute involuntarily, so this goes off on its own. A long blink, a wink or a double blink is what an author usually wants.',
      ]
    : [];
}

/** "eyeBlinkLeft" and "eyeBlink_L" read "eye blink left". */
function signalPhrase(signal: string): string {
  const known = signalPhrases.get(signal);
  if (known) return known;
  // The split at capitals has to come before toLowerCase, which removes them. "eyeBlink_L" becomes
  // "eye Blink_L", then "eye blink_l", then the words eye, blink and l, the last of which is read
  // as left. Empty words, as from a leading underscore, are dropped.
  const words = signal
    .replace(/(?<=[a-z0-9])(?=[A-Z])/g, ' ')
    .toLowerCase()
    .split(/[\s_-]+/)
    .filter((word) => word !== '');
  return words.map((word) => ({ l: 'left', r: 'right' })[word] ?? word).join(' ');
}
