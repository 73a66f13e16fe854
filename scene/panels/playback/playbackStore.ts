import { create } from 'zustand';
import { openingOf } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';

export interface AnimationClipInfo {
  readonly name: string;
  /** In seconds. */
  readonly duration: number;
}

interface AnimationPlaybackState {
  /** The one model whose clips are listed and played. */
  readonly selectedAnimationModelId: string | null;
  /** In the order of the model's file. */
  readonly clips: readonly AnimationClipInfo[];
  readonly selectedClipIndex: number;
  readonly isPlaying: boolean;
  /** In seconds. */
  readonly currentTime: number;
  readonly playbackSpeed: number;
  readonly loop: boolean;
  readonly timelineVisible: boolean;
  /** In percent. */
  readonly zoomLevel: number;
  setSelectedAnimationModelId(assetId: string | null): void;
  setClips(clips: readonly AnimationClipInfo[]): void;
  selectClip(index: number): void;
  play(): void;
  pause(): void;
  stop(): void;
  setCurrentTime(seconds: number): void;
  setPlaybackSpeed(factor: number): void;
  setLoop(loop: boolean): void;
  setTimelineVisible(isVisible: boolean): void;
  setZoomLevel(percent: number): void;
}

/** What plays in the 3D scene, and where the playhead stands. */
export const useAnimationPlaybackStore = create<AnimationPlaybackState>()((set) => ({
  selectedAnimationModelId: null,
  clips: [],
  selectedClipIndex: 0,
  isPlaying: false,
  currentTime: 0,
  playbackSpeed: 1,
  loop: true,
  timelineVisible: false,
  zoomLevel: 100,
  setSelectedAnimationModelId: (selectedAnimationModelId) =>
    set((before) => ({
      selectedAnimationModelId,
      // Chosen once more, a model doesn't tell of its clips again.
      clips: before.selectedAnimationModelId === selectedAnimationModelId ? before.clips : [],
      selectedClipIndex: 0,
      currentTime: 0,
      isPlaying: false,
    })),
  setClips: (clips) => set({ clips, selectedClipIndex: 0, currentTime: 0 }),
  selectClip: (selectedClipIndex) => set({ selectedClipIndex, currentTime: 0, isPlaying: false }),
  play: () => set({ isPlaying: true }),
  pause: () => set({ isPlaying: false }),
  stop: () => set({ isPlaying: false, currentTime: 0 }),
  setCurrentTime: (currentTime) => set({ currentTime }),
  setPlaybackSpeed: (playbackSpeed) => set({ playbackSpeed }),
  setLoop: (loop) => set({ loop }),
  setTimelineVisible: (timelineVisible) => set({ timelineVisible }),
  setZoomLevel: (percent) => set({ zoomLevel: Math.min(Math.max(percent, 50), 500) }),
}));

// A model that was removed, or that another filter had, plays no more.
useProjectStore.subscribe(({ project }, before) => {
  const { selectedAnimationModelId, setSelectedAnimationModelId } =
    useAnimationPlaybackStore.getState();
  if (selectedAnimationModelId === null || project === before.project) return;
  const isThere = project?.assets.some(({ id }) => id === selectedAnimationModelId);
  if (!isThere || openingOf(project) !== openingOf(before.project)) {
    setSelectedAnimationModelId(null);
  }
});
