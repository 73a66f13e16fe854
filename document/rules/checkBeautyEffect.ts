/*
 * Checks a manifest of type 'beauty_effect' against what the SDK's beauty path can load, and
 * yields nothing for other types. The contract check comes first, then texture and blend mode
 * layer by layer, then the colour LUT and the teeth-whitening LUT. The checks keep no state
 * between them, so their order decides only the order of the issues. File checks combine a lookup
 * in the package with a test of the extension, and the locators carry the file name so that an
 * issue can be tied to both the manifest field and the file.
 */
import { asObject, isObject, type JsonObject, stringOr } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue, ExportIssueLocator } from '../exportIssue';
import { beautyContractViolations } from '../package/beautyContract';
import { imageFormats, shownExtension } from './checkAssetFormat';
import { type ExportSubject, indexedObjects, itemLabel } from './exportSubject';
import { blocker, isName, jsonPointer, warning } from './finding';
import { type PackageFiles, packageHasPath, pathExtension } from './packageFiles';

/**
 * Entries must be lower case, because checkBlendMode lowercases the written value before the
 * lookup. It does not strip separators, so both spellings of the two-word modes have to be listed.
 */
const blendModes: ReadonlySet<string> = new Set([
  'normal',
  'multiply',
  'screen',
  'overlay',
  'soft_light',
  'softlight',
  'hard_light',
  'hardlight',
]);

/**
 * Caps how many contract violations are quoted in the one issue that reports them.
 */
const shownReasons = 4;

export function* checkBeautyEffect(subject: ExportSubject): Generator<ExportIssue> {
  const { manifest, files } = subject;
  if (manifest.type !== 'beauty_effect') return;
  yield* checkContract(subject);
  for (const [index, layer] of indexedObjects(manifest.layers)) {
    const label = itemLabel(layer, index);
    yield* checkTexture(layer, label, layerLocator(index, label, 'texture'), files);
    yield* checkBlendMode(layer, label, layerLocator(index, label, 'blendMode'));
  }
  yield* checkLut(asObject(manifest.lut), files);
  yield* checkTeethLut(asObject(manifest.teethWhitening), files);
}

function* checkContract({ manifest, metadata }: ExportSubject): Generator<ExportIssue> {
  // Without a declared beautyEffectVersion or a metadata.beauty object the contract is not tested
  // at all.
  if (manifest.beautyEffectVersion === undefined || !isObject(metadata.beauty)) return;
  const violations = beautyContractViolations(manifest);
  if (violations.length === 0) return;
  // The ellipsis appears only when something was cut: four violations are listed in full, while
  // six give the first four followed by "; …".
  const more = violations.length > shownReasons ? '; …' : '';
  const reasons = violations.slice(0, shownReasons).join('; ') + more;
  yield blocker(
    'beauty.contract',
    { target: 'manifest', pointer: '/metadata/beauty' },
    prose`A Beauty effect package only accepts the built-in beauty controls, and the SDK refuses
      this one: ${reasons}. Export it as an Effect instead — the effect path renders every beauty
      setting.`,
  );
}

function* checkTexture(
  layer: JsonObject,
  label: string,
  place: ExportIssueLocator,
  files: PackageFiles,
): Generator<ExportIssue> {
  const file = stringOr(layer.texture);
  if (file === '') {
    yield warning(
      'asset.path.missing',
      place,
      prose`Beauty layer "${label}" has no "texture". The SDK logs a warning and skips it, so the
        layer is inert — remove it, or point it at the artwork it was meant to composite.`,
    );
    // With no file name there is nothing to look up and no extension to judge, so the later tests
    // are skipped.
    return;
  }
  // The file is added only from here on, since the issue above has none to point at.
  const locator = { ...place, file };
  // There is no return after this issue, so the format is judged even for an absent file. A
  // missing "glow.webp" therefore yields both 'ref.file.unresolved' and 'format.image.webp'.
  if (!packageHasPath(files, file)) {
    yield blocker(
      'ref.file.unresolved',
      locator,
      prose`Beauty layer "${label}" points at "${file}", which is not in the package. The SDK logs
        "Texture not found" and skips the layer, so the rest of the effect renders and this piece of
        the look silently does not.`,
    );
  }
  const extension = pathExtension(file);
  // Tested ahead of imageFormats so that webp gets its own code and advice rather than the general
  // unsupported-format issue.
  if (extension === 'webp') {
    yield blocker(
      'format.image.webp',
      locator,
      prose`Beauty layer "${label}" uses a .webp texture. stb_image has no webp support, so the
        decode returns NULL and the layer never draws. Re-save it as .png.`,
    );
  } else if (!imageFormats.has(extension)) {
    yield blocker(
      'format.image.unsupported',
      locator,
      prose`Beauty layer "${label}" uses a .${shownExtension(extension)} texture, which stb_image
        cannot decode, so the layer never draws. Use .png.`,
    );
  }
}

function* checkBlendMode(
  { blendMode }: JsonObject,
  label: string,
  locator: ExportIssueLocator,
): Generator<ExportIssue> {
  // An unset blend mode is accepted without an issue. "Soft_Light" passes because case is ignored.
  if (!isName(blendMode) || blendModes.has(blendMode.toLowerCase())) return;
  yield blocker(
    'enum.blendMode.unknown',
    locator,
    prose`Beauty layer "${label}" uses blend mode "${blendMode}", which this parser does not know,
      so it falls back to normal and the authored look is lost. Use normal, multiply, screen,
      overlay, soft_light or hard_light. Note this parser accepts the underscore and no-separator
      spellings but NOT a hyphen — "soft-light" is silently normal.`,
  );
}

function* checkLut({ texture, enabled }: JsonObject, files: PackageFiles): Generator<ExportIssue> {
  // Only an explicit false switches the LUT off; a manifest that leaves out "enabled" still has
  // its LUT checked.
  if (!isName(texture) || enabled === false) return;
  const locator = { target: 'manifest', pointer: '/lut/texture', file: texture } as const;
  const extension = pathExtension(texture);
  // Unlike in checkTexture, the format test is the else branch, so a missing LUT is reported once
  // and its extension is not judged.
  if (!packageHasPath(files, texture)) {
    yield blocker(
      'ref.file.unresolved',
      locator,
      prose`The LUT "${texture}" is not in the package. LoadLutTexture fails and the whole colour
        grade is skipped, which for a beauty effect is most of what it does.`,
    );
  } else if (extension !== 'cube' && extension !== 'png') {
    yield blocker(
      'format.image.unsupported',
      locator,
      prose`The LUT "${texture}" is a .${shownExtension(extension)}. This loader reads .cube and
        .png only — it logs "Unsupported LUT format" for anything else and applies no grade at all.`,
    );
  }
}

function* checkTeethLut({ lutTexture }: JsonObject, files: PackageFiles): Generator<ExportIssue> {
  // "enabled" is not consulted here: a named LUT that the package lacks is reported whether or not
  // whitening is on.
  if (!isName(lutTexture) || packageHasPath(files, lutTexture)) return;
  yield warning(
    'ref.file.unresolved',
    { target: 'manifest', pointer: '/teethWhitening/lutTexture', file: lutTexture },
    prose`The teeth-whitening LUT "${lutTexture}" is not in the package. The SDK falls back to its
      built-in gradient, so whitening still works — it just will not be the shade that was authored.`,
  );
}

/**
 * The label serves as the id, while the pointer uses the position in manifest.layers, so layers
 * that share a label still get distinct pointers.
 */
function layerLocator(index: number, label: string, member: string): ExportIssueLocator {
  return { target: 'textLayer', id: label, pointer: jsonPointer('layers', index, member) };
}
