/*
 * Checks the manifest's text layers, passing over other layer types. Each layer is tested for a
 * font asset that is not declared and for characters that cannot be drawn; the tests are
 * independent, so one layer can yield both findings.
 */
import { stringOr } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue, ExportIssueLocator } from '../exportIssue';
import { type ExportSubject, indexedObjects, itemLabel } from './exportSubject';
import { blocker, isName, jsonPointer, warning } from './finding';

const sampleSize = 6;

export function* checkTextLayers({ manifest, assets }: ExportSubject): Generator<ExportIssue> {
  for (const [index, layer] of indexedObjects(manifest.layers)) {
    if (layer.type !== 'text') continue;
    const label = itemLabel(layer, index);
    const locate = (member: string): ExportIssueLocator => ({
      target: 'textLayer',
      id: label,
      pointer: jsonPointer('layers', index, member),
    });
    const { fontAsset } = layer;
    // Looks at own keys only, so a font named "toString" is not taken for a declared asset. A
    // blank or ill-typed font is no reference and is passed over.
    if (isName(fontAsset) && !Object.hasOwn(assets, fontAsset)) {
      yield blocker(
        'ref.asset.unknown',
        locate('fontAsset'),
        prose`Text layer "${label}" uses font asset "${fontAsset}", which is not in "assets". With
          no font the layer renders nothing.`,
      );
    }
    const undrawable = undrawableCharacters(stringOr(layer.text));
    if (undrawable.length === 0) continue;
    // Repeats are removed before the cut, so the sample shows up to six different characters while
    // the message counts every occurrence.
    const sample = [...new Set(undrawable)].slice(0, sampleSize).join(' ');
    yield warning(
      'text.nonAscii',
      locate('text'),
      prose`Text layer "${label}" contains ${undrawable.length} non-ASCII character(s) (${sample}).
        The SDK's font renderer rasterises ASCII 0-127 only and text shaping is compiled out, so
        those characters draw nothing — no fallback glyph, no box — regardless of which font is
        shipped.`,
    );
  }
}

/** What phones leave out of a fixed text, whatever its font. */
export function undrawableCharacters(text: string): readonly string[] {
  // A bound text is a placeholder, not the words that will be drawn, so its characters are not
  // judged.
  const isBoundToParameter = text.startsWith('$PARAM(');
  // The u flag matches whole code points: an emoji counts once, not as two surrogate halves.
  return isBoundToParameter ? [] : (text.match(/\P{ASCII}/gu) ?? []);
}
