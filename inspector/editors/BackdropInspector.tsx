import { asObject, finiteOr, ownMember, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import type { FilterManifest } from '../../document/filterManifest';
import { assetKeysOfType } from '../../document/manifest/assetKeys';
import {
  type BackgroundSegmentationConfig,
  mergeSegmentationConfig,
} from '../../document/manifest/backdrop';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { resolveAssetKey } from '../../document/manifest/projectFiles';
import { useProjectStore } from '../../document/store/projectStore';
import { usePackageSize } from '../../document/store/usePackageSize';
import { formatBytes } from '../../document/views/packageSize/formatBytes';
import { sizeRowForAsset } from '../../document/views/packageSize/measurePackage';
import type { PackageReportRow } from '../../document/views/packageSize/reportRows';
import { Switch } from '../../ui/controls/Switch';
import {
  type BackdropMode,
  backdropMode,
  canFoldLut,
  patchForColour,
  patchForMode,
  patchForSoftness,
  presetOptionsOf,
} from '../backdropSettings';
import { HexColourInput } from '../fields/HexColourInput';
import { InspectorSegments } from '../fields/InspectorSegments';
import { InspectorSelect } from '../fields/InspectorSelect';
import { SliderRow } from '../fields/SliderRow';
import type { EditorProps, InspectorContext } from '../inspectorContext';
import { BuiltInNote } from '../pieces/BuiltInNote';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PackedSizeNote } from '../pieces/PackedSizeNote';
import { PlannedList } from '../pieces/PlannedList';
import { ValueText } from '../pieces/ValueText';

type Config = BackgroundSegmentationConfig;

/** What the editor's sections read of the backdrop. */
interface Backdrop {
  readonly ctx: InspectorContext;
  readonly config: Config;
  readonly mode: BackdropMode;
  readonly images: readonly string[];
  readonly clips: readonly string[];
  readonly imageKey?: string;
  readonly clipKey?: string;
  readonly sizeRow?: PackageReportRow;
}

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
  const config = readConfig(manifest);
  const size = usePackageSize(manifest, ctx.assets);
  const imageKey = resolveAssetKey(manifest, stringOr(config.backgroundImage));
  const clipKey = resolveAssetKey(manifest, stringOr(config.backgroundSequence));
  const sizeKey = clipKey ?? imageKey;
  const sizeRow = sizeKey === undefined ? undefined : sizeRowForAsset(size, manifest, sizeKey);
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
  const showsFile = backdrop.mode === 'image' || backdrop.mode === 'video';
  return (
    <InspectorBody>
      <InspectorHeader
        title={titleOf(backdrop)}
        detail={sizeRow ? `${sizeRow.name} · ${formatBytes(sizeRow.packedBytes)}` : 'no file'}
      />
      <SourceSection {...backdrop} />
      <EdgeSection {...backdrop} />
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
          note={`Measured across ${sizeRow.entryCount} ${sizeRow.entryCount === 1 ? 'file' : 'files'}, after conversion. A shorter loop or a smaller frame both help.`}
        />
      )}
      <PlannedList title="More on this backdrop" items={plans} />
    </InspectorBody>
  );
}

function SourceSection(backdrop: Backdrop) {
  const { config, mode, images, clips } = backdrop;
  const isOn = config.enabled !== false;
  const Source = sourceFields[mode];
  return (
    <InspectorSection title="What goes behind" keys="backgroundSegmentation.mode">
      <InspectorSegments
        aria-label="What goes behind the person"
        value={mode}
        items={[
          { value: 'blur', label: 'Blur' },
          { value: 'image', label: 'Image', disabled: images.length === 0 },
          { value: 'video', label: 'Video', disabled: clips.length === 0 },
          { value: 'colour', label: 'Colour' },
        ]}
        onChange={(choice) =>
          change((now) =>
            patchForMode(now, choice as BackdropMode, { image: images[0], clip: clips[0] }),
          )
        }
      />
      <FieldRow
        label="On"
        name="Backdrop on"
        hint={isOn ? undefined : 'The camera shows through unchanged.'}
      >
        <Switch checked={isOn} onChange={(enabled) => change({ enabled })} />
      </FieldRow>
      <Source {...backdrop} />
    </InspectorSection>
  );
}

const sourceFields: Readonly<Record<BackdropMode, (backdrop: Backdrop) => React.ReactNode>> = {
  blur: BlurField,
  image: ImageField,
  video: ClipFields,
  colour: ColourField,
};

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
      onChange={(blurStrength) => change({ blurStrength })}
    />
  );
}

