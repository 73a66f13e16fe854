/*
 * Draws the backdrop chooser and, beneath it, the fields that belong to the chosen mode alone. The
 * mode arrives already worked out from the config and picks one component out of a table; that
 * component gets the same backdrop value as the section itself. No state is held here: the
 * controls show what the passed config says, and edits go to the project store through
 * changeBackdrop. The clip's Loop switch is the exception, since it edits the asset entry through
 * ctx.edit.
 */
import { finiteOr, ownMember } from '../../base/json';
import { assetFileName } from '../../document/manifest/assetKeys';
import { presetOptionsOf, writtenShader } from '../../document/manifest/backdrop';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { HexColourInput } from '../fields/HexColourInput';
import { InspectorSegments } from '../fields/InspectorSegments';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ValueText } from '../pieces/ValueText';
import { type BackdropMode, patchForColour, patchForMode } from './backdropSettings';
import { type Backdrop, changeBackdrop } from './editBackdrop';

/** What goes behind the person, and the settings that it alone has. */
export function BackdropSource(backdrop: Backdrop) {
  const { config, mode, images, clips } = backdrop;
  // A config without the flag counts as on; just a stored false turns the backdrop off.
  const isOn = config.enabled !== false;
  // The capital letter matters: JSX would take a lower-case name for an HTML tag. Each mode has
  // its own component, so a change of mode unmounts the old fields and mounts new ones.
  const Source = sourceFields[mode];
  // Image and Video are disabled while the project has no file of their kind, so patchForMode has
  // a first file to fall back on. Choosing a mode also switches the backdrop on, because each
  // patch it returns sets enabled to true. The patch is worked out from the config at the time of
  // the click, which is what lets an earlier file or shader be taken up again.
  return (
    <InspectorSection title="What goes behind" keys="backgroundSegmentation.mode">
      <FieldRow layout="stacked" label="Backdrop" name="What goes behind the person">
        <InspectorSegments
          value={mode}
          items={[
            { value: 'blur', label: 'Blur' },
            { value: 'image', label: 'Image', disabled: images.length === 0 },
            { value: 'video', label: 'Video', disabled: clips.length === 0 },
            { value: 'colour', label: 'Colour' },
            ...(writtenShader(config) ? [{ value: 'shader', label: 'Shader' }] : []),
          ]}
          onChange={(choice) =>
            changeBackdrop((now) =>
              patchForMode(now, choice as BackdropMode, { image: images[0], clip: clips[0] }),
            )
          }
        />
      </FieldRow>
      <SwitchRow
        label="On"
        name="Backdrop on"
        hint={isOn ? undefined : 'The camera shows through unchanged.'}
        checked={isOn}
        onChange={(enabled) => changeBackdrop({ enabled })}
      />
      <Source {...backdrop} />
    </InspectorSection>
  );
}

/**
 * Kept at module level so that each component stays the same between renders; an inline function
 * made during render would remount its fields every time. The Record type makes the compiler ask
 * for an entry when a mode is added.
 */
const sourceFields: Readonly<Record<BackdropMode, (backdrop: Backdrop) => React.ReactNode>> = {
  blur: BlurField,
  image: ImageField,
  video: ClipFields,
  colour: ColourField,
  shader: () => (
    <NoteText>
      A shader written for this filter. It is kept while you try another backdrop.
    </NoteText>
  ),
};

/**
 * A blurStrength that is missing or not a finite number shows as 15, and that 15 is not written to
 * the config until the slider moves.
 */
function BlurField({ config }: Backdrop) {
  return (
    <SliderRow
      label="Blur amount"
      hint="How far the background is smeared, in pixels."
      min={2}
      max={40}
      step={1}
      value={finiteOr(config.blurStrength, 15)}
      format={(pixels) => String(Math.round(pixels))}
      onChange={(blurStrength) => changeBackdrop({ blurStrength })}
    />
  );
}

/**
 * The colour is part of a generated shader, so a new one has to go through patchForColour, which
 * builds the shader again. Writing the preset option by itself would leave the old colour in the
 * shader text.
 */
function ColourField({ config }: Backdrop) {
  const colour = presetOptionsOf(config).backgroundColor;
  return (
    <FieldRow label="Colour" name="Backdrop colour" hint="Six hex digits.">
      <HexColourInput
        value={colour}
        onCommit={(next) => changeBackdrop((now) => patchForColour(now, next))}
      />
    </FieldRow>
  );
}

/**
 * The choice writes the image's key and leaves the mode as it is. The error stands for as long as
 * no key was resolved, even when there are images to choose from.
 */
function ImageField({ ctx, images, imageKey }: Backdrop) {
  return (
    <SelectRow
      label="Image"
      name="Backdrop image"
      error={imageKey ? undefined : 'This backdrop names no image, so the background goes black.'}
      value={imageKey}
      placeholder={images.length > 0 ? 'Choose an image' : 'No images imported'}
      disabled={images.length === 0}
      options={images.map((value) => ({
        value,
        label: assetFileName(ctx.manifest, value),
      }))}
      onChange={(backgroundImage) => changeBackdrop({ backgroundImage })}
    />
  );
}

function ClipFields({ ctx, clips, clipKey, sizeRow }: Backdrop) {
  const { manifest, edit } = ctx;
  // Looping is a property of the clip's asset entry, not of the backdrop, so the switch changes it
  // for whatever else reads that entry. A missing flag counts as looping.
  const loops = ownMember(ownMember(manifest.assets, clipKey ?? ''), 'loop') !== false;
  return (
    <>
      <SelectRow
        label="Clip"
        name="Backdrop clip"
        error={clipKey ? undefined : 'This backdrop names no clip, so the background goes black.'}
        value={clipKey}
        placeholder={clips.length > 0 ? 'Choose a clip' : 'No clips imported'}
        disabled={clips.length === 0}
        options={clips.map((value) => ({
          value,
          label: assetFileName(manifest, value),
        }))}
        onChange={(backgroundSequence) => changeBackdrop({ backgroundSequence })}
      />
      <SwitchRow
        label="Loop"
        name="Loop the backdrop clip"
        hint="Runs the whole time the filter is on."
        checked={loops}
        disabled={clipKey === undefined}
        onChange={(loop) =>
          clipKey !== undefined &&
          edit((now) => mergeAtPointer(now, joinPointer('/assets', clipKey), { loop }))
        }
      />
      {sizeRow && (
        <FieldRow label="Packed">
          <ValueText mono>
            {formatBytes(sizeRow.packedBytes)} · {sizeRow.entryCount} frames
          </ValueText>
        </FieldRow>
      )}
    </>
  );
}
