/*
 * Puts together the whole inspector for the backdrop. It reads the config from the manifest,
 * resolves the files named in it, measures the package, and gathers the results into one Backdrop
 * value that is spread into each section. The sections keep no copies of their own: they read that
 * value and write through changeBackdrop. The mode decides the title, whether the edge settings
 * appear, and what the colour section offers.
 */
import { finiteOr, stringOr } from '../../base/json';
import { pluralize } from '../../base/pluralize';
import { assetFileName, assetKeysOfType } from '../../document/manifest/assetKeys';
import { resolveAssetKey, resolveSequenceKey } from '../../document/manifest/projectFiles';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { sizeRowForAsset } from '../../document/packageSize/measurePackage';
import { usePackageSize } from '../../document/store/usePackageSize';
import { BackdropSource } from '../backdrop/BackdropSource';
import { backdropMode, canFoldLut, patchForSoftness } from '../backdrop/backdropSettings';
import { type Backdrop, changeBackdrop, readBackdrop } from '../backdrop/editBackdrop';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import type { EditorProps } from '../inspectorContext';
import { BuiltInNote } from '../pieces/BuiltInNote';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PackedSizeNote } from '../pieces/PackedSizeNote';
import { PlannedList } from '../pieces/PlannedList';

/**
 * Fixed text for the list at the bottom of the panel; no control is tied to these entries.
 */
const plans = [
  {
    title: 'Fit — fill, fit inside, stretch, tile',
    detail:
      'Every generated backdrop samples the image straight across the frame, which is stretch. Fit needs a different shader per mode, not a setting.',
  },
  {
    title: 'Colour spill',
    detail:
      'Studio’s own schema has a spillSuppression key and nothing reads it — not the engine, not the shader Studio generates. A slider on it would move a number that never reaches a pixel.',
  },
];

/** What goes behind the person. */
export function BackdropInspector({ ctx }: Pick<EditorProps, 'ctx'>) {
  const { manifest } = ctx;
  const config = readBackdrop(manifest);
  const size = usePackageSize(manifest, ctx.assets);
  // The config holds names as they were written, so they are resolved to asset keys before
  // anything looks them up. Either result can be undefined, and the title and the file fields each
  // allow for that.
  const imageKey = resolveAssetKey(manifest, stringOr(config.backgroundImage));
  const clipKey = resolveSequenceKey(manifest, stringOr(config.backgroundSequence));
  const sizeKey = clipKey ?? imageKey;
  const sizeRow = sizeKey === undefined ? undefined : sizeRowForAsset(size, manifest, sizeKey);
  // Images take in assets of two types, 'image' and 'texture'. The order of both lists matters,
  // since the first entry is what a newly chosen mode uses when no file was picked before.
  const backdrop: Backdrop = {
    ctx,
    config,
    mode: backdropMode(config),
    images: assetKeysOfType(manifest, 'image', 'texture'),
    clips: assetKeysOfType(manifest, 'sequence'),
    imageKey,
    clipKey,
    sizeRow,
  };
  // A file chosen earlier can stay in the config under another mode, so having a size row is not
  // enough: the packed-size note also needs a mode that shows a file.
  const showsFile = backdrop.mode === 'image' || backdrop.mode === 'video';
  return (
    <InspectorBody>
      <InspectorHeader
        title={titleOf(backdrop)}
        detail={sizeRow ? `${sizeRow.name} · ${formatBytes(sizeRow.packedBytes)}` : 'no file'}
      />
      <BackdropSource {...backdrop} />
      {backdrop.mode !== 'shader' && <EdgeSection {...backdrop} />}
      <InspectorSection title="If it loses the person" keys="fallback">
        <BuiltInNote>
          What happens when the person can’t be found is decided by the runtime. There is no setting
          for it here yet.
        </BuiltInNote>
      </InspectorSection>
      <ColourSection {...backdrop} />
      {showsFile && sizeRow && (
        <PackedSizeNote
          size={`${formatBytes(sizeRow.packedBytes)} packed`}
          note={`Measured across ${pluralize(sizeRow.entryCount, 'file')}, after conversion. A shorter loop or a smaller frame both help.`}
        />
      )}
      <PlannedList title="More on this backdrop" items={plans} />
    </InspectorBody>
  );
}

/**
 * Left out for a written shader, which patchForSoftness does not rebuild. Under blur, moving the
 * slider to 0.3 stores just edgeSoftness 0.3. Under a plain colour with a generated shader it also
 * puts 0.3 in the preset options and builds the shader again, since the softness is part of its
 * text.
 */
function EdgeSection({ config }: Backdrop) {
  return (
    <InspectorSection title="Edges" keys="edgeSoftness">
      <SliderRow
        label="Softness"
        name="Edge softness"
        hint="How wide the fade is where the person meets the backdrop."
        max={0.49}
        value={finiteOr(config.edgeSoftness, 0.15)}
        onChange={(softness) => changeBackdrop((now) => patchForSoftness(now, softness))}
      />
      <NoteText>
        Edge work is the expensive part of a backdrop. The preview meter shows the cost as you
        change it.
      </NoteText>
    </InspectorSection>
  );
}

/**
 * The switch is offered for a plain colour alone, as that is the mode whose shader is generated
 * with options a table can be folded into. Other modes get a note instead.
 */
function ColourSection({ config, mode }: Backdrop) {
  // Needs a table name as well as both lutOptions and presetOptions. With a table bound but no
  // lutOptions, for example, the switch is disabled and its hint asks for a table.
  const canFold = canFoldLut(config);
  return (
    <InspectorSection title="Colour" keys="lutCombine">
      {mode === 'colour' ? (
        <SwitchRow
          label="Keep the LUT"
          hint={
            canFold
              ? 'Folds the colour table into this backdrop’s shader so both apply.'
              : 'Needs a colour table bound to this backdrop before it can fold one in.'
          }
          checked={config.lutCombine === true}
          disabled={!canFold}
          onChange={(lutCombine) => changeBackdrop({ lutCombine })}
        />
      ) : (
        <NoteText>
          A colour grade is its own layer and runs after this one, so it still applies. Nothing to
          set here.
        </NoteText>
      )}
    </InspectorSection>
  );
}

/**
 * The three modes that show no file have fixed titles. An image or video backdrop is titled by its
 * file name, or plainly 'Backdrop' while no key is resolved.
 */
function titleOf({ ctx, mode, imageKey, clipKey }: Backdrop): string {
  if (mode === 'blur') return 'Background blur';
  if (mode === 'colour') return 'Background colour';
  if (mode === 'shader') return 'Background shader';
  const key = mode === 'video' ? clipKey : imageKey;
  return key === undefined ? 'Backdrop' : assetFileName(ctx.manifest, key);
}
