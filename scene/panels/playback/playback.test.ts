/*
 * Checks how the playhead moves, when the playback store drops its clips, and how times are
 * written. The tests work on the real stores, which live as long as the module, so what one test
 * leaves behind has to be cleared or replaced before the next.
 */
import { beforeEach, expect, test } from 'vitest';
import { useProjectStore } from '../../../document/store/projectStore';
import { formatClock } from './formatClock';
import { advancePlayhead } from './playbackClock';
import { useAnimationPlaybackStore } from './playbackStore';

const { getState, setState, getInitialState } = useAnimationPlaybackStore;

// The second argument replaces the whole state instead of merging into it. The project store isn't
// reset here.
beforeEach(() => setState(getInitialState(), true));

// The first case gives 2.9 + 0.1 * 2 = 3.1, which wraps to 0.1. The second passes the end without
// a loop, so it stops at 3. The third has no length and stays at 0, still playing.
test.each([
  { duration: 3, from: 2.9, step: 0.1, speed: 2, loop: true, time: 0.1, isPlaying: true },
  { duration: 3, from: 2.9, step: 5, speed: 1, loop: false, time: 3, isPlaying: false },
  { duration: 0, from: 0, step: 0.1, speed: 1, loop: true, time: 0, isPlaying: true },
])('a clip of $duration s comes to $time s', ({ duration, from, step, speed, loop, ...end }) => {
  // Has to come before the time is set, because setClips rewinds to 0.
  getState().setClips([{ name: 'Wave', duration }]);
  setState({ currentTime: from, playbackSpeed: speed, loop, isPlaying: true });
  advancePlayhead(step);
  expect(getState().currentTime).toBeCloseTo(end.time);
  expect(getState().isPlaying).toBe(end.isPlaying);
});

test('choosing the same model again rewinds it and keeps its clips', () => {
  getState().setSelectedAnimationModelId('hat');
  getState().setClips([{ name: 'Wave', duration: 3 }]);
  setState({ currentTime: 2, isPlaying: true });
  getState().setSelectedAnimationModelId('hat');
  expect(getState()).toMatchObject({ currentTime: 0, isPlaying: false, clips: [{ name: 'Wave' }] });
  getState().setSelectedAnimationModelId('head');
  expect(getState().clips).toEqual([]);
});

test('a removed model plays no more, nor does one of another filter', () => {
  const { createNewProject, addAsset, removeAsset } = useProjectStore.getState();
  // Starts from a new project with a playing target, runs the step, and tells whether the clips
  // outlived it.
  const isPlayedOn = (leave: () => void) => {
    createNewProject('x');
    addAsset({ id: 'hat', type: 'model', name: 'hat.glb', metadata: {} });
    getState().setSelectedAnimationModelId('hat');
    getState().setClips([{ name: 'Wave', duration: 3 }]);
    leave();
    return getState().clips.length > 0;
  };
  expect(isPlayedOn(() => useProjectStore.getState().setAssetVisibility('hat', false))).toBe(true);
  expect(isPlayedOn(() => removeAsset('hat'))).toBe(false);
  // The loaded project holds an asset with the same id, so its absence can't be what clears the
  // clips.
  const { project } = useProjectStore.getState();
  const assets = [{ id: 'hat', type: 'model', name: 'hat.glb', metadata: {} }] as const;
  expect(
    isPlayedOn(() => useProjectStore.getState().loadProject({ ...project!, id: 'y', assets })),
  ).toBe(false);
});

// Negative times are held at zero, parts of a second are cut off and not rounded, and an hour
// stays 60 minutes.
test('times read as minutes and whole seconds', () => {
  expect([-1, 59.99, 75.9, 3600].map(formatClock)).toEqual(['0:00', '0:59', '1:15', '60:00']);
});
