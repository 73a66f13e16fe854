import { type AnimationAction, AnimationMixer, type Object3D } from 'three';
import type { NamedClip } from './loadModel';

export interface Playhead {
  readonly isPlaying: boolean;
  /** In seconds. */
  readonly currentTime: number;
  readonly selectedClipIndex: number;
}

/** Plays one clip of a model at a time, or holds it where the playhead stands. */
export class ClipPlayer {
  readonly #mixer: AnimationMixer;
  readonly #actions: readonly AnimationAction[];
  #chosen: AnimationAction | undefined;

  constructor(
    model: Object3D,
    private readonly clips: readonly NamedClip[],
  ) {
    this.#mixer = new AnimationMixer(model);
    this.#actions = clips.map(({ animation }) => this.#mixer.clipAction(animation));
  }

  /** `own` is the clip that the model asks for, by name or index; without it the timeline's counts. */
  update(seconds: number, own: unknown, playhead: Playhead): void {
    const action =
      this.#choose(own) ?? this.#actions[playhead.selectedClipIndex] ?? this.#actions[0];
    if (!action) return;
    if (action !== this.#chosen) {
      this.#chosen?.stop();
      this.#chosen = action.reset().play();
    }
    action.paused = !playhead.isPlaying;
    if (action.paused) action.time = playhead.currentTime;
    this.#mixer.update(action.paused ? 0 : seconds);
  }

  #choose(own: unknown): AnimationAction | undefined {
    const index =
      typeof own === 'number' ? own : this.clips.findIndex(({ name }) => own && name === own);
    return this.#actions[index];
  }

  dispose(): void {
    this.#mixer.stopAllAction();
  }
}
