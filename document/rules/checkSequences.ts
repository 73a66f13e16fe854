/*
 * Checks the assets whose normalised type is "sequence": the declared frame count, the frames that
 * can be found and the files in the folder. The package is indexed once for all sequences, by
 * playableFrames over file names in any folder and by folderContents over the sequences' own
 * folders. Each sequence is then judged against both results, since a frame can be found without
 * lying in its folder. A bad count ends the checks of that sequence, so checkFrames only gets
 * numbers above zero.
 */
import { type JsonObject, stringOr } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue } from '../exportIssue';
import { foldersOf, frameFileName } from '../package/packagePath';
import { normaliseAssetType } from './assetTypeWords';
import type { ExportSubject } from './exportSubject';
import { assetLocator, asWritten, blocker, warning } from './finding';
import { type PackageFiles, pathExtension } from './packageFiles';

/** What a sequence's folder holds. */
interface FolderContent {
  frames: number;
  /** Files that are no PNG pictures. */
  foreign: number;
}

export function* checkSequences({ assetEntries, files }: ExportSubject): Generator<ExportIssue> {
  const sequences = assetEntries.filter(([, { type }]) => normaliseAssetType(type) === 'sequence');
  if (sequences.length === 0) return;
  const playable = playableFrames(files);
  const contents = folderContents(
    files,
    sequences.map(([, entry]) => sequenceFolder(entry)),
  );
  for (const [key, entry] of sequences) {
    const frameCount = entry.frameCount ?? 0;
    // Written as a negated test so that NaN fails it too. An absent or null count has become 0
    // above and is reported as 0.
    if (!(typeof frameCount === 'number' && frameCount > 0)) {
      yield invalidFrameCount(key, frameCount);
      continue;
    }
    const folder = sequenceFolder(entry);
    // Without a folder there is no prefix to look up. A folder of just "/" also ends up here, as
    // its slash is stripped.
    if (folder === '') continue;
    // The entry is there because folderContents was seeded with the same sequenceFolder and
    // framePrefix results for these sequences.
    const content = contents.get(framePrefix(folder))!;
    yield* checkFrames(key, folder, frameCount, playable, content.frames);
    if (content.foreign > 0) yield foreignFiles(key, content.foreign);
  }
}

function* checkFrames(
  key: string,
  folder: string,
  declared: number,
  playable: PlayableFrames,
  shipped: number,
): Generator<ExportIssue> {
  const locator = assetLocator(key, 'frameCount');
  // Counts what can be found under any folder, while shipped counts the frames in the sequence's
  // own folder. The two can differ in both directions.
  const present = playable.countBelow(declared);
  if (present < declared) {
    yield blocker(
      'sequence.frame.missing',
      locator,
      prose`Sequence asset "${key}" declares ${declared} frames but only ${present} are in the
        package (first missing: ${frameFileName(playable.firstGap + 1)} in "${folder}"). The SDK
        does not list the folder — it builds each path as "assets/${folder}/frame000001.png" and up
        — so a missing or differently-named frame uploads as fully transparent and the animation
        blinks to nothing. Either set frameCount to ${present}, or add the missing frames with
        exactly that six-digit name.`,
    );
  }
  if (shipped > declared) {
    yield warning(
      'sequence.frame.unused',
      locator,
      prose`Sequence asset "${key}" ships ${shipped} frames but declares frameCount ${declared}.
        The SDK reads exactly frameCount frames and stops, so the last ${shipped - declared} never
        play and are dead weight in the package.`,
    );
  } else if (present >= declared && shipped > 0 && shipped < declared) {
    // With files 1 to 3 and a count of 4, file 3 serves index 2 and, by the retry, index 3.
    // Nothing is missing, yet the last index repeats a picture. A folder with no frames of its own
    // is left out, since its frames come from elsewhere.
    yield warning(
      'sequence.frame.unused',
      locator,
      prose`Sequence asset "${key}" declares ${declared} frames but the package holds ${shipped}.
        Every index still resolves only because the SDK retries each frame's zero-based name, which
        makes the last ${declared - shipped} index(es) land on an earlier frame — so the end of the
        animation repeats. Set frameCount to ${shipped}.`,
    );
  }
}

