/*
 * Shows a shader pass that plays an image sequence: the clip, where it draws relative to the 3D
 * stage, its settings, playback and share of the package. The pass names its clip through an
 * input, and that key leads to the manifest entry and the size row, which are gathered into one
 * Clip record for the sections to read. Edits to the pass go to the row's pointer, while a change
 * of frame count goes to the clip's asset. Since the record is rebuilt on each render, lengths and
 * hints follow those edits.
 */
import { asList, asObject, finiteOr, ownMember, stringOr } from '../../base/json';
import type { ChainPass } from '../../document/filterManifest';
import { setPassPlacement } from '../../document/manifest/chainPasses';
import { getAtPointer, joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { sizeRowForAsset } from '../../document/packageSize/measurePackage';
import type { PackageReportRow } from '../../document/packageSize/reportRows';
import { usePackageSize } from '../../document/store/usePackageSize';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { InspectorSegments } from '../fields/InspectorSegments';
import type { EditorProps, InspectorContext } from '../inspectorContext';
import { SequencePlayback } from '../media/SequencePlayback';
import { OverlayPlacementSection } from '../passes/OverlayPlacementSection';
import { hasOverlayPlacement } from '../passes/overlayPlacement';
import { PassSettings } from '../passes/PassSettings';
import { hasPassSettings } from '../passes/passValues';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PackedSizeNote } from '../pieces/PackedSizeNote';
import { PlannedList } from '../pieces/PlannedList';
import { ValueText } from '../pieces/ValueText';

/** What the pass plays, as the package holds it. */
interface Clip {
  /**
   * Undefined when the pass names no clip. The other fields then still hold displayable values, so
   * the sections need no separate empty state.
   */
  readonly key: string | undefined;
  readonly name: string;
  readonly frameCount: number;
  /**
   * Read from the manifest with 24 as the fallback. It may be zero or less, so code that divides
   * by it has to check first.
   */
  readonly fps: number;
  /** In seconds, with its unit. */
  readonly length: string;
  /**
   * Undefined when the package report has no row for this clip; conversion details and packed size
   * are then unavailable.
   */
  readonly sizeRow: PackageReportRow | undefined;
}

const plans = [
  {
    title: 'Trim',
    detail:
      'The package carries every frame, and the runtime only reads how many of them to load, not where to start and stop. A real trim means cutting the frames again on import.',
  },
  {
    title: 'Blend',
    detail:
      'Screen, Add and Multiply are written in the pass’s own shader. There is no blend key on a pass for Studio to set.',
  },
  {
    title: 'The person only · the background only',
    detail:
      'Both need a shader that reads the segmentation mask. The manifest only says whether the pass runs before or after the 3D stage.',
  },
];

/** A clip that a shader draws over the frame. */
export function VideoOverlayInspector({ row, ctx }: EditorProps) {
  const { manifest, assets, edit } = ctx;
  const pointer = row.source.path;
  // The hook has to run before the early return below, because React needs the same hooks in the
  // same order on each render.
  const size = usePackageSize(manifest, assets);
  const pass = getAtPointer(manifest, pointer) as ChainPass | undefined;
  if (!pass) return null;
  const key = clipKeyOf(pass);
  // Looked up once here and used twice, for the clip's original name and for the size note at the
  // end.
  const sizeRow = key === undefined ? undefined : sizeRowForAsset(size, manifest, key);
  const clip = readClip(ctx, key, sizeRow);
  // This also decides on the placement section: it appears when the pass has an overlay placement,
  // or when there are no other settings to show. So at least one of the two sections is present.
  const hasSettings = hasPassSettings(pass);
  // Only a literal true counts. A missing after3D is shown as playing behind the 3D.
  const isLast = pass.after3D === true;
  return (
    <InspectorBody>
      <InspectorHeader
        title={row.title}
        detail={
          key === undefined
            ? 'This pass has no clip'
            : `${clip.name} · ${clip.length} · ${clip.frameCount} frames`
        }
      />
      {key === undefined && (
        <NoteText>
          This pass is drawn as a video overlay because it declares a sequence input, but the input
          names no asset. Point it at a clip in Files before the rest of these settings mean
          anything.
        </NoteText>
      )}
      <ClipSection clip={clip} />
      <InspectorSection title="Where it plays" keys="after3D">
        <FieldRow
          layout="stacked"
          label="Draws"
          name="Where the overlay plays"
          hint={
            isLast
              ? 'After the face, the hands and the 3D objects — so it covers them.'
              : 'Before the 3D stage, so anything 3D draws on top of it.'
          }
        >
          <InspectorSegments
            value={isLast ? 'overEverything' : 'behindThe3D'}
            items={[
              { value: 'behindThe3D', label: 'Behind the 3D' },
              { value: 'overEverything', label: 'The whole frame' },
            ]}
            onChange={(place) =>
              edit((now) =>
                setPassPlacement(now, pointer, place as 'overEverything' | 'behindThe3D'),
              )
            }
          />
        </FieldRow>
      </InspectorSection>
      {(hasOverlayPlacement(pass) || !hasSettings) && (
        <OverlayPlacementSection pass={pass} passPointer={pointer} edit={edit} />
      )}
      {hasSettings && <PassSettings pass={pass} pointer={pointer} ctx={ctx} />}
      <PlaybackSection clip={clip} ctx={ctx} />
      {key !== undefined && <ClipSize sizeRow={sizeRow} totalBytes={size.size.totalBytes} />}
      <PlannedList
        title="More on this overlay"
        items={plans}
        why="Each of these is a shader edit today. Open the pass in Shaders to make it."
      />
    </InspectorBody>
  );
}

