/*
 * Shows the settings of one sound in three sections: when it plays, its level and its file. The
 * row is turned into a sound once, at the top, and each section reads the current settings from
 * the manifest by way of it. Edits are functions handed to ctx.edit, so they apply to the manifest
 * as it is then. A sound may lack a track of its own, or name an asset that is not there, and the
 * sections show different controls for these cases.
 */
import { asObject, finiteOr } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { assetFileName } from '../../document/manifest/assetKeys';
import {
  addAudioTrack,
  audioPlaybackHint,
  listSoundKeys,
  removeAudioTrack,
  setAudioTrackAsset,
  setMasterVolume,
} from '../../document/manifest/audio';
import { isGame } from '../../document/manifest/gameType';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { type PackageSize, sizeRowForAsset } from '../../document/packageSize/measurePackage';
import { usePackageSize } from '../../document/store/usePackageSize';
import { Button } from '../../ui/controls/Button';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import type { EditorProps, InspectorContext } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ValueText } from '../pieces/ValueText';
import { readSoundSettings, type Sound, soundOf, writeSoundSettings } from '../soundSettings';

interface SoundProps {
  readonly sound: Sound;
  readonly ctx: InspectorContext;
}

/** One sound: when it plays, how loud, and which file. */
export function AudioTrackInspector({ row, ctx }: EditorProps) {
  const sound = soundOf(row);
  const size = usePackageSize(ctx.manifest, ctx.assets);
  // Undefined when the package measurement has no row for this sound. The header then says so in
  // words, and the file section leaves out its Packed line.
  const packed = packedSize(size, ctx.manifest, sound.key);
  return (
    <InspectorBody>
      <InspectorHeader
        title={row.title}
        detail={`${assetFileName(ctx.manifest, sound.key)} · ${packed ?? 'not in the package'}`}
      />
      {sound.asset === undefined && (
        <NoteText>
          This track names <code>{sound.key}</code>, and there is no audio asset by that name. The
          runtime refuses the whole package when a track points at nothing, so this is worth fixing
          before export.
        </NoteText>
      )}
      <PlaybackSection sound={sound} ctx={ctx} />
      <LevelSection sound={sound} ctx={ctx} />
      <FileSection sound={sound} ctx={ctx} packed={packed} />
    </InspectorBody>
  );
}

/**
 * Both switches write through writeSoundSettings with the whole sound, because a sound without a
 * track keeps its settings on the file instead. The button for that case adds a track for the same
 * key, and it is shown just while the sound has none.
 */
function PlaybackSection({ sound, ctx }: SoundProps) {
  const { manifest, edit } = ctx;
  const { autoplay, loop } = readSoundSettings(manifest, sound);
  // A game can also start sounds from its script, so this adds the note on that and changes the
  // hint under Starts.
  const inGame = isGame(manifest);
  return (
    <InspectorSection title="When it plays" keys="audio">
      {inGame && (
        <NoteText>
          Two ways to play in a game. Leave Starts on for an ambient bed, such as music or room
          tone. Or turn it off and start the sound from the script (in the Code tab, under
          Everything), on a tap, a collision or a gesture, with{' '}
          <code>kelvra.audio.play("{sound.key}")</code>. Both can run at once.
        </NoteText>
      )}
      <SwitchRow
        label="Starts"
        name="Starts with the filter"
        hint={audioPlaybackHint(autoplay, inGame, sound.key)}
        checked={autoplay}
        onChange={(on) => edit((now) => writeSoundSettings(now, sound, { autoplay: on }))}
      />
      <SwitchRow
        label="Repeat"
        hint={loop ? 'Loops until the filter stops.' : 'Plays once each time.'}
        checked={loop}
        onChange={(on) => edit((now) => writeSoundSettings(now, sound, { loop: on }))}
      />
      {sound.track === undefined && (
        <>
          <NoteText>
            This sound has no track of its own, so it carries its settings on the file. A track
            gives it a volume separate from everything else.
          </NoteText>
          <div>
            <Button onClick={() => edit((now) => addAudioTrack(now, sound.key))}>
              Give it its own track
            </Button>
          </div>
        </>
      )}
    </InspectorSection>
  );
}

/**
 * Sets two separate levels. The first belongs to this sound and goes up to 2, so it can boost; the
 * second is stored once for the whole filter and stops at 1, so moving it here affects the other
 * sounds too.
 */
function LevelSection({ sound, ctx: { manifest, edit } }: SoundProps) {
  const { volume } = readSoundSettings(manifest, sound);
  // A missing or non-finite master volume shows as 1, the top of its slider, and is not stored
  // until the slider moves.
  const master = finiteOr(asObject(manifest.audio).masterVolume, 1);
  return (
    <InspectorSection title="Level" keys="volume · masterVolume">
      <SliderRow
        label="This track"
        name="This track's volume"
        hint="0 to 2 — above 1 is a boost."
        max={2}
        value={volume}
        onChange={(next) => edit((now) => writeSoundSettings(now, sound, { volume: next }))}
      />
      <SliderRow
        label="Everything"
        name="Master volume"
        max={1}
        value={master}
        onChange={(next) => edit((now) => setMasterVolume(now, next))}
      />
      <NoteText>Your app can mute the filter entirely — this is the level inside it.</NoteText>
    </InspectorSection>
  );
}

/**
 * Swapping and removing both act on the track, so a sound without one gets its file name as plain
 * text and no Remove button. Removing takes away the track alone, and the asset stays in the
 * manifest.
 */
function FileSection({ sound, ctx, packed }: SoundProps & { readonly packed?: string }) {
  const { manifest, edit } = ctx;
  const { key, track } = sound;
  const sounds = listSoundKeys(manifest);
  // One sound leaves nothing to swap to, so the hint points to importing another; from two on it
  // offers the swap.
  const hint =
    sounds.length > 1
      ? 'Point this track at a different sound already in the package.'
      : 'Import another sound in Files to swap it.';
  // The list also needs at least one sound to offer. The raw key serves as the placeholder, which
  // still gives a name to show if the track points at a sound that is not among the options.
  return (
    <InspectorSection title="The file" keys="assets · tracks">
      {track !== undefined && sounds.length > 0 ? (
        <SelectRow
          label="Plays"
          name="Which sound"
          hint={hint}
          value={key}
          placeholder={key}
          options={sounds.map((value) => ({ value, label: assetFileName(manifest, value) }))}
          onChange={(choice) => edit((now) => setAudioTrackAsset(now, track, choice))}
        />
      ) : (
        <FieldRow label="Plays" hint={hint}>
          <ValueText mono>{assetFileName(manifest, key)}</ValueText>
        </FieldRow>
      )}
      {packed && (
        <FieldRow label="Packed">
          <ValueText mono>{packed}</ValueText>
        </FieldRow>
      )}
      {track !== undefined && (
        <>
          <div>
            <Button
              variant="destructive"
              onClick={() => edit((now) => removeAudioTrack(now, track))}
            >
              Remove
            </Button>
          </div>
          <NoteText>
            Stops this sound playing. The file stays in the package — delete it in Files if you want
            the bytes back.
          </NoteText>
        </>
      )}
    </InspectorSection>
  );
}

/**
 * Gives the size as text ready to show, or undefined when no row matches, so callers can use it
 * both as the label and as the test for having one.
 */
function packedSize(size: PackageSize, manifest: FilterManifest, key: string): string | undefined {
  const row = sizeRowForAsset(size, manifest, key);
  return row && formatBytes(row.packedBytes);
}
