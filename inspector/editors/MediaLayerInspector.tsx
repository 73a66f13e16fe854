import { Import } from 'lucide-react';
import { useState } from 'react';
import { asObject, finiteOr, ownMember, stringOr } from '../../base/json';
import type { FilterManifest, ManifestPointer, MediaLayer } from '../../document/filterManifest';
import { assetKeysOfType } from '../../document/manifest/assetKeys';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { setMediaLayerSource } from '../../import/add-layer/setMediaLayerSource';
import { Switch } from '../../ui/controls/Switch';
import { icon } from '../../ui/icons/icon';
import { InspectorButton } from '../fields/InspectorButton';
import { InspectorSegments } from '../fields/InspectorSegments';
import { InspectorSelect } from '../fields/InspectorSelect';
import { SliderRow } from '../fields/SliderRow';
import type { EditorProps, InspectorContext } from '../inspectorContext';
import { LayerReactionsSection } from '../media/LayerReactionsSection';
import { MediaPlacementSection } from '../media/MediaPlacementSection';
import {
  type Attachment,
  attachMedia,
  attachmentOf,
  isAnimated,
  mediaLayerAt,
  setMedia,
} from '../media/mediaBox';
import { SequencePlayback } from '../media/SequencePlayback';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';

interface MediaProps {
  readonly layer: Partial<MediaLayer>;
  readonly pointer: ManifestPointer;
  readonly ctx: InspectorContext;
}

const ImportIcon = icon(Import, 14);

/** A picture or clip over the frame or on the face. */
export function MediaLayerInspector({ row, ctx }: EditorProps) {
  const pointer = row.source.path;
  const layer = mediaLayerAt(ctx.manifest, pointer);
  const source = stringOr(layer.source);
  const animated = isAnimated(ctx.manifest, layer);
  const content = animated ? 'Animated media' : source ? 'Image' : 'No media yet';
  const place = attachmentOf(layer) === 'face' ? 'follows the face' : 'fixed in frame';
  const props: MediaProps = { layer, pointer, ctx };
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail={`${content} · ${place}`} />
      <ContentSection {...props} />
      {animated && (
        <InspectorSection title="Playback" keys="fps · loop">
          <MediaPlayback assetKey={source} ctx={ctx} />
        </InspectorSection>
      )}
      <LayerReactionsSection pointer={pointer} animated={animated} ctx={ctx} />
      <AttachmentSection {...props} />
      <MediaPlacementSection {...props} />
      <AppearanceSection {...props} />
    </InspectorBody>
  );
}

function ContentSection({ layer, pointer, ctx }: MediaProps) {
  const { manifest, assets, edit } = ctx;
  const [isImporting, setIsImporting] = useState(false);
  const source = stringOr(layer.source);
  const keys = assetKeysOfType(manifest, 'image', 'texture', 'sequence');
  const runImport = async () => {
    setIsImporting(true);
    try {
      await setMediaLayerSource(stringOr(layer.id));
    } finally {
      setIsImporting(false);
    }
  };
  return (
    <InspectorSection title="Content" keys="source · enabled">
      {keys.length > 0 && (
        <FieldRow
          label="File"
          name="Media file"
          hint={source ? undefined : 'Reuse a file already in this project, or import a new one.'}
        >
          <InspectorSelect
            value={source}
            placeholder="Choose media"
            options={keys.map((key) => mediaOption(manifest, key))}
            onChange={(key) => edit((now) => setMedia(now, pointer, key, assets))}
          />
        </FieldRow>
      )}
      <FieldRow
        label={keys.length > 0 ? 'Import' : 'Media'}
        hint={
          source
            ? 'Replacing resizes the layer to the new media.'
            : 'A picture, a clip, a GIF, or several PNG frames as one sequence.'
        }
      >
        <InspectorButton
          variant={source ? 'secondary' : 'primary'}
          icon={<ImportIcon />}
          working={isImporting}
          onClick={runImport}
        >
          {isImporting ? 'Importing' : source ? 'Replace media' : 'Choose media'}
        </InspectorButton>
      </FieldRow>
      <FieldRow label="Visible" name="Media layer visible">
        <Switch
          checked={layer.enabled !== false}
          onChange={(enabled) => edit((now) => mergeAtPointer(now, pointer, { enabled }))}
        />
      </FieldRow>
    </InspectorSection>
  );
}

function mediaOption({ assets }: FilterManifest, value: string) {
  const { file, folder, type } = asObject(ownMember(assets, value));
  const note = type === 'sequence' ? 'animated' : 'still';
  return { value, label: stringOr(file) || stringOr(folder) || value, note };
}

function MediaPlayback({ assetKey, ctx }: { assetKey: string; ctx: InspectorContext }) {
  const { frameCount, fps } = asObject(ownMember(ctx.manifest.assets, assetKey));
  const frames = finiteOr(frameCount, 0);
  const seconds = frames / Math.max(1, finiteOr(fps, 24));
  return (
    <SequencePlayback
      assetKey={assetKey}
      ctx={ctx}
      speedName="Media frames a second"
      speedHint={frames === 0 ? undefined : `${frames} frames · ${seconds.toFixed(1)} seconds.`}
      repeatName="Repeat media"
    />
  );
}

function AttachmentSection({ layer, pointer, ctx }: MediaProps) {
  const { assets, edit } = ctx;
  const attachment = attachmentOf(layer);
  const isOnFace = attachment === 'face';
  return (
    <InspectorSection title="Attachment" keys="attachment · stage">
      <FieldRow
        label="Follows"
        name="Media attachment"
        hint={
          isOnFace
            ? 'Moves, scales and rolls with the tracked face.'
            : 'Stays at the same place in the output frame.'
        }
      >
        <InspectorSegments
          value={attachment}
          items={[
            { value: 'frame', label: 'Frame' },
            { value: 'face', label: 'Face' },
          ]}
          onChange={(choice) =>
            edit((now) => attachMedia(now, pointer, choice as Attachment, assets))
          }
        />
      </FieldRow>
      <FieldRow
        label="Draws"
        name="Media draw stage"
        hint="Choose whether 3D objects can cover this layer."
      >
        <InspectorSegments
          value={layer.stage === 'before3D' ? 'before3D' : 'after3D'}
          items={[
            { value: 'before3D', label: 'Behind 3D' },
            { value: 'after3D', label: 'On top' },
          ]}
          onChange={(stage) => edit((now) => mergeAtPointer(now, pointer, { stage }))}
        />
      </FieldRow>
      {isOnFace && (
        <NoteText>
          The layer hides while no face is tracked. Its saved offset and size remain face-relative.
        </NoteText>
      )}
    </InspectorSection>
  );
}

function AppearanceSection({ layer, pointer, ctx }: MediaProps) {
  const change = (patch: object) => ctx.edit((now) => mergeAtPointer(now, pointer, patch));
  return (
    <InspectorSection title="Appearance" keys="opacity · blendMode">
      <SliderRow
        label="Opacity"
        name="Media opacity"
        max={1}
        value={finiteOr(layer.opacity, 1)}
        format={(opacity) => `${Math.round(opacity * 100)}%`}
        onChange={(opacity) => change({ opacity })}
      />
      <FieldRow label="Blend" name="Media blend mode">
        <InspectorSegments
          value={stringOr(layer.blendMode, 'normal')}
          items={[
            { value: 'normal', label: 'Normal' },
            { value: 'multiply', label: 'Multiply' },
            { value: 'screen', label: 'Screen' },
          ]}
          onChange={(blendMode) => change({ blendMode })}
        />
      </FieldRow>
    </InspectorSection>
  );
}
