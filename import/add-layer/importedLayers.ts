/*
 * Adds the layers that start from a file. Each function awaits the import, stops if nothing came
 * back, then makes whatever manifest edit the layer needs, shows a toast and returns a row id. The
 * prefix of that id tells what kind of row it is: meta, pass or asset. The edits that complete a
 * layer go through continueEdit, which ties them to the import before them.
 */
import { withoutExtension } from '../../base/paths';
import { setHandAttachment } from '../../document/manifest/anchors';
import { withRepeatingClip } from '../../document/manifest/assetEntries';
import { setAudioTrackPlayback } from '../../document/manifest/audio';
import {
  type BackgroundSegmentationConfig,
  replaceBackdrop,
} from '../../document/manifest/backdrop';
import { isGame } from '../../document/manifest/gameType';
import { tableLayout } from '../../document/manifest/lutPasses';
import { joinPointer } from '../../document/manifest/pointer';
import { continueEdit, editManifest } from '../../document/store/editManifest';
import { toast } from '../../ui/notices/toast';
import {
  audioFileFilters,
  imageFileFilters,
  lutFileFilters,
  modelFileFilters,
  videoFileFilters,
} from '../assets/fileFilters';
import type { GivenFile } from '../assets/importedFile';
import { pickAndImportAsset } from '../assets/pickAndImportAsset';
import { addLutPass } from './lutPass';

/**
 * Each gives the id of the new layer's row; none when the author cancels or the file is refused. One
 * undo takes the layer and its file back, however long the editor draws between the two.
 */
type Added = Promise<string | undefined>;

/**
 * One fixed id, as the backdrop is a single setting of the filter and not an entry in a list; the
 * background blur returns it as well.
 */
export const backdropRowId = 'meta:backgroundSegmentation';

export async function addBackgroundImage(): Added {
  const imported = await pickAndImportAsset(imageFileFilters);
  if (!imported) return undefined;
  setBackdrop({ mode: 'replace', backgroundImage: imported.key });
  toast.success('Added a background image', imported.asset.name);
  return backdropRowId;
}

export async function addBackgroundClip(): Added {
  const imported = await pickAndImportAsset(videoFileFilters, undefined, true);
  if (!imported) return undefined;
  const { asset, key } = imported;
  // A picked file may turn out to be a still. A sequence counts as moving whatever its frame
  // count; for other types a missing count is read as 1, so only 2 frames or more make a video.
  if (asset.type === 'sequence' || (asset.frameCount ?? 1) > 1) {
    setBackdrop({ mode: 'replaceSequence', backgroundSequence: key });
    // Done only for moving backgrounds, as a still has nothing to repeat.
    editManifest((manifest) => withRepeatingClip(manifest, key));
    toast.success('Added a background video', asset.name);
  } else {
    setBackdrop({ mode: 'replace', backgroundImage: key });
    toast.success(
      'Added a background image',
      `${asset.name} is a single frame, so it was added as a still.`,
    );
  }
  return backdropRowId;
}

/**
 * Shared by the image and the clip, so that both switch the backdrop on in the same way; the mode
 * and the file's key come from the caller.
 */
function setBackdrop(config: BackgroundSegmentationConfig): void {
  continueEdit((manifest) => replaceBackdrop(manifest, { enabled: true, ...config }));
}

export async function addColourLut(file?: GivenFile): Added {
  const imported = await pickAndImportAsset(lutFileFilters, 'lut', false, file);
  if (!imported) return undefined;
  const { asset, key, manifest } = imported;
  // Gives no size when the picture does not fit a LUT atlas. The check needs the imported asset,
  // so by then the file is already in the project and stays there, as the message says.
  const size = tableLayout(asset);
  if (!size) {
    toast.error(
      'This PNG is not a supported LUT atlas',
      'PNG LUTs must be a square 8×8 slice grid with a 16–512px side. The file was imported, but no broken pass was added.',
    );
    return undefined;
  }
  // The pass is added to the manifest that the import returned, not to one read earlier.
  const added = addLutPass(manifest, { key, name: withoutExtension(asset.name), size });
  // Ignores the manifest it is offered and puts in the one built above. That loses nothing as long
  // as no await comes between the import and this line.
  continueEdit(() => added.manifest);
  toast.success(
    'Added a colour LUT',
    `${asset.name} — ${size.lutSize}-point grade. Set the amount in the layer settings.`,
  );
  // Uses the id that addLutPass settled on, which can differ from the wanted name when that was
  // taken.
  return `pass:${added.id}`;
}

export async function addFaceModel(file?: GivenFile): Added {
  const imported = await pickAndImportAsset(modelFileFilters, 'model', false, file);
  if (!imported) return undefined;
  // No edit follows the import: the model's own asset row is the layer, and its place on the face
  // is chosen later in the settings.
  toast.success(
    'Added a model on the face',
    `${imported.asset.name} — pin it to a spot in the layer settings.`,
  );
  return `asset:${imported.key}`;
}

export async function addHandModel(file?: GivenFile): Added {
  const imported = await pickAndImportAsset(modelFileFilters, 'model', false, file);
  if (!imported) return undefined;
  const { asset, key } = imported;
  // The one step that sets this apart from a face model: the imported asset is attached to the
  // hand, addressed by its pointer under assets.
  continueEdit((manifest) => setHandAttachment(manifest, joinPointer('/assets', key), 'hand'));
  toast.success(
    'Added a model on the hand',
    `${asset.name} — hand tracking switched on for this filter.`,
  );
  return `asset:${key}`;
}

export async function addSound(): Added {
  const imported = await pickAndImportAsset(audioFileFilters, 'audio');
  if (!imported) return undefined;
  const { asset, key, manifest } = imported;
  // The helper runs before the toast appears, and outside games it does more than word the
  // message: it also edits the manifest. In a game nothing is set to play, as the script is
  // expected to start the sound.
  toast.success('Added a sound', isGame(manifest) ? gameSoundHint() : playWithFilter());
  return `asset:${key}`;

  function gameSoundHint(): string {
    return `${asset.name} — play it from your game script with kelvra.audio.play("${key}"), or turn on "Starts" in the sound settings for an ambient bed.`;
  }

  function playWithFilter(): string {
    const playback = setAudioTrackPlayback(manifest, { asset: key, enabled: true });
    // When playback cannot be set up, the sound still counts as added; the toast then names the
    // file without promising that it plays.
    if (!playback.ok) return asset.name;
    continueEdit(() => playback.manifest);
    return `${asset.name} — it plays with the filter. Loop, mute or set its volume in the sound settings.`;
  }
}
