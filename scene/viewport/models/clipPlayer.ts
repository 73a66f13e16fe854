import { type AnimationAction, AnimationMixer, type Object3D } from 'three';
import type { NamedClip } from '../../rig/loadModel';

export interface Playhead {
  readonly isPlaying: boolean;
  /** In seconds. */
  readonly currentTime: number;
  readonly selectedClipIndex: number;
}

/** The clip that a model asks for by name or index, if it has it. */
export function findClipIndex(clips: readonly NamedClip[], clip: unknown): number | undefined {
  const index = typeof clip === 'number' ? clip : clips.findIndex(({ name }) => name === clip);
  return clips[index] && index;
}

/** Plays one clip of a model at a time, or holds it where the playhead stands. */
export class ClipPlayer {
  readonly #mixer: AnimationMixer;
  readonly #actions: readonly AnimationAction[];
  #chosen: AnimationAction | undefined;

  constructor(model: Object3D, clips: readonly NamedClip[]) {
    this.#mixer = new AnimationMixer(model);
    this.#actions = clips.map(({ animation }) => this.#mixer.clipAction(animation));
  }

  /** The clip that the model asks for comes before the timeline's. */
  update(seconds: number, own: number | undefined, playhead: Playhead): void {
    const action = this.#actions[own ?? playhead.selectedClipIndex] ?? this.#actions[0];
    if (!action) return;
    if (action !== this.#chosen) {
      this.#chosen?.stop();
      this.#chosen = action.reset().play();
    }
    action.paused = !playhead.isPlaying;
    if (action.paused) action.time = playhead.currentTime;
    this.#mixer.update(action.paused ? 0 : seconds);
  }

  dispose(): void {
    this.#mixer.stopAllAction();
  }
}
