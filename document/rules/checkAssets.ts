/*
 * Walks the manifest's asset entries and yields what would keep each from loading. An entry's type
 * word decides the route: a sequence needs only a folder, while the other kinds need a file that
 * is looked up in the package and judged by its format. Models are also checked for their
 * placement. Findings are yielded one by one in manifest order, and one entry can give several.
 */
import { asList, type JsonObject } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue } from '../exportIssue';
import { normaliseAssetType } from './assetTypeWords';
import { checkAssetFormat } from './checkAssetFormat';
import type { ExportSubject } from './exportSubject';
import { assetLocator, asWritten, blocker, isBlank, isName, warning } from './finding';
import { locatePackageFile, pathExtension, resolvePackagePath } from './packageFiles';

export function* checkAssets(subject: ExportSubject): Generator<ExportIssue> {
  // Worked out once for the whole package: a single .bin anywhere changes the finding for each
  // .gltf asset.
  const shipsBuffers = [...subject.files.paths].some((path) => pathExtension(path) === 'bin');
  for (const [key, entry] of subject.assetEntries) {
    yield* checkEntry(subject, key, entry, shipsBuffers);
  }
}

function* checkEntry(
  subject: ExportSubject,
  key: string,
  entry: JsonObject,
  shipsBuffers: boolean,
): Generator<ExportIssue> {
  // An entry without a type counts as a texture, so it goes on to the file checks and isn't
  // reported as unknown.
  const kind = normaliseAssetType(entry.type);
  // There is no return here: an unknown type is reported and its file reference is still checked.
  // The format check has no rule for this kind and stays silent.
  if (kind === 'unknown') {
    yield blocker(
      'asset.type.unknown',
      assetLocator(key, 'type'),
      prose`Asset "${key}" has type "${asWritten(entry.type)}", which the SDK does not recognise.
        An unrecognised type never loads, and because assets are required by default that fails the
        whole filter. Use one of: texture, lut, font, audio, sequence, model3d.`,
    );
  }
  // Sequences name a folder, so they must leave before the test for "file", which would report
  // them all.
  if (kind === 'sequence') {
    if (isBlank(entry.folder)) yield missingFolder(key);
    return;
  }
  // With no file there is nothing to look up or judge. The return also skips the placement of a
  // model.
  if (isBlank(entry.file)) {
    yield missingFile(key);
    return;
  }
  if (isName(entry.file)) {
    // Only a literal false makes an asset optional; a missing member or null counts as required.
    yield* checkReference(subject, key, entry.file, entry.required !== false);
    // The path found in the package is preferred, with the written one as fallback. So the format
    // is judged even when the file is absent: a required texture at a missing "logo.webp" yields
    // both ref.file.unresolved and format.image.webp.
    const path = locatePackageFile(subject.files, entry.file) ?? entry.file;
    const format = checkAssetFormat(kind, key, path, shipsBuffers, assetLocator(key, 'file'));
    if (format) yield format;
  }
  if (kind === 'model3d') yield* checkPlacement(key, entry);
}

function missingFolder(key: string): ExportIssue {
  return blocker(
    'asset.path.missing',
    assetLocator(key, 'folder'),
    prose`Sequence asset "${key}" has no "folder". The SDK builds each frame path from it, so
      without one it looks for "assets//frame000001.png" and finds nothing.`,
  );
}

function missingFile(key: string): ExportIssue {
  return blocker(
    'asset.path.missing',
    assetLocator(key, 'file'),
    prose`Asset "${key}" has no "file". Point it at the package path of the file it should load.`,
  );
}

/**
 * Yields at most one finding. The same missing file is a blocker for a required asset and a
 * warning for an optional one, under one issue code.
 */
function* checkReference(
  { files, reportFragileResolution }: ExportSubject,
  key: string,
  file: string,
  isRequired: boolean,
): Generator<ExportIssue> {
  const locator = { ...assetLocator(key, 'file'), file };
  // Tells how the path was matched, not just whether it was, which the last branch depends on.
  const match = resolvePackagePath(files, file);
  if (!match && isRequired) {
    yield blocker(
      'ref.file.unresolved',
      locator,
      prose`Asset "${key}" points at "${file}", which is not in the package. A required asset that
        fails to load aborts the whole filter — nothing renders, not just this asset. Add the file,
        or set "required": false if it is genuinely optional.`,
    );
  } else if (!match) {
    yield warning(
      'ref.file.unresolved',
      locator,
      prose`Asset "${key}" points at "${file}", which is not in the package. It is marked
        optional, so the SDK drops the entry and carries on — but anything referring to this asset
        id silently gets nothing.`,
    );
  } else if (match === 'basename-scan' && reportFragileResolution) {
    yield warning(
      'ref.file.basenameOnly',
      locator,
      prose`Asset "${key}" resolves to "${file}" only by matching the file NAME, not the path. The
        SDK's last-resort lookup scans every package file and takes the first basename match in map
        order, so adding an unrelated file with the same name changes which one loads. Spell the
        full package path.`,
    );
  }
}

/**
 * The const assertion keeps the member names as literal types, so the issue code below is built as
 * exactly "asset.position.invalid" or "asset.rotation.invalid".
 */
const placements = [
  ['position', '[x, y, z] in canonical face centimetres'],
  ['rotation', '[x, y, z] Euler degrees'],
] as const;

function* checkPlacement(key: string, entry: JsonObject): Generator<ExportIssue> {
  for (const [member, meaning] of placements) {
    const value = entry[member];
    const count = asList(value).length;
    // Both members may be left out. When present, the number of items decides: a rotation of [0,
    // 90] has a count of 2 and is blocked.
    if (value === undefined || count === 3) continue;
    yield blocker(
      `asset.${member}.invalid`,
      assetLocator(key, member),
      prose`Asset "${key}" has a "${member}" of ${count} numbers. It must be exactly three:
        ${meaning}.`,
    );
  }
}