function clipKeyOf(pass: ChainPass): string | undefined {
  // The first input that is a sequence with a string source decides; later sequences are not
  // considered. The inputs are normalised first because a manifest may leave them out or hold
  // something that is not an object.
  const input = asList(pass.inputs)
    .map(asObject)
    .find(({ type, source }) => type === 'sequence' && typeof source === 'string');
  // An empty source is turned into undefined, so callers have a single test for a pass without a
  // clip.
  return stringOr(input?.source) || undefined;
}

/**
 * Collects what the sections show from two places: frame count and rate from the manifest entry,
 * and the original file name from the size row when the clip was converted. Without that name it
 * falls back to the entry's folder, then the key, then a fixed phrase.
 */
function readClip(
  { manifest }: InspectorContext,
  key: string | undefined,
  sizeRow: PackageReportRow | undefined,
): Clip {
  const entry = asObject(ownMember(manifest.assets, key ?? ''));
  const frameCount = finiteOr(entry.frameCount, 0);
  // The length below is the frame count over this rate, to one decimal: 50 frames at 24 give
  // 2.083, shown as 2.1 s. A rate of zero or less gives 0.0 s instead of an infinite or negative
  // length.
  const fps = finiteOr(entry.fps, 24);
  return {
    key,
    name: sizeRow?.conversion?.originalName || stringOr(entry.folder) || key || 'no clip',
    frameCount,
    fps,
    length: `${(fps > 0 ? frameCount / fps : 0).toFixed(1)} s`,
    sizeRow,
  };
}

/**
 * The rate in the hint is rounded for reading, but the length was worked out from the exact one. A
 * clip of 100 frames at 12.5 reads as 13 a second and 8.0 s, although 100 over 13 would be 7.7.
 * The conversion note appears only if the size row records a conversion.
 */
function ClipSection({ clip }: { readonly clip: Clip }) {
  const { name, length, frameCount, fps, sizeRow } = clip;
  return (
    <InspectorSection title="This clip" keys="assets · sequence">
      <FieldRow label="Clip">
        <ValueText mono>{name}</ValueText>
      </FieldRow>
      <FieldRow label="Length" hint={`${frameCount} frames at ${fps.toFixed(0)} a second.`}>
        <ValueText>{length}</ValueText>
      </FieldRow>
      {sizeRow?.conversion && (
        <NoteText>
          Converted on import from {sizeRow.conversion.originalFormat}. The frames are what ships;
          the size below is measured after that conversion, not before it.
        </NoteText>
      )}
    </InspectorSection>
  );
}

/**
 * Speed and repeat are left to SequencePlayback; the frame count is edited here, on the asset and
 * not on the pass. It is rounded and held to at least 1, so 0.4 rounds to 0 and is stored as 1.
 * Without a key the field is disabled, and the handler checks the key as well, since there would
 * be no asset to address.
 */
function PlaybackSection({ clip, ctx }: { readonly clip: Clip; readonly ctx: InspectorContext }) {
  const { key, fps, frameCount, length } = clip;
  // Used alone when the clip has no frames or no positive rate, so the hint never quotes a length
  // of 0.0 s that was only a fallback.
  const speed = `Plays at ${fps.toFixed(0)} frames a second.`;
  return (
    <InspectorSection title="Playback" keys="fps · loop">
      <SequencePlayback
        assetKey={key}
        ctx={ctx}
        speedName="Frames a second"
        speedHint={
          frameCount > 0 && fps > 0 ? `${speed} The clip runs ${length} at this rate.` : speed
        }
        repeatName="Repeat the clip"
      />
      <FieldRow
        label="Frames"
        name="Frames loaded"
        hint="How many frames the runtime loads. Lowering it stops the clip early — it does not make the package smaller."
      >
        <ExactNumberField
          min={1}
          step={1}
          disabled={key === undefined}
          value={frameCount}
          onChange={(count) =>
            key !== undefined &&
            ctx.edit((now) =>
              mergeAtPointer(now, joinPointer('/assets', key), {
                frameCount: Math.max(1, Math.round(count)),
              }),
            )
          }
        />
      </FieldRow>
    </InspectorSection>
  );
}

interface ClipSizeProps {
  readonly sizeRow: PackageReportRow | undefined;
  /**
   * The size of the whole package, against which the clip's share is measured.
   */
  readonly totalBytes: number;
}

function ClipSize({ sizeRow, totalBytes }: ClipSizeProps) {
  // A clip without a size row is shown as 0 bytes and 0%, and the note then speaks of 0 frames.
  const packedBytes = sizeRow?.packedBytes ?? 0;
  // The check keeps an empty total from turning the share into NaN. With 6 MB of 10 MB the share
  // is 0.6, shown as 60%, and the first wording is used.
  const share = totalBytes > 0 ? packedBytes / totalBytes : 0;
  // Rounded for display only; the choice of wording compares the exact share. At 0.396 the text
  // says 40%, yet the second wording applies because 0.396 is below 0.4.
  const percent = `${Math.round(share * 100)}%`;
  const total = formatBytes(totalBytes);
  return (
    <PackedSizeNote
      size={`${formatBytes(packedBytes)} packed`}
      note={
        share >= 0.4
          ? `Most of your filter — ${percent} of ${total}. A shorter loop or a smaller frame both help.`
          : `${percent} of the ${total} this filter ships. Measured after conversion, across all ${sizeRow?.entryCount ?? 0} frames.`
      }
    />
  );
}
