/*
 * Runs one trigger as a small state machine, moved on by `update` once a picture. A continuous
 * binding smooths its signal and maps it straight to `value`. An event binding turns the signal on
 * or off, checks whether the gesture is complete, fires, and then moves `value` towards a target
 * over time. All times are in milliseconds of the drive's own clock, which advances only in
 * `update`.
 */
import { mapContinuousSignal } from '../../../../scripting/triggers/continuousSignal';
import {
  readRunningTrigger,
  type TriggerSettings,
} from '../../../../scripting/triggers/faceSignalTrigger';
import type { FaceSignals } from './faceSignals';

/** Turns what the face does into a value from 0 to 1, as one trigger asks. */
export class TriggerDrive {
  value: number;
  /** The gesture was completed in this very picture. */
  hasFired = false;
  private readonly settings: TriggerSettings;
  private readonly offThreshold: number;
  private smoothed: number | null = null;
  private clock = 0;
  private isOn = false;
  private onSince = 0;
  /**
   * Set when a hold has completed, so that it counts once; cleared when the signal next turns on.
   */
  private isSpent = false;
  /**
   * Infinitely long ago, so the first gesture needs no rest before it, and the first blink can't
   * pass for a second one.
   */
  private lastFired = Number.NEGATIVE_INFINITY;
  private lastBlink = Number.NEGATIVE_INFINITY;
  private target = 0;
  private next: { readonly target: number; readonly at: number } | null = null;
  private fullSince: number | null = null;

  constructor(trigger: unknown, start = 0) {
    this.settings = readRunningTrigger(trigger);
    const { onThreshold, offThreshold } = this.settings;
    // Turning off must not need a higher level than turning on: with 0.5 for on and 0.6 for off,
    // off becomes 0.35.
    this.offThreshold = offThreshold > onThreshold ? onThreshold - 0.15 : offThreshold;
    this.value = start;
    this.target = start;
  }

  /** The signal that it reads, if any: most gestures watch the eyes by themselves. */
  get signal(): string {
    const { binding, gesture, signal } = this.settings;
    return binding === 'continuous' || (binding === 'event' && gesture === 'raw') ? signal : '';
  }

  get isNone(): boolean {
    return this.settings.binding === 'none';
  }

  update(signals: FaceSignals, seconds: number): void {
    // `hasFired` holds for one picture, so it has to be read before the next update.
    this.hasFired = false;
    this.clock += seconds * 1000;
    const { binding } = this.settings;
    if (binding === 'continuous') this.follow(signals, seconds);
    else if (binding === 'event') this.react(signals, seconds * 1000);
  }

  private follow(signals: FaceSignals, seconds: number): void {
    const { signal, smoothing, inputLo, inputHi } = this.settings;
    const level = signal ? signals.read(signal) : 0;
    // The share follows from the time passed, so the smoothing hardly depends on the picture rate:
    // a step as long as `smoothing` covers about 63% of the way.
    const share = smoothing > 0 ? 1 - Math.exp(-seconds / smoothing) : 1;
    this.smoothed =
      this.smoothed === null ? level : this.smoothed + (level - this.smoothed) * share;
    this.value = mapContinuousSignal(inputLo, inputHi, this.smoothed);
  }

  private react(signals: FaceSignals, milliseconds: number): void {
    const { onThreshold, refractoryMs, mode } = this.settings;
    const level = this.level(signals);
    const wasOn = this.isOn;
    // Two thresholds keep a level that wavers around one of them from switching on and off.
    this.isOn = level > (wasOn ? this.offThreshold : onThreshold);
    // The face changed between two pictures, which can lie far apart.
    const changed = this.clock - milliseconds / 2;
    if (this.isOn && !wasOn) {
      this.onSince = changed;
      this.isSpent = false;
    }
    const heldFor = (this.isOn ? this.clock : changed) - this.onSince;
    const isComplete = this.isComplete(wasOn, heldFor);
    // `isComplete` has already used up the hold, so a gesture that completes during the rest is
    // lost, not postponed.
    if (isComplete && this.clock - this.lastFired >= refractoryMs) this.fire();
    if (mode === 'momentary' && wasOn && !this.isOn) this.aim(0);
    this.move(milliseconds);
  }

  private level(signals: FaceSignals): number {
    const { gesture, signal, eye } = this.settings;
    const left = signals.read('blinkLeft');
    const right = signals.read('blinkRight');
    // The more open eye decides, so both have to close.
    if (gesture === 'longBlink' || gesture === 'doubleBlink') return Math.min(left, right);
    if (gesture === 'raw') return signals.read(signal);
    // One eye closes while the other stays open: a blink is no wink.
    const wink = (closing: number, other: number) => (other < this.offThreshold ? closing : 0);
    const [leftWink, rightWink] = [wink(left, right), wink(right, left)];
    if (eye === 'left') return leftWink;
    return eye === 'right' ? rightWink : Math.max(leftWink, rightWink);
  }

  private isComplete(wasOn: boolean, heldFor: number): boolean {
    const { gesture, mode, holdMs, windowMs, maxBlinkMs } = this.settings;
    if (gesture === 'doubleBlink') {
      if (!wasOn || this.isOn || heldFor > maxBlinkMs) return false;
      const isSecond = this.clock - this.lastBlink <= windowMs;
      // A counted pair is forgotten, so a third quick blink starts a new pair.
      this.lastBlink = isSecond ? Number.NEGATIVE_INFINITY : this.clock;
      return isSecond;
    }
    // Where a ping-pong uses the time to stay at its end, only a long blink needs it as well.
    const needed = mode === 'pingPong' && gesture !== 'longBlink' ? 0 : holdMs;
    if (!this.isOn || this.isSpent || heldFor < needed) return false;
    this.isSpent = true;
    return true;
  }

  private fire(): void {
    this.hasFired = true;
    this.lastFired = this.clock;
    const { gesture, mode } = this.settings;
    // A double blink is over when it counts, so there is nothing to hold.
    const isToggle = mode === 'toggle' || (mode === 'momentary' && gesture === 'doubleBlink');
    // A target still waiting for its delay counts as reached, so firing twice within the delay
    // toggles there and back.
    this.aim(isToggle && (this.next?.target ?? this.target) > 0 ? 0 : 1);
  }

  private aim(target: number): void {
    this.next = { target, at: this.clock + this.settings.delayMs };
  }

  private move(milliseconds: number): void {
    const { attackMs, releaseMs, holdMs, mode } = this.settings;
    if (this.next && this.clock >= this.next.at) {
      this.target = this.next.target;
      this.next = null;
    }
    const time = this.target > this.value ? attackMs : releaseMs;
    const step = time > 0 ? milliseconds / time : 1;
    // The last step is cut to what is left, so the value lands on the target; the test for exactly
    // 1 below relies on it.
    this.value += Math.max(-step, Math.min(step, this.target - this.value));
    if (mode !== 'pingPong') return;
    const isFull = this.value === 1 && this.target === 1;
    this.fullSince = isFull ? (this.fullSince ?? this.clock) : null;
    // The way back skips `delayMs` and starts with the next picture.
    if (this.fullSince !== null && this.clock - this.fullSince >= holdMs) this.target = 0;
  }
}
