import { finiteOr, type JsonObject, nonEmptyStringOr, stringOr } from '../../base/json';
import { triggerDefaults } from '../triggers/faceSignalTrigger';

/** The engine reads these words in any letter case; so do the lists of reactions. */
export function bindingOf({ binding }: JsonObject): 'none' | 'continuous' | 'event' {
  const written = stringOr(binding).toLowerCase();
  return written === 'none' || written === 'event' ? written : 'continuous';
}

export function gestureOf({ gesture }: JsonObject): string {
  return nonEmptyStringOr(gesture, triggerDefaults.gesture).toLowerCase();
}

export function modeOf({ mode }: JsonObject): string {
  return nonEmptyStringOr(mode, triggerDefaults.mode).toLowerCase();
}

const gestureTexts: ReadonlyMap<string, string> = new Map([
  ['raw', 'Any blink'],
  ['longblink', 'A long blink'],
  ['doubleblink', 'A double blink'],
]);

const winkTexts: ReadonlyMap<string, string> = new Map([
  ['left', 'Left eye winks'],
  ['right', 'Right eye winks'],
]);

const modeTexts: ReadonlyMap<string, string> = new Map([
  ['toggle', 'toggles'],
  ['momentary', 'while held'],
  ['oneshot', 'once only'],
  ['pingpong', 'there and back'],
]);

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
export function triggerWhenText(trigger: JsonObject): string {
  if (bindingOf(trigger) === 'continuous') {
    return `Follows ${signalPhrase(stringOr(trigger.signal))}`;
  }
  const gesture = gestureOf(trigger);
  if (gesture === 'wink') {
    return winkTexts.get(stringOr(trigger.eye).toLowerCase()) ?? 'Either eye winks';
  }
  return gestureTexts.get(gesture) ?? 'A long blink';
}

/** How the reaction goes on from there. */
export function triggerDetailText(trigger: JsonObject): string {
  if (bindingOf(trigger) === 'continuous') {
    const lo = finiteOr(trigger.inputLo, triggerDefaults.inputLo);
    const hi = finiteOr(trigger.inputHi, triggerDefaults.inputHi);
    return `follows the signal from ${lo} to ${hi}`;
  }
  return modeTexts.get(modeOf(trigger)) ?? 'toggles';
}

export function triggerNotes(trigger: JsonObject): string[] {
  return bindingOf(trigger) === 'event' && gestureOf(trigger) === 'raw'
    ? [
        'A raw blink fires 15-20 times a minute involuntarily, so this goes off on its own. A long blink, a wink or a double blink is what an author usually wants.',
      ]
    : [];
}

/** "eyeBlinkLeft" and "eyeBlink_L" read "eye blink left". */
function signalPhrase(signal: string): string {
  const known = signalPhrases.get(signal);
  if (known) return known;
  const words = signal
    .replace(/(?<=[a-z0-9])(?=[A-Z])/g, ' ')
    .toLowerCase()
    .split(/[\s_-]+/)
    .filter((word) => word !== '');
  return words.map((word) => ({ l: 'left', r: 'right' })[word] ?? word).join(' ');
}
