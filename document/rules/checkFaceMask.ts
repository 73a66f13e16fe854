/*
 * Checks metadata.faceMask, and yields nothing if it is not an object. The names of declared
 * textures and sequences are collected once and then shared by the check of the mask's own texture
 * and those of its extra shader inputs. These fields refer to assets by file or folder, so the
 * lookups go through the declared names, not the package's files. The fragment shader file is the
 * exception and is sought in the inline shaders and package paths. Apart from the texture check,
 * everything here also runs on a mask that is not enabled.
 */
import { asList, finiteOr, isObject, type JsonObject, stringOr } from '../../base/json';
import { withoutAssetsFolder } from '../../base/paths';
import { prose } from '../../base/prose';
import { faceMaskContract } from '../../shader/contract/faceMaskContract';
import type { ExportIssue, ExportIssueLocator } from '../exportIssue';
import { declaredNames } from './assetTypeWords';
import { type ExportSubject, indexedObjects } from './exportSubject';
import { asWritten, blocker, isBlank, isName, jsonPointer } from './finding';

/**
 * Entries are lower case without separators, the form that checkBlendMode reduces the written
 * value to.
 */
const blendModes: ReadonlySet<string> = new Set([
  'normal',
  'multiply',
  'screen',
  'overlay',
  'softlight',
  'hardlight',
]);

/** The first contract version that binds inputs of the author's own. */
const inputsContractVersion = 3;

/** The names by which the mask's texture fields can refer to assets. */
interface DeclaredMedia {
  /**
   * Names are compared after withoutAssetsFolder has been applied to the field, so both sets are
   * searched with the shortened form.
   */
  readonly textures: ReadonlySet<string>;
  readonly sequences: ReadonlySet<string>;
}

export function* checkFaceMask(subject: ExportSubject): Generator<ExportIssue> {
  const { faceMask: mask } = subject.metadata;
  if (!isObject(mask)) return;
  const media: DeclaredMedia = {
    textures: declaredNames(subject.assetEntries, 'texture'),
    sequences: declaredNames(subject.assetEntries, 'sequence'),
  };
  yield* checkBlendMode(mask);
  // Only a literal true counts as enabled here; a mask without the field has its texture left
  // unchecked.
  if (mask.enabled === true) yield* checkTexture(mask, media);
  yield* checkContract(mask);
  for (const [index, input] of indexedObjects(mask.inputs)) yield* checkInput(index, input, media);
  yield* checkShaderFile(mask, subject);
}

function* checkBlendMode({ blendMode }: JsonObject): Generator<ExportIssue> {
  if (blendMode === undefined || blendMode === null) return;
  const written = asWritten(blendMode);
  // Hyphens, underscores and whitespace are dropped after lowercasing, so "Soft-Light",
  // "soft_light" and "softLight" all become "softlight" and pass.
  if (blendModes.has(written.toLowerCase().replace(/[-_\s]/g, ''))) return;
  yield blocker(
    'enum.blendMode.unknown',
    maskLocator('blendMode'),
    prose`The face mask blend mode "${written}" is not one the SDK knows. It does not fail — it
      silently falls back to normal blending, so the authored look is lost with nothing to indicate
      why. Use one of: normal, multiply, screen, overlay, softLight, hardLight.`,
  );
}

function* checkTexture(
  { textureFile, shaderMode }: JsonObject,
  { textures, sequences }: DeclaredMedia,
): Generator<ExportIssue> {
  // A mask in shader mode may do without artwork, because its shader can produce the picture. If
  // it does name a texture, the lookup below still applies.
  if (isBlank(textureFile) && shaderMode !== 'shader') {
    yield blocker(
      'faceMask.texture.missing',
      maskLocator('textureFile'),
      prose`The face mask is enabled but has no artwork. Paint it in the mask editor, choose a
        texture for it, or switch it to shader mode — as it stands it would draw nothing on the
        device.`,
    );
  }
  if (!isName(textureFile)) return;
  const name = withoutAssetsFolder(textureFile);
  // Either kind of asset can serve as the mask's artwork, so a match in one set is enough.
  if (textures.has(name) || sequences.has(name)) return;
  yield blocker(
    'ref.asset.unknown',
    { ...maskLocator('textureFile'), file: textureFile },
    prose`The face mask texture "${textureFile}" does not match any declared asset. This field is
      NOT a package path — the SDK looks for an asset whose "file" (type texture) or "folder" (type
      sequence) is the same string. Add an entry to "assets" for the artwork, or point this at an
      existing one. Without it the mask is enabled and draws nothing.`,
  );
}

