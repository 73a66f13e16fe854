/*
 * Turns a GIF or a video into a sequence of PNG frames, for a video with its sound if the author
 * wants it. A GIF is decoded straight away, while a video is first probed, then its options are
 * asked for with a way to measure sample frames, then it is decoded. Video frames come from the
 * host where it has an encoder, and from the browser otherwise; both ways yield the same record.
 * Decoding and sound extraction run while the engine is paused, and the engine is resumed whether
 * they succeed or fail.
 */
import type { ImageSize } from '../../base/imageSize';
import { messageOf } from '../../base/messageOf';
import { fileExtension } from '../../document/package/assetKind';
import { currentOpening } from '../../document/session/openProject';
import { undoHistoryStats } from '../../document/store/projectStore';
import { pauseEngine } from '../../engine/pauseEngine';
import { beginProgressTask, type ProgressTask } from '../../ui/notices/taskProgress';
import { type ClipSource, videoImportMaxFrames } from '../media/clipSource';
import { decodeGifToPngFrames } from '../media/decodeGifToPngFrames';
import {
  decodeVideoToPngFrames,
  framesFromHost,
  openVideoMeasurer,
  probeVideo,
} from '../media/decodeVideo';
import { hasNativeSequenceEncoder, measureFrameViaHost } from '../media/hostFrames';
import { sequenceFrameSize } from '../media/sequenceFrameSize';
import {
  type MeasureFrameBytes,
  requestVideoImportOptions,
  type VideoImportOptions,
  type VideoProbe,
} from '../video-dialog/videoImportRequest';
import { type ClipSound, soundAsset, takeSound } from './clipSound';
import { withCutShortNotice } from './cutShortNotice';
import { ImportRefusal, type PickedFile, type PreparedImport } from './importedFile';
import { sequenceAsset, totalBytes, uniqueSequenceName } from './sequences';

/**
 * What the GIF decoder and both video decoders agree on, so that one function can build the asset
 * from any of them.
 */
interface DecodedClip extends ImageSize {
  readonly frames: readonly Uint8Array[];
  readonly fps: number;
  readonly loop: boolean;
}

/** Media types by extension; the browser finds out by itself what the file really is. */
const videoTypes = new Map([
  ['mp4', 'video/mp4'],
  ['mov', 'video/quicktime'],
  ['webm', 'video/webm'],
  ['avi', 'video/mp4'],
]);

export const isVideoExtension = (extension: string) => videoTypes.has(extension);
export const isClipExtension = (extension: string) =>
  extension === 'gif' || isVideoExtension(extension);

/**
 * Takes off one extension, in capitals or not: "walk.mov.mp4" becomes "walk.mov".
 */
export const clipBaseName = (fileName: string) =>
  fileName.replace(/\.(gif|mp4|mov|webm|avi)$/i, '');

/** For a video, asks first how it is to come in; null when the author cancels. */
export async function prepareClip(file: PickedFile): Promise<PreparedImport | null> {
  const extension = fileExtension(file.fileName);
  const clip = new File([file.data as BlobPart], file.fileName, {
    type: videoTypes.get(extension),
  });
  if (extension === 'gif') {
    // No options and no sound here: size, rate and looping come from the decoder's info.
    const prepared = await decodeInBackground(file, 'image/gif', async () => {
      const { frames, info } = await decodeGifToPngFrames(file.data);
      return { ...info, frames };
    });
    return withCutShortNotice(prepared, clip);
  }
  const opening = currentOpening();
  const probe = await readProbe(clip);
  const source = sourceOf(file);
  const options = await askForOptions(clip, source, probe);
  // The question may stay open for long. Checking here saves decoding for a project that has been
  // left; the caller checks again after the decoding.
  if (!options || currentOpening() !== opening) return null;
  const mimeType = extension === 'webm' ? 'video/webm' : 'video/mp4';
  const prepared = await decodeInBackground(
    file,
    mimeType,
    (task) => decodeVideo(clip, source, probe, options, task),
    (task) => (options.includeAudio ? takeSound(clip, probe, options, task) : undefined),
  );
  return withCutShortNotice(prepared, clip);
}

/**
 * A path is preferred when the picked file has one; its bytes serve otherwise.
 */
const sourceOf = ({ filePath, fileName, data }: PickedFile): ClipSource =>
  filePath === undefined ? { bytes: data, fileName } : { path: filePath, fileName };

async function readProbe(clip: File): Promise<VideoProbe> {
  try {
    return { ...(await probeVideo(clip)), fileBytes: clip.size };
  } catch (error) {
    // Rethrown as a refusal so that the toast says the file could not be read, not that its import
    // failed.
    throw new ImportRefusal(`Could not read ${clip.name}`, messageOf(error));
  }
}

