/*
 * Checks metadata.handSurface for a blend mode the SDK does not know and for a texture that
 * matches no declared texture asset. The blend mode is tested first and even on a disabled
 * surface, whereas the texture matters only while the surface is on.
 */
import { isObject } from '../../base/json';
import { withoutAssetsFolder } from '../../base/paths';
import { prose } from '../../base/prose';
import type { ExportIssue } from '../exportIssue';
import { declaredNames } from './assetTypeWords';
import type { ExportSubject } from './exportSubject';
import { asWritten, blocker, isName } from './finding';

/**
 * Compared without any normalising, so case counts: "handMask" passes and "handmask" does not.
 */
const blendModes: ReadonlySet<string> = new Set([
  'normal',
  'multiply',
  'ink',
  'tattoo',
  'material',
  'glove',
  'handMask',
]);

export function* checkHandSurface({
  metadata: { handSurface },
  assetEntries,
}: ExportSubject): Generator<ExportIssue> {
  if (!isObject(handSurface)) return;
  const { blendMode, enabled, textureFile } = handSurface;
  // Null and undefined both mean that no mode was chosen and are accepted.
  if (blendMode !== undefined && blendMode !== null && !blendModes.has(asWritten(blendMode))) {
    yield blocker(
      'enum.blendMode.unknown',
      { target: 'handSurface', pointer: '/metadata/handSurface/blendMode' },
      prose`The hand surface blend mode "${asWritten(blendMode)}" is not one the SDK knows, so it
        falls back to normal blending and the authored look is lost. Use normal, multiply or
        material. Unlike the face mask, this comparison is case-sensitive and exact.`,
    );
  }
  // Only an explicit false turns the surface off, so a missing "enabled" still leads to the
  // texture check.
  if (enabled === false || !isName(textureFile)) return;
  if (declaredNames(assetEntries, 'texture').has(withoutAssetsFolder(textureFile))) return;
  yield blocker(
    'ref.asset.unknown',
    {
      target: 'handSurface',
      pointer: '/metadata/handSurface/textureFile',
      file: textureFile,
    },
    prose`The hand surface texture "${textureFile}" does not match the "file" of any declared
      texture asset. Like the face mask, this field names an ASSET's file rather than a package
      path. Without a match the hand surface renders untextured.`,
  );
}
