/*
 * Sets how a project's sound plays: a call with a trigger ties one sound to a gesture, and a call
 * without one changes the playback of the sound itself. Both paths ask a manifest function for a
 * result first and store its manifest only when it is ok, so a refused call leaves the project as
 * it was. After the edit they write an AI note and tell the model what will now be heard.
 */
import { type JsonObject, stringOr } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import {
  type AudioRefusal,
  setAudioGestureTrigger,
  setAudioTrackPlayback,
} from '../../../document/manifest/audio';
import { isGame } from '../../../document/manifest/gameType';
import { editManifest } from '../../../document/store/editManifest';
import { writeAiNote } from '../aiNotes';
import { noProjectYet, openProject } from '../openFilter';
import { textIn } from '../toolArguments';

export function setAudio(args: JsonObject): AiToolResult {
  const project = openProject();
  if (!project) return noProjectYet;
  // With a trigger, `enabled`, `loop` and `masterVolume` are not read at all.
  return textIn(args.trigger) ? playOnGesture(args) : playWithFilter(args);
}

function playOnGesture(args: JsonObject): AiToolResult {
  const { manifest } = openProject()!;
  // The game check comes before the gesture is looked at, so even a valid gesture is refused in a
  // game.
  if (isGame(manifest)) {
    return {
      error:
        'This is a game — trigger sounds from the game script with kelvra.audio.play("id") in a callback (onTap/onCollision, or a gesture threshold in onUpdate), not set_audio trigger. set_audio without a trigger still works for an ambient bed.',
    };
  }
  const triggered = setAudioGestureTrigger(manifest, {
    asset: stringOr(args.asset, undefined),
    gesture: stringOr(args.trigger),
    volume: numberIn(args.volume),
  });
  if (!triggered.ok) {
    // A bad gesture is answered here, which leaves `refusal` only the two cases that both paths
    // share: no sound at all, or an unknown asset.
    if (triggered.reason === 'bad-gesture') {
      return {
        error: `"${triggered.gesture}" is not a gesture a filter can detect. Use one of: ${triggered.valid.join(', ')}. (Head-pose and tap triggers need a game.)`,
      };
    }
    return refusal(
      triggered,
      'No audio in this project. Ask the user to import a sound (Add → Sound), then I can trigger it on a gesture.',
    );
  }
  const { asset, gesture } = triggered;
  // The updater ignores the current manifest, since this one was worked out from the manifest read
  // above and no edit comes between.
  editManifest(() => triggered.manifest);
  writeAiNote(`audio trigger (${asset})`, textIn(args.summary) ?? `plays ${asset} on ${gesture}`);
  return {
    ok: true,
    asset,
    trigger: gesture,
    note: `"${asset}" now plays as a one-shot when the "${gesture}" gesture fires. It works on a filter (no script needed), and is captured into an export when it fires during the recording.`,
  };
}

function playWithFilter(args: JsonObject): AiToolResult {
  const { manifest } = openProject()!;
  const playback = setAudioTrackPlayback(manifest, {
    asset: stringOr(args.asset, undefined),
    enabled: flagIn(args.enabled),
    loop: flagIn(args.loop),
    volume: numberIn(args.volume),
    masterVolume: numberIn(args.masterVolume),
  });
  if (!playback.ok) {
    return refusal(
      playback,
      'No audio in this project. I can’t create sound files — ask the user to import one with Add → Sound (an .mp3 / .wav / .ogg), then I can make it play, loop, or set its volume.',
    );
  }
  const { asset, playing, loop, volume } = playback;
  editManifest(() => playback.manifest);
  const usual = `plays ${asset}${loop ? ' (looping)' : ''}`;
  writeAiNote(`audio (${asset})`, textIn(args.summary) ?? usual);
  const when = playing ? 'play with the filter' : 'stay silent until started';
  return {
    ok: true,
    asset,
    playing,
    loop,
    volume,
    note: `"${asset}" will ${when}. It plays in the preview and is included in exports.`,
  };
}

function refusal(refused: AudioRefusal, withoutSounds: string): AiToolResult {
  return refused.reason === 'no-audio'
    ? { error: withoutSounds }
    : { error: `No audio asset "${refused.asset}". Available: ${refused.available.join(', ')}.` };
}

/**
 * A value of the wrong type counts as not given, so the text "true" becomes undefined and not
 * true.
 */
const flagIn = (value: unknown) => (typeof value === 'boolean' ? value : undefined);
const numberIn = (value: unknown) => (typeof value === 'number' ? value : undefined);