async function askForOptions(
  clip: File,
  source: ClipSource,
  probe: VideoProbe,
): Promise<VideoImportOptions | null> {
  if (hasNativeSequenceEncoder()) {
    // Start and end are the same moment and the limit is one frame, so the host encodes a single
    // sample with the chosen compression.
    const measure: MeasureFrameBytes = (lines, atSeconds, compression) =>
      measureFrameViaHost(source, {
        fps: 1,
        lines: frameHeight(probe, lines),
        startSeconds: atSeconds,
        endSeconds: atSeconds,
        maxFrames: 1,
        compression,
      });
    return requestVideoImportOptions(clip.name, probe, measure);
  }
  // The measurer stays open as long as the question does, and is disposed of whether that is
  // answered, cancelled or fails. It takes no compression, so the measure leaves that argument
  // out.
  const measurer = await openVideoMeasurer(clip);
  const measure: MeasureFrameBytes = (lines, atSeconds) =>
    measurer.measure(sequenceFrameSize(probe, lines), atSeconds);
  return requestVideoImportOptions(clip.name, probe, measure).finally(measurer.dispose);
}

/** The host scales by height alone, whatever side the author's line count is about. */
const frameHeight = (probe: VideoProbe, lines: number | null) =>
  lines === null ? null : sequenceFrameSize(probe, lines).height;

async function decodeVideo(
  clip: File,
  source: ClipSource,
  probe: VideoProbe,
  options: VideoImportOptions,
  task: ProgressTask,
): Promise<DecodedClip> {
  const { maxEdge, fps, startSeconds, endSeconds, compression } = options;
  const size = sequenceFrameSize(probe, maxEdge);
  const label = `Decoding ${clip.name}`;
  if (hasNativeSequenceEncoder()) {
    const frames = await framesFromHost(clip, source, {
      fps,
      lines: frameHeight(probe, maxEdge),
      startSeconds,
      endSeconds,
      maxFrames: videoImportMaxFrames,
      compression,
    });
    // The host reports nothing between its start and its end, so progress jumps to 0.8, the value
    // that the browser's way reaches with its last frame.
    await task.stage(label, 0.8);
    return { frames, ...size, fps, loop: false };
  }
  // The browser's decoder limits the longer side, so it gets that side of the computed size. A
  // null limit passes through as null.
  const { frames, info } = await decodeVideoToPngFrames(
    clip,
    {
      fps,
      startSeconds,
      endSeconds,
      maxEdge: maxEdge && Math.max(size.width, size.height),
    },
    async (done, count) => {
      // Every fourth frame and the last one update the progress: of 10 frames, 4, 8 and 10 do.
      // Frame 8 stands at 0.15 + 0.65 × 8 / 10 = 0.67.
      if (done % 4 !== 0 && done !== count) return;
      await task.stage(`${label} — frame ${done} of ${count}`, 0.15 + (0.65 * done) / count);
    },
  );
  // The loop flag comes after the spread, so a video does not loop whatever the info says.
  return { ...info, frames, loop: false };
}

/** Shows the progress, and has the engine leave the machine to the decoder. */
async function decodeInBackground(
  { fileName, data }: PickedFile,
  mimeType: string,
  decode: (task: ProgressTask) => Promise<DecodedClip>,
  findSound?: (task: ProgressTask) => Promise<ClipSound> | undefined,
): Promise<PreparedImport> {
  const task = beginProgressTask('Importing sequence/video');
  const resumeEngine = await pauseEngine();
  try {
    await task.stage(`Decoding ${fileName}`, 0.15);
    const clip = await decode(task);
    // Stops before a name is taken or an asset built; a sequence needs at least one frame.
    if (clip.frames.length === 0) throw new Error('The file contained no decodable frames.');
    logDecoded(clip.frames, data.byteLength);
    // Runs after the frames are done and while the engine is still paused. Nothing is found for a
    // GIF or for a video without the sound option.
    const found = await findSound?.(task);
    // Sequence and sound share this name, which ties the two together in the project and in the
    // report.
    const base = uniqueSequenceName(clipBaseName(fileName));
    // A sound result without a WAV adds no sound asset but still has its report, so the author can
    // learn what became of it.
    return {
      asset: sequenceAsset(base, clip, { fileSize: data.byteLength, mimeType }),
      sound: found?.wav && soundAsset(base, found.wav),
      report: found && (() => found.report(`${base}.wav`)),
    };
  } finally {
    await resumeEngine();
    task.done();
  }
}

function logDecoded(frames: readonly Uint8Array[], sourceBytes: number): void {
  // Rounded to whole units of 1,048,576 bytes, so anything under half of one shows as 0.
  const toMB = (bytes: number) => Math.round(bytes / 1_048_576);
  // Only some browsers have this memory field; the log shows -1 where it is absent.
  const { memory } = performance as { memory?: { readonly usedJSHeapSize: number } };
  const { depth, distinctAssetMB } = undoHistoryStats();
  console.log(
    `[import] decoded frames=${frames.length} pngMB=${toMB(totalBytes(frames))} srcMB=${toMB(sourceBytes)} heapMB=${memory ? toMB(memory.usedJSHeapSize) : -1} undoDepth=${depth} undoAssetMB=${distinctAssetMB}`,
  );
}
