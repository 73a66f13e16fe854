/*
 * Gets the sound that accompanies a clip turned into frames, and wraps it as an asset of the
 * project. Where there is none to add, the result has no wav but still a report, so the caller can
 * run the report in each case.
 */
import type { ProjectAsset } from '../../document/projectRecord';
import type { ProgressTask } from '../../ui/notices/taskProgress';
import { toast } from '../../ui/notices/toast';
import { decodeAudioToWav } from '../media/decodeAudio';
import type { VideoImportOptions, VideoProbe } from '../video-dialog/videoImportRequest';
import { newAssetId } from './importedFile';

export interface ClipSound {
  readonly wav?: Uint8Array;
  /** Says what became of the sound; gets its name. */
  readonly report: (name: string) => void;
}

const longestSoundSeconds = 300;

/** The sound of the range that becomes a sequence. */
export async function takeSound(
  clip: File,
  { duration }: VideoProbe,
  range: VideoImportOptions,
  task: ProgressTask,
): Promise<ClipSound> {
  // The whole clip counts here, not the chosen range: ten seconds out of a clip of 301 seconds
  // come in silent, while a clip of exactly 300 seconds passes.
  if (duration > longestSoundSeconds) {
    const advice = 'The source clip is long; trim it to a few minutes first to keep its audio.';
    return { report: () => toast.info('Audio not added', advice) };
  }
  await task.stage('Extracting audio', 0.94);
  const sound = await decodeAudioToWav(clip, range);
  if (!sound) {
    const outcome = 'The video had no sound, so the sequence was imported silent.';
    return { report: () => toast.info('No audio to add', outcome) };
  }
  return {
    wav: sound.wav,
    report: (name) =>
      toast.success('Added the video’s audio', `${name} plays, looping, with the sequence.`),
  };
}

/**
 * It has no manifest key yet, since that is chosen when the file joins the project.
 */
export function soundAsset(base: string, data: Uint8Array): ProjectAsset {
  const name = `${base}.wav`;
  const metadata = { fileSize: data.byteLength };
  return { id: newAssetId(), type: 'audio', name, originalPath: `assets/${name}`, data, metadata };
}
