/*
 * Holds the settings and the place in the cycle of the simulated head movement, and turns them
 * into a pose on request. Setters clamp numbers as they come in, so the sampling code gets values
 * within range. Time enters through advance alone, which does nothing unless the movement is both
 * enabled and playing.
 */
import { create } from 'zustand';
import { type HeadMotionPose, headMotionSample, restHeadMotionPose } from './headMotion';

interface MotionPreviewState {
  readonly enabled: boolean;
  readonly playing: boolean;
  readonly preset: string;
  /** In degrees. */
  readonly amplitude: number;
  /** In centimetres. */
  readonly sway: number;
  /** In cycles a second. */
  readonly speed: number;
  /** Place in the cycle, from 0 to 1. */
  readonly progress: number;
  setEnabled(enabled: boolean): void;
  setPlaying(playing: boolean): void;
  togglePlay(): void;
  /**
   * Takes any string; an id without a path makes headMotionSample give the rest pose.
   */
  setPreset(preset: string): void;
  setAmplitude(degrees: number): void;
  setSway(centimetres: number): void;
  setSpeed(cyclesPerSecond: number): void;
  setProgress(progress: number): void;
  reset(): void;
  /** Moves on by so many seconds and gives the progress after it. */
  advance(seconds: number): number;
}

/** The simulated movement of the reference head. */
export const useMotionPreviewStore = create<MotionPreviewState>()((set, get) => ({
  enabled: false,
  playing: false,
  preset: 'headShake',
  amplitude: 12,
  sway: 0.5,
  speed: 0.8,
  progress: 0,
  // Switching off also stops playback, and starting playback switches on, so playing is not left
  // true while enabled is false.
  setEnabled: (enabled) => set(enabled ? { enabled } : { enabled, playing: false }),
  setPlaying: (playing) => set(playing ? { playing, enabled: true } : { playing }),
  // Enables on pausing too, which leaves the head held at its current pose instead of at rest.
  togglePlay: () => set(({ playing }) => ({ enabled: true, playing: !playing })),
  setPreset: (preset) => set({ preset }),
  setAmplitude: (degrees) => set({ amplitude: Math.max(0, degrees) }),
  setSway: (centimetres) => set({ sway: Math.max(0, centimetres) }),
  // The floor of 0.01 keeps a playing movement from standing still.
  setSpeed: (cyclesPerSecond) => set({ speed: Math.max(0.01, cyclesPerSecond) }),
  setProgress: (progress) => set({ progress: Math.min(Math.max(progress, 0), 1) }),
  // Goes back to the start and stops, but keeps enabled, the preset and the slider values.
  reset: () => set({ progress: 0, playing: false }),
  advance: (seconds) => {
    const { enabled, playing, progress, speed } = get();
    if (!enabled || !playing) return progress;
    // The remainder carries the overshoot into the next cycle instead of dropping it. It keeps the
    // sign of the sum, so seconds must not be negative if progress is to stay at 0 or above.
    const next = (progress + seconds * speed) % 1;
    set({ progress: next });
    return next;
  },
}));

/** Where the simulation holds the head now. */
export function currentHeadMotion(): HeadMotionPose {
  // Takes a snapshot through getState, so it also works outside components; a component that shows
  // the result must subscribe to the store itself.
  const { enabled, preset, progress, amplitude, sway, speed } = useMotionPreviewStore.getState();
  return enabled ? headMotionSample(preset, progress, amplitude, sway, speed) : restHeadMotionPose;
}