/**
 * Tests the number of extra inputs against the contract version and the input limit. The two tests
 * are independent, so one mask can yield both issues.
 */
function* checkContract({ inputs, contractVersion }: JsonObject): Generator<ExportIssue> {
  const count = asList(inputs).length;
  const limit = faceMaskContract.shaderInputLimit;
  // A missing version counts as 1. One input and no contractVersion gives 1 < 3 and so a blocker,
  // while a mask without extra inputs may keep an older version.
  if (count > 0 && finiteOr(contractVersion, 1) < inputsContractVersion) {
    yield blocker(
      'faceMask.contract.version',
      maskLocator('contractVersion'),
      prose`This face mask has additional shader inputs but does not opt into Face Mask contract
        v3. Set contractVersion to 3; older runtimes deliberately ignore metadata.faceMask.inputs.`,
    );
  }
  // Exactly the limit is allowed. Two inputs over it make the message ask for two to be removed.
  if (count > limit) {
    yield blocker(
      'faceMask.input.limit',
      maskLocator('inputs'),
      prose`This face mask connects ${count} additional shader inputs, but the SDK binds at most
        ${limit}. Remove ${count - limit} input(s); otherwise the shader header and runtime texture
        units cannot agree.`,
    );
  }
}

function* checkInput(
  index: number,
  { type, source }: JsonObject,
  { textures, sequences }: DeclaredMedia,
): Generator<ExportIssue> {
  // The comparison is exact, and the message counts inputs from 1 while the pointer keeps the
  // index from 0.
  if (type !== 'asset' && type !== 'sequence') {
    yield blocker(
      'pass.input.type.unknown',
      maskLocator('inputs', index, 'type'),
      prose`Face Mask shader input ${index + 1} has type "${asWritten(type)}". Contract v3 accepts
        only image assets and sequence/video assets.`,
    );
    // The type decides which set of names applies, so an unknown type leaves nothing to look the
    // source up in.
    return;
  }
  const file = stringOr(source);
  // Unlike the mask's own texture, an input must match the set for its type: a sequence folder
  // does not satisfy an 'asset' input.
  const [declared, wanted] =
    type === 'sequence' ? [sequences, 'sequence/video folder'] : [textures, 'image file'];
  if (declared.has(withoutAssetsFolder(file))) return;
  yield blocker(
    'ref.asset.unknown',
    { ...maskLocator('inputs', index, 'source'), file },
    prose`Face Mask shader input ${index + 1} points to "${file}", but no matching ${wanted} is
      declared in assets. Reconnect the input in the shader editor so the SDK can bind it.`,
  );
}

function* checkShaderFile(
  { fragmentShader, fragmentShaderFile: file }: JsonObject,
  { inlineShaders, files }: ExportSubject,
): Generator<ExportIssue> {
  // An inline fragmentShader on the mask makes the file name irrelevant. Otherwise the name may be
  // a key of the inline shaders or an exact package path.
  if (!isName(file) || fragmentShader || inlineShaders.has(file) || files.paths.has(file)) return;
  yield blocker(
    'ref.file.unresolved',
    { ...maskLocator('fragmentShaderFile'), file },
    prose`The face mask shader file "${file}" is not in the package. This lookup is exact — no
      "assets/" prefixing and no basename fallback — so the path must match the ZIP entry character
      for character. When it misses, the SDK logs a warning and draws the mask with the default
      texture shader instead.`,
  );
}

/**
 * Paths start at metadata.faceMask, so callers give only the members below it.
 */
function maskLocator(...members: readonly (string | number)[]): ExportIssueLocator {
  return { target: 'faceMask', pointer: jsonPointer('metadata', 'faceMask', ...members) };
}
