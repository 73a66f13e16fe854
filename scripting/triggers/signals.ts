import { blendshapeNames } from './blendshapeNames';

/** Computed from the face mesh and the tracker: always there, at no cost. */
const derivedSignals: ReadonlySet<string> = new Set([
  'faceLost',
  'faceFound',
  'faceScale',
  'headYaw',
  'headPitch',
  'headRoll',
  'blinkLeft',
  'blinkRight',
]);

export function isDerivedSignal(signal: string): boolean {
  return derivedSignals.has(signal);
}

/** Blendshapes switch a model of their own on; an unknown name counts as one, too. */
export function isBlendshapeSignal(signal: string): boolean {
  return signal !== '' && !isDerivedSignal(signal);
}

/** An eyelid, in any spelling: it also moves when nobody means it to. */
export function isBlinkSignal(signal: string): boolean {
  return /^(eye)?blink/i.test(signal);
}

/** Signals that the engine doesn't feed yet, with the constant that each reads. */
export const unfedSignalValues: ReadonlyMap<string, string> = new Map([
  ['faceScale', '0.00'],
  ['headYaw', '0.50'],
  ['headPitch', '0.50'],
  ['headRoll', '0.50'],
]);

/** Pairs that carry the same eyelid value: one free, one from the blendshape model. */
export const derivedToBlendshapeSignal: ReadonlyMap<string, string> = new Map([
  ['blinkLeft', 'eyeBlinkLeft'],
  ['blinkRight', 'eyeBlinkRight'],
]);

export const blendshapeToDerivedSignal: ReadonlyMap<string, string> = new Map(
  Array.from(derivedToBlendshapeSignal, ([derived, blendshape]) => [blendshape, derived]),
);

export interface SignalOption {
  readonly name: string;
  readonly note?: string;
}

export interface SignalGroup {
  readonly label: string;
  readonly options: readonly SignalOption[];
}

/** What the signal picker offers first. */
export const signalGroups: readonly SignalGroup[] = [
  group('Eyes — derived, no blendshape model needed', [
    ['blinkLeft', 'left eyelid shut, 0..1 — free, from landmarks'],
    ['blinkRight', 'right eyelid shut, 0..1 — free, from landmarks'],
  ]),
  group('Mouth & jaw', [
    ['jawOpen', 'best continuous driver — large range, deliberate'],
    ['mouthPucker', 'kiss / blow'],
    ['mouthFunnel', 'blow'],
    ['mouthSmileLeft', 'often involuntary'],
    ['mouthSmileRight', 'often involuntary'],
  ]),
  group('Eyes — blendshapes', [
    ['eyeBlinkLeft', 'same value as blinkLeft, but costs inference'],
    ['eyeBlinkRight', 'same value as blinkRight, but costs inference'],
    ['eyeWideLeft', 'surprise'],
    ['eyeWideRight', 'surprise'],
    ['eyeSquintLeft', 'focus / effort'],
    ['eyeSquintRight', 'focus / effort'],
  ]),
  group('Brows', [
    ['browInnerUp', 'surprise / charging up'],
    ['browOuterUpLeft'],
    ['browOuterUpRight'],
    ['browDownLeft', 'concentration'],
    ['browDownRight', 'concentration'],
  ]),
  group('Cheeks & nose', [
    ['cheekPuff', 'inflate'],
    ['noseSneerLeft', 'snarl'],
    ['noseSneerRight', 'snarl'],
  ]),
  group('Face & head — derived, no blendshapes needed', [
    ['faceLost', 'tracking dropped'],
    ['faceFound', 'tracking reacquired'],
    ['faceScale', 'proximity — NOT FED YET, reads a constant'],
    ['headYaw', 'NOT FED YET, reads a constant'],
    ['headPitch', 'NOT FED YET, reads a constant'],
    ['headRoll', 'NOT FED YET, reads a constant'],
  ]),
];

const groupedSignals = new Set(
  signalGroups.flatMap(({ options }) => options.map(({ name }) => name)),
);

/** The blendshapes that no group holds. */
export const otherBlendshapeSignals: readonly string[] = blendshapeNames.filter(
  (name) => name !== '_neutral' && !groupedSignals.has(name),
);

function group(label: string, options: readonly [name: string, note?: string][]): SignalGroup {
  return { label, options: options.map(([name, note]) => ({ name, note })) };
}
