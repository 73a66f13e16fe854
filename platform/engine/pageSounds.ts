/*
 * Turns the sound commands of a drawn picture into Web Audio playback. Encoded bytes are decoded
 * once and kept under their key, so later commands can play the same sound without bytes. All
 * sources run through one master gain, which is created together with the audio context on first
 * use and again after a close.
 */
import type { SoundCommand } from './drawing/sounds';

/** Plays the filter's sounds in the page, as its drawing worker asks. */
export class PageSounds {
  private context: AudioContext | null = null;
  private master: GainNode | null = null;
  private readonly decoded = new Map<string, Promise<AudioBuffer | null>>();
  private readonly playing = new Set<AudioBufferSourceNode>();
  /** Counts the stops: a sound that was still decoded then stays silent. */
  private round = 0;

  follow(commands: readonly SoundCommand[]): void {
    for (const command of commands) {
      if (command.kind === 'play') void this.play(command);
      else if (command.kind === 'stopAll') this.stopAll();
      else this.output().master.gain.value = command.volume;
    }
  }

  stopAll(): void {
    this.round += 1;
    for (const source of this.playing) source.stop();
    this.playing.clear();
  }

  /** The next filter may have other sounds under the same names. */
  forget(): void {
    this.stopAll();
    this.decoded.clear();
  }

  close(): void {
    this.forget();
    void this.context?.close();
    this.context = null;
    this.master = null;
  }

  private async play({
    key,
    bytes,
    volume,
    loops,
  }: Extract<SoundCommand, { kind: 'play' }>): Promise<void> {
    const { context, master } = this.output();
    if (bytes) {
      // Decoding detaches the buffer it gets, and the bytes may be a view into a larger one, so it
      // gets a copy of just this part.
      const whole = bytes.slice().buffer;
      // A broken file is silent.
      this.decoded.set(
        key,
        context.decodeAudioData(whole).catch(() => null),
      );
    }
    // Remembered before the wait: if stopAll() runs during decoding, the numbers differ afterwards
    // and the sound is dropped.
    const { round } = this;
    const buffer = await this.decoded.get(key);
    if (!buffer || round !== this.round) return;
    const source = context.createBufferSource();
    const gain = context.createGain();
    gain.gain.value = volume;
    Object.assign(source, { buffer, loop: loops });
    source.connect(gain).connect(master);
    // A source plays only once, so it leaves the set when it ends and stopAll() touches only those
    // still running.
    source.onended = () => this.playing.delete(source);
    this.playing.add(source);
    source.start();
  }

  private output() {
    this.context ??= new AudioContext();
    if (!this.master) {
      this.master = this.context.createGain();
      this.master.connect(this.context.destination);
    }
    return { context: this.context, master: this.master };
  }
}
