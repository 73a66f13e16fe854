/*
 * Judges by file extension alone whether the engine can read an asset's file, without opening it.
 * The kind of the asset picks a check from a table, and that check returns one finding or
 * undefined when there is nothing to report. Blockers stand for files that can't work, warnings
 * for models that may load with something lost or unproven. Within a check the special cases come
 * first, since they carry more exact advice than the general refusal at the end.
 */
import { prose } from '../../base/prose';
import type { ExportIssue, ExportIssueLocator } from '../exportIssue';
import type { AssetKind } from './assetTypeWords';
import { blocker, warning } from './finding';
import { pathExtension } from './packageFiles';

/** Image files that the engine can decode. */
export const imageFormats = formats('png jpg jpeg bmp tga psd gif hdr pic pnm ppm pgm');
/**
 * Has woff but not woff2, which gets a message of its own in the font check.
 */
const fontFormats = formats('ttf otf ttc woff pfb pfa cff');
const audioFormats = formats('wav mp3 flac');
/**
 * Being listed here only spares a model the final refusal; gltf and vrm are answered with their
 * own findings before this set is consulted.
 */
const modelFormats = formats('glb gltf vrm');

interface AssetFile {
  /**
   * The asset's key in the manifest, used to name it in messages.
   */
  readonly key: string;
  readonly extension: string;
  /**
   * Already carries the file's path, so the checks pass it on unchanged.
   */
  readonly locator: ExportIssueLocator;
  /** Whether any model buffer lies beside the models. */
  readonly shipsBuffers: boolean;
}

/**
 * Undefined means that there is nothing to report, so a check can give at most one finding per
 * file.
 */
type FormatCheck = (file: AssetFile) => ExportIssue | undefined;

/**
 * Partial because sequences and unknown types have no single file format to judge; for these the
 * lookup finds no check and the result is undefined.
 */
const checks: Readonly<Partial<Record<AssetKind, FormatCheck>>> = {
  texture: checkImage,
  // A lookup table may be a .cube file or a picture. Anything but "cube" goes through the image
  // rules, so a .webp table gets the same blocker as a .webp texture.
  lut: (file) => (file.extension === 'cube' ? undefined : checkImage(file)),
  font: checkFont,
  audio: checkAudio,
  model3d: checkModel,
};

/** What keeps the engine from reading an asset's file, going by its extension. */
export function checkAssetFormat(
  kind: AssetKind,
  key: string,
  path: string,
  shipsBuffers: boolean,
  locator: ExportIssueLocator,
): ExportIssue | undefined {
  // The path is added to the caller's locator here, so that each finding points at the file as
  // well as at the manifest entry.
  return checks[kind]?.({
    key,
    extension: pathExtension(path),
    locator: { ...locator, file: path },
    shipsBuffers,
  });
}

/** An extension as messages show it. */
export function shownExtension(extension: string): string {
  return extension || '(no extension)';
}

function checkImage({ key, extension, locator }: AssetFile): ExportIssue | undefined {
  // The set below would refuse webp too; it is asked for first to give its own issue code and
  // advice.
  if (extension === 'webp') {
    return blocker(
      'format.image.webp',
      locator,
      prose`Asset "${key}" is a .webp. The SDK's only image decoder is stb_image, which has no
        webp support whatsoever, so the texture decodes to NULL and the ENTIRE filter fails to load
        — not just this asset. Re-save it as .png (or .jpg if it has no transparency).`,
    );
  }
  if (imageFormats.has(extension)) return undefined;
  return blocker(
    'format.image.unsupported',
    locator,
    prose`Asset "${key}" is a .${shownExtension(extension)}, which stb_image cannot decode, so the
      texture is NULL and the whole filter fails to load. Use .png or .jpg.`,
  );
}

function checkFont({ key, extension, locator }: AssetFile): ExportIssue | undefined {
  // As with webp, the general refusal would also catch this, but its text would not say that plain
  // .woff works.
  if (extension === 'woff2') {
    return blocker(
      'format.font.woff2',
      locator,
      prose`Asset "${key}" is a .woff2. This build of FreeType has brotli compiled out, so the
        face never opens and every text layer using it renders NOTHING — with no error anywhere the
        author can see, because the package itself loads fine. Convert it to .ttf, .otf or .woff;
        .woff is fine, only .woff2 is not.`,
    );
  }
  if (fontFormats.has(extension)) return undefined;
  return blocker(
    'format.font.unsupported',
    locator,
    prose`Asset "${key}" is a .${shownExtension(extension)}, which FreeType cannot open, so every
      text layer using it renders nothing. Use .ttf or .otf.`,
  );
}

function checkAudio({ key, extension, locator }: AssetFile): ExportIssue | undefined {
  // No format needs special advice here, so one message covers all the rest: an .ogg and an .aac
  // get the same blocker.
  if (audioFormats.has(extension)) return undefined;
  return blocker(
    'format.audio.unsupported',
    locator,
    prose`Asset "${key}" is a .${shownExtension(extension)}. This build of miniaudio decodes WAV,
      MP3 and FLAC only — Vorbis is compiled out and AAC is not present at all. The file ships and
      the package loads; the sound simply never plays. Convert it to .wav, .mp3 or .flac.`,
  );
}

/**
 * The order matters: vrm and gltf are both in the set of model formats, so their tests must stand
 * before the lookup or their findings would be lost.
 */
function checkModel({ key, extension, locator, shipsBuffers }: AssetFile): ExportIssue | undefined {
  if (extension === 'vrm') {
    return warning(
      'format.model.vrm',
      locator,
      prose`Asset "${key}" is a .vrm. It loads — a VRM is a GLB — but the SDK reads it with plain
        cgltf, so the humanoid bone map, expressions, VRM spring bones and MToon materials are all
        dropped. Rebuild those in Studio's own spring-bone and material panels, or ship a .glb so
        nothing implies they carried over.`,
    );
  }
  // The flag speaks for the whole package, as the .gltf itself isn't read to see which buffers it
  // names.
  if (extension === 'gltf' && shipsBuffers) {
    return blocker(
      'format.model.externalBuffer',
      locator,
      prose`Asset "${key}" is a .gltf and the package contains a .bin buffer. The SDK calls
        cgltf_load_buffers with a NULL base path, so an external buffer URI can never be resolved
        and the model fails to load — which, since assets are required by default, fails the whole
        filter. Export the model as .glb, which embeds its buffer.`,
    );
  }
  // Reached only when the package has no .bin file. Whether the model is self-contained can't be
  // told from its name, hence a warning and not a blocker.
  if (extension === 'gltf') {
    return warning(
      'format.model.gltfUnverifiable',
      locator,
      prose`Asset "${key}" is a .gltf. Only a self-contained one works: the SDK calls
        cgltf_load_buffers with a NULL base path, so buffers must be base64 "data:" URIs. If this
        file references an external .bin the model fails to load and takes the filter with it.
        Exporting as .glb removes the question.`,
    );
  }
  // Of the three listed formats only glb can still arrive here, and it passes without a finding.
  if (modelFormats.has(extension)) return undefined;
  return blocker(
    'format.model.unsupported',
    locator,
    prose`Asset "${key}" is declared as a 3D model but the file is a
      .${shownExtension(extension)}. The SDK parses models with cgltf and reads nothing else. Use
      .glb.`,
  );
}

/**
 * Splits at single spaces, so "wav mp3 flac" gives three entries; a double space would add an
 * empty one, and a file without an extension would then pass. Entries are written without the dot.
 */
function formats(extensions: string): ReadonlySet<string> {
  return new Set(extensions.split(' '));
}