function ColourField({ config }: Backdrop) {
  const colour = stringOr(presetOptionsOf(config).backgroundColor, '#00c8ff');
  return (
    <FieldRow label="Colour" name="Backdrop colour" hint="Six hex digits.">
      <HexColourInput
        value={colour}
        onCommit={(next) => change((now) => patchForColour(now, next))}
      />
    </FieldRow>
  );
}

function ImageField({ ctx, images, imageKey }: Backdrop) {
  return (
    <FieldRow
      label="Image"
      name="Backdrop image"
      error={imageKey ? undefined : 'This backdrop names no image, so the background goes black.'}
    >
      <InspectorSelect
        value={imageKey}
        placeholder={images.length > 0 ? 'Choose an image' : 'No images imported'}
        disabled={images.length === 0}
        options={images.map((value) => ({ value, label: fileLabel(ctx.manifest, value, 'file') }))}
        onChange={(backgroundImage) => change({ backgroundImage })}
      />
    </FieldRow>
  );
}

function ClipFields({ ctx, clips, clipKey, sizeRow }: Backdrop) {
  const { manifest, edit } = ctx;
  const loops = ownMember(ownMember(manifest.assets, clipKey ?? ''), 'loop') !== false;
  return (
    <>
      <FieldRow
        label="Clip"
        name="Backdrop clip"
        error={clipKey ? undefined : 'This backdrop names no clip, so the background goes black.'}
      >
        <InspectorSelect
          value={clipKey}
          placeholder={clips.length > 0 ? 'Choose a clip' : 'No clips imported'}
          disabled={clips.length === 0}
          options={clips.map((value) => ({ value, label: fileLabel(manifest, value, 'folder') }))}
          onChange={(backgroundSequence) => change({ backgroundSequence })}
        />
      </FieldRow>
      <FieldRow
        label="Loop"
        name="Loop the backdrop clip"
        hint="Runs the whole time the filter is on."
      >
        <Switch
          checked={loops}
          disabled={clipKey === undefined}
          onChange={(loop) =>
            clipKey !== undefined &&
            edit((now) => mergeAtPointer(now, joinPointer('/assets', clipKey), { loop }))
          }
        />
      </FieldRow>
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

function EdgeSection({ config }: Backdrop) {
  return (
    <InspectorSection title="Edges" keys="edgeSoftness">
      <SliderRow
        label="Softness"
        name="Edge softness"
        hint="How wide the fade is where the person meets the backdrop."
        max={0.49}
        value={finiteOr(config.edgeSoftness, 0.15)}
        onChange={(softness) => change((now) => patchForSoftness(now, softness))}
      />
      <NoteText>
        Edge work is the expensive part of a backdrop. The preview meter shows the cost as you
        change it.
      </NoteText>
    </InspectorSection>
  );
}

function ColourSection({ config, mode }: Backdrop) {
  const canFold = canFoldLut(config);
  return (
    <InspectorSection title="Colour" keys="lutCombine">
      {mode === 'colour' ? (
        <FieldRow
          label="Keep the LUT"
          hint={
            canFold
              ? 'Folds the colour table into this backdrop’s shader so both apply.'
              : 'Needs a colour table bound to this backdrop before it can fold one in.'
          }
        >
          <Switch
            checked={config.lutCombine === true}
            disabled={!canFold}
            onChange={(lutCombine) => change({ lutCombine })}
          />
        </FieldRow>
      ) : (
        <NoteText>
          A colour grade is its own layer and runs after this one, so it still applies. Nothing to
          set here.
        </NoteText>
      )}
    </InspectorSection>
  );
}

/** The store's own action keeps flags and pass in step; it starts from the backdrop as it is now. */
function change(patch: Partial<Config> | ((now: Config) => Partial<Config>)): void {
  const { project, setBackgroundSegmentationConfig } = useProjectStore.getState();
  if (!project) return;
  const { manifest } = project;
  const changes = typeof patch === 'function' ? patch(readConfig(manifest)) : patch;
  setBackgroundSegmentationConfig(mergeSegmentationConfig(manifest, changes));
}

function readConfig({ metadata }: FilterManifest): Config {
  return asObject(metadata?.backgroundSegmentation);
}

function titleOf({ ctx, mode, imageKey, clipKey }: Backdrop): string {
  if (mode === 'blur') return 'Background blur';
  if (mode === 'colour') return 'Background colour';
  const [key, member] = mode === 'video' ? [clipKey, 'folder'] : [imageKey, 'file'];
  return key === undefined ? 'Backdrop' : fileLabel(ctx.manifest, key, member);
}

function fileLabel({ assets }: FilterManifest, key: string, member: string): string {
  return fileBaseName(stringOr(ownMember(ownMember(assets, key), member)) || key);
}
