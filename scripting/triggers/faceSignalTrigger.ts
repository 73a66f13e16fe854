import { asObject, ownMember, stringOr } from '../../base/json';

const words = {
  binding: ['none', 'continuous', 'event'],
  gesture: ['wink', 'longBlink', 'doubleBlink', 'raw'],
  eye: ['either', 'left', 'right'],
  mode: ['toggle', 'momentary', 'oneShot', 'pingPong'],
} as const;

/** none: the target keeps its value. continuous: the signal scrubs it. event: a gesture starts it. */
export type TriggerBinding = (typeof words.binding)[number];
export type TriggerGesture = (typeof words.gesture)[number];
/** Landmark sides: a mirrored preview shows the other eye closing. */
export type TriggerEye = (typeof words.eye)[number];
export type TriggerMode = (typeof words.mode)[number];

/** The settings of a trigger. */
export type TriggerSettings = {
  readonly binding: TriggerBinding;
  readonly signal: string;
  /** The signal values that map to 0 and to 1. */
  readonly inputLo: number;
  readonly inputHi: number;
  /** In seconds. */
  readonly smoothing: number;
  readonly gesture: TriggerGesture;
  readonly eye: TriggerEye;
  readonly mode: TriggerMode;
  readonly attackMs: number;
  readonly releaseMs: number;
  readonly delayMs: number;
  readonly holdMs: number;
  readonly onThreshold: number;
  readonly offThreshold: number;
  readonly refractoryMs: number;
  /** Both blinks of a double blink fall inside this. */
  readonly windowMs: number;
  readonly maxBlinkMs: number;
};

/** How the face drives one thing of a filter. A stored one may lack any setting. */
export type FaceSignalTrigger = Partial<TriggerSettings> & {
  /** On shader passes only: the float uniform of the pass that the trigger writes. */
  readonly uniform?: string;
};

/** What the editors show for a setting that isn't stored; the engine assumes the same. */
export const triggerDefaults: TriggerSettings = {
  binding: 'continuous',
  signal: 'jawOpen',
  inputLo: 0.15,
  inputHi: 0.8,
  smoothing: 0.15,
  gesture: 'longBlink',
  eye: 'either',
  mode: 'toggle',
  attackMs: 700,
  releaseMs: 500,
  delayMs: 0,
  holdMs: 400,
  onThreshold: 0.6,
  offThreshold: 0.35,
  refractoryMs: 500,
  windowMs: 600,
  maxBlinkMs: 300,
};

/** A new record of its own, with every setting but the uniform. */
export function defaultTrigger(): FaceSignalTrigger {
  return { ...triggerDefaults };
}

/** The word in its one spelling: not everyone who writes triggers spells them alike. */
function readWord<Word extends string>(
  written: unknown,
  known: readonly Word[],
  fallback: Word,
): Word {
  const wanted = stringOr(written).toLowerCase();
  return known.find((word) => word.toLowerCase() === wanted) ?? fallback;
}

/** A stored trigger as it runs. Without a signal there is none; other settings have defaults. */
export function readRunningTrigger(trigger: unknown): TriggerSettings {
  const stored = asObject(trigger);
  const usable = Object.entries({ ...triggerDefaults, signal: '' }).map(([setting, fallback]) => {
    const value = ownMember(stored, setting);
    return [setting, typeof value === typeof fallback ? value : fallback];
  });
  return {
    ...(Object.fromEntries(usable) as TriggerSettings),
    binding: readWord(stored.binding, words.binding, triggerDefaults.binding),
    gesture: readWord(stored.gesture, words.gesture, triggerDefaults.gesture),
    eye: readWord(stored.eye, words.eye, triggerDefaults.eye),
    mode: readWord(stored.mode, words.mode, triggerDefaults.mode),
  };
}

/** A stored trigger as the editors show it: as it runs, but nothing is bound until it is chosen. */
export function readTriggerSettings(trigger: unknown): TriggerSettings {
  const running = readRunningTrigger(trigger);
  return stringOr(asObject(trigger).binding) === '' ? { ...running, binding: 'none' } : running;
}
