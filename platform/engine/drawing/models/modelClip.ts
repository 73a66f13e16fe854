/*
 * Plays one animation clip of a model and lets a trigger start, stop, restart or turn it. The
 * constructor chooses the clip, the trigger and what the trigger does; after that, update is
 * called once a frame and applies a fired trigger before it moves the mixer. A model without a
 * clip to play has no action, and the methods then do nothing.
 */
import { type AnimationAction, AnimationMixer, LoopOnce, LoopRepeat, type Object3D } from 'three';
import { asObject, finiteOr, stringOr } from '../../../../base/json';
import type { NamedClip } from '../../../../scene/rig/loadModel';
import type { FaceSignalTrigger } from '../../../../scripting/triggers/faceSignalTrigger';
import type { FilterTriggers } from '../signals/filterTriggers';
import type { TriggerDrive } from '../signals/triggerDrive';

/** What a trigger does to the clip when its gesture is completed. */
const actions: Readonly<Record<string, (clip: ModelClip) => void>> = {
  playPause: (clip) => clip.toggle(),
  play: (clip) => clip.play(),
  pause: (clip) => clip.pause(),
  restart: (clip) => clip.restart(),
  reverse: (clip) => clip.reverse(),
};

/** All that a clip could react to before there were named triggers. */
const anyBlink: FaceSignalTrigger = {
  binding: 'event',
  gesture: 'raw',
  signal: 'blinkLeft',
  holdMs: 0,
};

/** Plays the clip that a model's entry names, from the start or when the face says so. */
export class ModelClip {
  private readonly mixer: AnimationMixer;
  private readonly action: AnimationAction | undefined;
  private readonly speed: number;
  private readonly trigger: TriggerDrive | undefined;
  private readonly onTrigger: (clip: ModelClip) => void;

  constructor(
    model: Object3D,
    clips: readonly NamedClip[],
    animation: unknown,
    triggers: FilterTriggers,
    owner: string,
  ) {
    const { clip, autoplay, loop, holdLastFrame, when, ...settings } = asObject(animation);
    this.mixer = new AnimationMixer(model);
    this.speed = finiteOr(settings.speed, finiteOr(settings.playbackSpeed, 1));
    const isOlderForm = settings.trigger === 'blink' && settings.type === 'toggle_direction';
    // A named trigger in `when` takes precedence over the older form.
    const turnsOnBlink = !when && isOlderForm;
    this.trigger = turnsOnBlink
      ? triggers.drive(anyBlink, owner)
      : triggers.byName(stringOr(when), owner);
    const named = clips.findIndex(({ name }) => name === `${clip}`);
    // A name is tried first, then a position, then the first clip: with three clips, 7 ends at the
    // first. Without clips nothing is chosen.
    const chosen = clips[named >= 0 ? named : finiteOr(clip, 0)] ?? clips[0];
    const action = turnsOnBlink ? 'reverse' : stringOr(settings.action);
    // Unknown or absent actions toggle.
    this.onTrigger = actions[action] ?? ((it) => it.toggle());
    if (!chosen || !animation) return;
    this.action = this.mixer.clipAction(chosen.animation);
    this.action.setLoop(loop === false ? LoopOnce : LoopRepeat, Number.POSITIVE_INFINITY);
    // When set, a finished clip stays on its last frame; otherwise the model falls back to its
    // pose without the clip.
    this.action.clampWhenFinished = holdLastFrame === true;
    this.action.timeScale = this.speed;
    // play() registers the action with the mixer, and pausing then holds it at its start. Unless
    // autoplay says otherwise, a clip with a `trigger` waits.
    this.action.play().paused = !(autoplay ?? !settings.trigger);
  }

  update(seconds: number): void {
    if (this.trigger?.hasFired) this.onTrigger(this);
    this.mixer.update(seconds);
  }

  play(): void {
    const { action } = this;
    if (!action) return;
    // Neither running nor paused means finished and switched off, so it starts over. A paused clip
    // goes on from where it stopped.
    if (!action.isRunning() && !action.paused) action.reset();
    action.paused = false;
    action.play();
  }

  pause(): void {
    if (this.action) this.action.paused = true;
  }

  toggle(): void {
    if (this.action?.isRunning()) this.pause();
    else this.play();
  }

  restart(): void {
    this.action?.reset().play();
  }

  /** Runs back from where it is; from an end, the whole way. */
  reverse(): void {
    const { action } = this;
    if (!action) return;
    const isForward = action.timeScale > 0;
    const { duration } = action.getClip();
    if (!action.isRunning()) {
      // Resetting switches a finished action on again but also sets its time to 0, so the time is
      // kept first. Stopped at 4 of 10, it runs back from 4; finished at 10, back from 10.
      const { time } = action;
      action.reset();
      action.time = isForward && time === 0 ? 0 : time || duration;
      // A clip that hasn't left its start has nothing to run back through, so it plays forwards.
      if (isForward && time === 0) return void action.play();
    }
    action.timeScale = isForward ? -this.speed : this.speed;
    action.play();
  }
}
