/*
 * Turns a dropped GIF, video or FBX file into an asset ready to be added, and tells the caller
 * which files need no such step. The decoder is picked by extension; the caller shows its label
 * while prepare runs. GIFs and videos become frame sequences, and their failures are reworded as
 * refusals that carry the file's name. FBX files are converted to GLB and then go the way of a
 * whole model.
 */
import { messageOf } from '../../base/messageOf';
import { fileExtension } from '../../document/package/assetKind';
import { convertFbx } from '../assets/convertFbx';
import { withCutShortNotice } from '../assets/cutShortNotice';
import { type GivenFile, ImportRefusal, type PreparedImport } from '../assets/importedFile';
import { clipBaseName, isVideoExtension } from '../assets/prepareClip';
import { prepareWholeModel } from '../assets/prepareModel';
import { sequenceAsset, uniqueSequenceName } from '../assets/sequences';
import { videoImportMaxFrames } from '../media/clipSource';
import { decodeGifToPngFrames } from '../media/decodeGifToPngFrames';
import { decodeWholeClip } from '../media/decodeVideo';

/**
 * GIF decoding reads the bytes in data, video decoding the File itself, so both travel together.
 */
export type DroppedFile = GivenFile & { readonly file: File };

/** Turns a dropped file into what a filter holds in its place, without asking anything. */
interface Decoder {
  /** What the author reads meanwhile. */
  label(fileName: string): string;
  prepare(
    dropped: DroppedFile,
    onProgress: (done: number, count: number) => Promise<void>,
  ): Promise<PreparedImport>;
}

const gif: Decoder = {
  label: (fileName) => `Decoding GIF ${fileName}`,
  prepare: ({ data, file }) =>
    orRefuse('GIF', file, async () => {
      const { frames, info } = await decodeGifToPngFrames(data);
      return asSequence(file, 'image/gif', { ...info, frames });
    }),
};

const video: Decoder = {
  label: (fileName) => `Decoding video ${fileName} (up to ${videoImportMaxFrames} frames)`,
  prepare: ({ file }, onProgress) =>
    orRefuse('video', file, async () => {
      const { frames, info } = await decodeWholeClip(file, onProgress);
      // An empty clip has to stop here, since sequenceAsset takes frames[0] as the asset's data.
      if (frames.length === 0) throw new Error('The file contained no decodable frames.');
      return asSequence(file, file.type, { ...info, frames, loop: false });
    }),
};

const fbx: Decoder = {
  label: (fileName) => `Converting ${fileName} to GLB`,
  prepare: async (dropped) => prepareWholeModel(await convertFbx(dropped)),
};

/** Undefined for files that a filter holds as they are. */
export function decoderFor(fileName: string): Decoder | undefined {
  const extension = fileExtension(fileName);
  if (extension === 'gif') return gif;
  if (extension === 'fbx') return fbx;
  return isVideoExtension(extension) ? video : undefined;
}

/**
 * Takes the decoding as a function, so that it starts inside the try and even an immediate throw
 * becomes a refusal.
 */
async function orRefuse(
  kind: string,
  file: File,
  decode: () => Promise<PreparedImport>,
): Promise<PreparedImport> {
  try {
    // Without this await, a rejection of withCutShortNotice would slip past the catch.
    return await withCutShortNotice(await decode(), file);
  } catch (error) {
    console.error(`Failed to decode ${kind}:`, error);
    throw new ImportRefusal(`Failed to import ${kind} "${file.name}"`, messageOf(error));
  }
}

function asSequence(
  { name, size }: File,
  mimeType: string,
  frames: Parameters<typeof sequenceAsset>[1],
): PreparedImport {
  // The name is checked once decoding is over, against the project as it then stands: with "dance
  // (48 frames)" present, dance.webm becomes dance_2.
  const base = uniqueSequenceName(clipBaseName(name));
  return { asset: sequenceAsset(base, frames, { fileSize: size, mimeType }) };
}
