/*
 * Draws the controls for a text layer's font, size, colour and position, and writes each choice
 * back into the manifest. Values are read from the layer as rendered, while edits go through
 * ctx.edit with a function that works on the manifest it is handed. Font choices take one of two
 * paths: a key the manifest already has is merged at once, and a font still to be brought in goes
 * through importTextFont, which sets it after the import.
 */
import { clampFinite, stringOr } from '../../base/json';
import { withoutExtension } from '../../base/paths';
import type { TextLayer } from '../../document/filterManifest';
import { assetFileName, assetKeysOfType } from '../../document/manifest/assetKeys';
import { getAtPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { hexToRgb } from '../../document/parameters/rgbHex';
import { textFontSize, textPosition } from '../../document/stack/textPlace';
import { importBundledFont, pickFontFile } from '../../import/assets/fonts';
import { bundledFonts } from '../../import/templates/bundledFonts';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { HexColourInput } from '../fields/HexColourInput';
import { channelsToCode } from '../fields/InspectorRgb';
import { InspectorSegments } from '../fields/InspectorSegments';
import { SelectRow } from '../fields/SelectRow';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { importTextFont } from './importTextFont';
import type { TextProps } from './textProps';
import { nearestPlace, textPlacePresets } from './textSource';

export function TextLookSection(props: TextProps) {
  const { layer, pointer, ctx } = props;
  // Merges into the manifest of the moment of the edit, not the rendered one, so the layer's other
  // settings keep their latest values.
  const change = (patch: object) => ctx.edit((now) => mergeAtPointer(now, pointer, patch));
  const [across, up] = textPosition(layer);
  // Axis 0 is across and 1 is up. The position is stored as one pair, so changing one number means
  // writing both.
  const move = (axis: 0 | 1, value: number) =>
    ctx.edit((now) => {
      // Read again from the current manifest, so that the other coordinate is not an outdated one.
      // The with method returns a new array and leaves the old one unchanged: [0.5, 0.15] with
      // axis 1 set to 0.88 becomes [0.5, 0.88].
      const position = textPosition(getAtPointer(now, pointer) as TextLayer).with(axis, value);
      return mergeAtPointer(now, pointer, { position });
    });
  // The place buttons mark only the closest preset: a height of 0.7 is 0.18 from Top and 0.2 from
  // Middle, so Top is marked, yet 0.7 stays stored until a button is pressed. A size of 900 is
  // stored as 512.
  return (
    <InspectorSection title="How it looks" keys="fontAsset · fontSize · color">
      <FontField {...props} />
      <FieldRow label="Size" name="Font size">
        <ExactNumberField
          min={4}
          max={512}
          step={1}
          suffix="pt"
          value={textFontSize(layer)}
          onChange={(fontSize) => change({ fontSize: clampFinite(fontSize, 4, 512) })}
        />
      </FieldRow>
      <FieldRow
        label="Colour"
        hint="Six hex digits. Stored as three 0-1 numbers, which is what the renderer reads."
      >
        <HexColourInput
          value={channelsToCode(layer.color, '#ffffff')}
          onCommit={(code) => change({ color: hexToRgb(code) })}
        />
      </FieldRow>
      <FieldRow label="Place" name="Where the text sits">
        <InspectorSegments
          value={nearestPlace(up)}
          items={textPlacePresets}
          onChange={(choice) =>
            move(1, textPlacePresets.find(({ value }) => value === choice)?.up ?? up)
          }
        />
      </FieldRow>
      <FieldRow label="Across" name="Across the frame" hint="0 is the left edge, 1 the right.">
        <ExactNumberField
          min={0}
          max={1}
          step={0.01}
          value={across}
          onChange={(value) => move(0, clampFinite(value, 0, 1))}
        />
      </FieldRow>
    </InspectorSection>
  );
}

const importChoice = 'import-font';
/**
 * Goes before the file name in an option's value, so that choose can tell a bundled font from the
 * key of a font in the manifest.
 */
const bundledChoice = 'bundled:';

function FontField({ layer, pointer, ctx }: TextProps) {
  const { manifest, edit } = ctx;
  const keys = assetKeysOfType(manifest, 'font');
  const font = stringOr(layer.fontAsset);
  // A bundled font leaves the list of additions once a font key equals its file name without the
  // extension, so it is not offered twice.
  const options = [
    ...keys.map((value) => ({ value, label: assetFileName(manifest, value) })),
    ...bundledFonts
      .filter(({ fileName }) => !keys.includes(withoutExtension(fileName)))
      .map(({ fileName, label }) => ({ value: bundledChoice + fileName, label, note: 'add' })),
    { value: importChoice, label: 'Import a font…', note: '.ttf / .otf' },
  ];
  const choose = (choice: string) => {
    const bundled = bundledFonts.find(({ fileName }) => choice === bundledChoice + fileName);
    // Hands over the layer and not the pointer, since the index in the pointer may be outdated by
    // the time the font has arrived.
    if (bundled) return importTextFont(layer, () => importBundledFont(bundled));
    if (choice === importChoice) return importTextFont(layer, pickFontFile);
    return edit((now) => mergeAtPointer(now, pointer, { fontAsset: choice }));
  };
  return (
    <SelectRow
      label="Font"
      hint={
        keys.length === 0 ? 'Import a .ttf in Files first — text needs a font asset.' : undefined
      }
      error={
        font && !keys.includes(font)
          ? `No font asset named ${font}. The layer will not draw until one exists.`
          : undefined
      }
      value={font}
      placeholder="Choose a font"
      options={options}
      onChange={choose}
    />
  );
}