function invalidFrameCount(key: string, frameCount: unknown): ExportIssue {
  return blocker(
    'sequence.frameCount.invalid',
    assetLocator(key, 'frameCount'),
    prose`Sequence asset "${key}" has a frameCount of ${asWritten(frameCount)}. The SDK rejects a
      sequence with no frames outright, and because assets are required by default that fails the
      whole filter.`,
  );
}

function foreignFiles(key: string, count: number): ExportIssue {
  return warning(
    'sequence.frame.notPng',
    assetLocator(key, 'folder'),
    prose`The folder for sequence asset "${key}" contains ${count} file(s) that are not .png. The
      SDK only ever looks for .png frames, so these ship but can never be shown.`,
  );
}

interface PlayableFrames {
  /** The first zero-based index for which the engine finds no picture. */
  readonly firstGap: number;
  countBelow(frameCount: number): number;
}

/**
 * The frame indexes for which the engine finds a picture. Its last resort is a scan by file name,
 * so a frame in any folder serves every sequence; and frame n serves both index n - 1 and, by the
 * zero-based retry, index n. Going by the shipped files keeps absurd frame counts harmless.
 */
function playableFrames({ byBaseName }: PackageFiles): PlayableFrames {
  // A set, because neighbouring files claim the same index: files 1 and 2 both serve index 1.
  const found = new Set<number>();
  for (const name of byBaseName.keys()) {
    const number = Number(/^frame(\d{6,})\.png$/.exec(name)?.[1] ?? Number.NaN);
    // The number must turn back into the very same name. This drops names that failed the pattern,
    // which carry NaN, and names whose digits are padded differently.
    if (frameFileName(number) !== name) continue;
    found.add(number);
    // The guard keeps -1 out. As the lowest entry it would shift each place by one and make the
    // first place look like a gap.
    if (number > 0) found.add(number - 1);
  }
  const indexes = [...found].sort((a, b) => a - b);
  // In a sorted list of distinct indexes from 0, index and place agree up to the first gap. Files
  // 1 and 4 give 0, 1, 3, 4: place 2 holds 3, so the gap is 2.
  const gap = indexes.findIndex((index, place) => index !== place);
  return {
    firstGap: gap < 0 ? indexes.length : gap,
    countBelow(frameCount) {
      // The place of the first index at or past the limit equals the number of indexes below it.
      // For 0, 1, 3, 4 and a limit of 4 that is 3.
      const end = indexes.findIndex((index) => index >= frameCount);
      return end < 0 ? indexes.length : end;
    },
  };
}

function folderContents(
  { paths }: PackageFiles,
  folders: readonly string[],
): ReadonlyMap<string, FolderContent> {
  // Each folder starts at zero, so a sequence without any files still has an entry. Sequences that
  // share a folder share one entry.
  const contents = new Map<string, FolderContent>(
    folders.map((folder) => [framePrefix(folder), { frames: 0, foreign: 0 }]),
  );
  for (const path of paths) {
    for (const folder of foldersOf(path)) {
      const content = contents.get(folder);
      if (!content) continue;
      // The rest of the path must be the bare frame name, so a frame in a subfolder is not
      // counted. Being a .png, it is not foreign either.
      if (/^frame\d{6}\.png$/.test(path.slice(folder.length))) content.frames += 1;
      if (pathExtension(path) !== 'png') content.foreign += 1;
    }
  }
  return contents;
}

function sequenceFolder(entry: JsonObject): string {
  // Makes "s/" and "s" the same folder; otherwise framePrefix would build "assets/s//", which
  // matches no normal path.
  return stringOr(entry.folder).replace(/\/$/, '');
}

function framePrefix(folder: string): string {
  return `assets/${folder}/`;
}
