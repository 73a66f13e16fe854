/*
 * Holds the face take together with its playback, pins and morph weights, for the panels and the
 * clock to share. Setting a clip works out its ranges once and its scores at time 0; after that
 * seek and tick move the time and sample the scores again. Models report what they applied through
 * publishResolvedWeights, while manual weights are kept apart, so switching the drive mode loses
 * neither. Only the pins are written to storage.
 */
import { create } from 'zustand';
import { asList } from '../../../base/json';
import { readStoredJson, writeStoredJson } from '../../../ui/storedJson';
import type { BlendshapeScores } from '../../rig/morphBindings';
import type { MorphDriveMode, MorphWeights } from '../../rig/morphDriver';
import { type BlendshapeClip, clipRanges, type ScoreRange, sampleClipAt } from './blendshapeClip';

export const pinnedBlendshapesKey = 'kelvra-studio-pinned-blendshapes';

interface BlendshapeClipState {
  readonly clip: BlendshapeClip | null;
  readonly playing: boolean;
  /** In seconds. */
  readonly currentTime: number;
  /** At the current time, or set for a try-out. */
  readonly scores: BlendshapeScores;
  /** Sources that the author watches, in the order they were pinned. */
  readonly pinned: readonly string[];
  /** Over the whole take. */
  readonly ranges: Readonly<Record<string, ScoreRange>>;
  readonly driveMode: MorphDriveMode;
  readonly manualWeights: MorphWeights;
  /** What the shown models last applied. */
  readonly resolvedWeights: MorphWeights;
  setClip(clip: BlendshapeClip | null): void;
  togglePin(name: string): void;
  unpinAll(): void;
  setDriveMode(mode: MorphDriveMode): void;
  setManualWeight(morph: string, weight: number): void;
  clearManualWeights(): void;
  publishResolvedWeights(weights: MorphWeights): void;
  setPlaying(playing: boolean): void;
  setScores(scores: BlendshapeScores): void;
  seek(seconds: number): void;
  tick(seconds: number): void;
}

const isText = (value: unknown): value is string => typeof value === 'string';

/** The recorded face take, and how it drives the models in the 3D scene. */
export const useBlendshapeClipStore = create<BlendshapeClipState>()((set, get) => {
  // Every change of pins goes through here, which keeps the state and the stored list in step.
  const pin = (pinned: readonly string[]) => {
    set({ pinned });
    writeStoredJson(pinnedBlendshapesKey, pinned);
  };
  // Sets time and scores in one call, so no subscriber sees a time with the scores of another.
  const goTo = (clip: BlendshapeClip, currentTime: number) =>
    set({ currentTime, scores: sampleClipAt(clip, currentTime) });

  return {
    clip: null,
    playing: false,
    currentTime: 0,
    scores: {},
    pinned: asList(readStoredJson(pinnedBlendshapesKey)).filter(isText),
    ranges: {},
    driveMode: 'clip',
    manualWeights: {},
    resolvedWeights: {},

    setClip: (clip) =>
      set({
        clip,
        currentTime: 0,
        playing: false,
        scores: clip ? sampleClipAt(clip, 0) : {},
        ranges: clip ? clipRanges(clip) : {},
      }),
    togglePin: (name) => {
      const { pinned } = get();
      pin(pinned.includes(name) ? pinned.filter((other) => other !== name) : [...pinned, name]);
    },
    unpinAll: () => pin([]),
    setDriveMode: (driveMode) => set({ driveMode }),
    // Copies the map, since subscribers notice a change only by a new reference.
    setManualWeight: (morph, weight) =>
      set(({ manualWeights }) => ({ manualWeights: { ...manualWeights, [morph]: weight } })),
    clearManualWeights: () => set({ manualWeights: {} }),
    // Keeps the old object when nothing noticeable changed, which spares its subscribers a redraw.
    publishResolvedWeights: (weights) => {
      if (!isNearlySame(weights, get().resolvedWeights)) set({ resolvedWeights: weights });
    },
    setPlaying: (playing) => set({ playing }),
    // Stops playback, or the next tick would replace these scores with the take's own.
    setScores: (scores) => set({ scores, playing: false }),
    seek: (seconds) => {
      const { clip } = get();
      if (clip) goTo(clip, Math.min(Math.max(seconds, 0), clip.duration));
    },
    tick: (seconds) => {
      const { clip, playing, currentTime } = get();
      if (!clip || !playing) return;
      // Reaching the end starts over at 0: with a duration of 2.5, a step of 1 from 2 gives 3 and
      // so 0. Playing stays on.
      const next = currentTime + seconds;
      goTo(clip, next >= clip.duration ? 0 : next);
    },
  };
});

/**
 * Compares with what is stored, so slow drift still gets through once it adds up: after 0.5, a
 * 0.5005 is passed over but 0.5012 is stored.
 */
function isNearlySame(next: MorphWeights, stored: MorphWeights): boolean {
  const names = Object.keys(next);
  return (
    names.length === Object.keys(stored).length &&
    names.every((name) => Math.abs(next[name]! - (stored[name] ?? 0)) < 0.001)
  );
}
