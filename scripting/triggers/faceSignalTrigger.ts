import { asObject } from '../../base/json';

/** none: the target keeps its value. continuous: the signal scrubs it. event: a gesture starts it. */
export type TriggerBinding = 'none' | 'continuous' | 'event';
export type TriggerGesture = 'wink' | 'longBlink' | 'doubleBlink' | 'raw';
/** Landmark sides: a mirrored preview shows the other eye closing. */
export type TriggerEye = 'either' | 'left' | 'right';
export type TriggerMode = 'toggle' | 'momentary' | 'oneShot' | 'pingPong';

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

/**
 * A stored trigger as the editors show it. Without a binding nothing drives the target, and without
 * a signal there is none; other settings fall back to their defaults.
 */
export function readTriggerSettings(trigger: unknown): TriggerSettings {
  const stored = asObject(trigger);
  const usable = Object.entries({ ...triggerDefaults, binding: 'none', signal: '' }).map(
    ([setting, fallback]) => {
      const value = Object.hasOwn(stored, setting) ? stored[setting] : undefined;
      return [setting, typeof value === typeof fallback ? value : fallback];
    },
  );
  return Object.fromEntries(usable) as TriggerSettings;
}
