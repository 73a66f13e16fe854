/*
 * Edits one media layer: its file, playback, reactions, attachment, draw stage, placement and
 * look. The inspector reads the layer at the row's pointer and gives the memoised sections just
 * the fields they show, together with the pointer and edit. React can skip those sections while
 * their props stay identical, so nothing passed to them should be a freshly made object or
 * callback. Reusing a project file is an edit of the manifest through setMedia, while an import
 * runs asynchronously through setMediaLayerSource and is given the layer's id.
 */
import { Import } from 'lucide-react';
import { memo, useState } from 'react';
import { asObject, finiteOr, ownMember, stringOr } from '../../base/json';
import type { FilterManifest, ManifestPointer, MediaLayer } from '../../document/filterManifest';
import { assetKeysOfType, isSequenceKey } from '../../document/manifest/assetKeys';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { setMediaLayerSource } from '../../import/add-layer/setMediaLayerSource';
import { icon } from '../../ui/icons/icon';
import { InspectorButton } from '../fields/InspectorButton';
import { InspectorSegments } from '../fields/InspectorSegments';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import type { EditorProps, InspectorContext } from '../inspectorContext';
import { LayerReactionsSection } from '../media/LayerReactionsSection';
import { MediaPlacementSection } from '../media/MediaPlacementSection';
import {
  type Attachment,
  attachMedia,
  attachmentOf,
  mediaLayerAt,
  setMedia,
} from '../media/mediaBox';
import { SequencePlayback } from '../media/SequencePlayback';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';

/** What each section needs besides the settings it shows. */
interface SectionProps {
  readonly pointer: ManifestPointer;
  /**
   * Passed on from ctx without a wrapper. A new arrow function on each render would make the
   * memoised sections draw every time.
   */
  readonly edit: InspectorContext['edit'];
}

/**
 * Made once for the module. Made inside a component it would be a new component type on each
 * render, and React would mount the icon anew.
 */
const ImportIcon = icon(Import, 14);

/** A picture or clip over the frame or on the face. */
export function MediaLayerInspector({ row, ctx }: EditorProps) {
  const pointer = row.source.path;
  const layer = mediaLayerAt(ctx.manifest, pointer);
  const source = stringOr(layer.source);
  const animated = isSequenceKey(ctx.manifest, layer.source);
  // Animated media is tested first. Any other source then reads as "Image", and only a layer
  // without a source reads as "No media yet".
  const content = animated ? 'Animated media' : source ? 'Image' : 'No media yet';
  const place = attachmentOf(layer) === 'face' ? 'follows the face' : 'fixed in frame';
  const { manifest, assets, edit } = ctx;
  // A new object on each render, but it is spread into the props, so memo compares the pointer and
  // edit in it and not the object itself.
  const section: SectionProps = { pointer, edit };
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail={`${content} · ${place}`} />
      <ContentSection
        {...section}
        id={stringOr(layer.id)}
        source={source}
        isVisible={layer.enabled !== false}
        entries={manifest.assets}
        assets={assets}
      />
      {animated && (
        <InspectorSection title="Playback" keys="fps · loop">
          <MediaPlayback assetKey={source} ctx={ctx} />
        </InspectorSection>
      )}
      <LayerReactionsSection
        {...section}
        reactions={layer.triggers}
        animated={animated}
        triggers={manifest.triggers}
        blendshapesRequired={manifest.metadata?.blendshapesRequired === true}
      />
      <AttachmentSection
        {...section}
        attachment={attachmentOf(layer)}
        stage={layer.stage}
        assets={assets}
      />
      <MediaPlacementSection layer={layer} pointer={pointer} ctx={ctx} />
      <AppearanceSection {...section} opacity={layer.opacity} blendMode={layer.blendMode} />
    </InspectorBody>
  );
}

/**
 * Takes single fields instead of the layer or ctx. A change of opacity, say, then leaves these
 * props as they were, provided the edit keeps the untouched parts of the manifest identical.
 */
interface ContentSectionProps extends SectionProps {
  readonly id: string;
  readonly source: string;
  readonly isVisible: boolean;
  readonly entries: FilterManifest['assets'];
  readonly assets: InspectorContext['assets'];
}

/**
 * Offers two ways to fill the layer. The select of existing files is there only if the project has
 * some; without them the import row stands alone and its label changes from "Import" to "Media".
 */
const ContentSection = memo((props: ContentSectionProps) => {
  const { pointer, id, source, entries, assets, edit } = props;
  const [isImporting, setIsImporting] = useState(false);
  // Only the assets are needed for the lookup, so they are wrapped in an object here. Taking the
  // whole manifest as a prop would redraw the section after each edit.
  const keys = assetKeysOfType({ assets: entries }, 'image', 'texture', 'sequence');
  const runImport = async () => {
    setIsImporting(true);
    // The finally clears the flag even if the import fails; otherwise the button would go on
    // showing "Importing".
    try {
      // Finds the layer by id, unlike the other controls of this section, which use the pointer.
      // Nothing is written here afterwards, so storing the new source is left to this call.
      await setMediaLayerSource(id);
    } finally {
      setIsImporting(false);
    }
  };
  return (
    <InspectorSection title="Content" keys="source · enabled">
      {keys.length > 0 && (
        <SelectRow
          label="File"
          name="Media file"
          hint={source ? undefined : 'Reuse a file already in this project, or import a new one.'}
          value={source}
          placeholder="Choose media"
          options={keys.map((key) => mediaOption(entries, key))}
          onChange={(key) => edit((now) => setMedia(now, pointer, key, assets))}
        />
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
      <SwitchRow
        label="Visible"
        name="Media layer visible"
        checked={props.isVisible}
        onChange={(enabled) => edit((now) => mergeAtPointer(now, pointer, { enabled }))}
      />
    </InspectorSection>
  );
});

/**
 * The label is the file, else the folder, else the key. An entry { type: 'sequence', folder:
 * 'frames/cat' } shows as "frames/cat" with the note "animated"; any type but 'sequence' is noted
 * as still.
 */
function mediaOption(entries: FilterManifest['assets'], value: string) {
  const { file, folder, type } = asObject(ownMember(entries, value));
  const note = type === 'sequence' ? 'animated' : 'still';
  return { value, label: stringOr(file) || stringOr(folder) || value, note };
}

/**
 * Works out the clip's length for the hint from the asset's own frameCount and fps: 48 frames at
 * 24 a second give "48 frames · 2.0 seconds."
 */
function MediaPlayback({ assetKey, ctx }: { assetKey: string; ctx: InspectorContext }) {
  const { frameCount, fps } = asObject(ownMember(ctx.manifest.assets, assetKey));
  // Zero stands for a count that isn't known, and the hint is then left out.
  const frames = finiteOr(frameCount, 0);
  // A missing rate counts as 24. The lower limit of 1 rules out dividing by zero or by a negative
  // rate: 30 frames with an fps of 0 come out as 30 seconds.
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

interface AttachmentSectionProps extends SectionProps {
  readonly attachment: Attachment;
  readonly stage: MediaLayer['stage'];
  readonly assets: InspectorContext['assets'];
}

/**
 * The two rows write in different ways. A change of attachment goes through attachMedia, which is
 * also given the assets, while the draw stage is a plain merge of one field.
 */
const AttachmentSection = memo((props: AttachmentSectionProps) => {
  const { pointer, attachment, stage, assets, edit } = props;
  const isOnFace = attachment === 'face';
  // Only a stored 'before3D' shows as "Behind 3D"; a missing stage or any other value shows as "On
  // top".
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
          value={stage === 'before3D' ? 'before3D' : 'after3D'}
          items={[
            { value: 'before3D', label: 'Behind 3D' },
            { value: 'after3D', label: 'On top' },
          ]}
          onChange={(choice) => edit((now) => mergeAtPointer(now, pointer, { stage: choice }))}
        />
      </FieldRow>
      {isOnFace && (
        <NoteText>
          The layer hides while no face is tracked. Its saved offset and size remain face-relative.
        </NoteText>
      )}
    </InspectorSection>
  );
});

/**
 * Both fields are optional, because a stored layer may lack them; the section then shows an
 * opacity of 1 and the 'normal' blend.
 */
type AppearanceSectionProps = SectionProps & Pick<Partial<MediaLayer>, 'opacity' | 'blendMode'>;

/**
 * look gathers the props left over, opacity and blendMode. They are passed one by one and not as
 * an object, so memo compares the values themselves.
 */
const AppearanceSection = memo(({ pointer, edit, ...look }: AppearanceSectionProps) => {
  // The slider stores the opacity from 0 to 1 and rounds only the text: 0.456 shows as 46% and is
  // still sent as 0.456.
  const change = (patch: object) => edit((now) => mergeAtPointer(now, pointer, patch));
  return (
    <InspectorSection title="Appearance" keys="opacity · blendMode">
      <SliderRow
        label="Opacity"
        name="Media opacity"
        max={1}
        value={finiteOr(look.opacity, 1)}
        format={(opacity) => `${Math.round(opacity * 100)}%`}
        onChange={(opacity) => change({ opacity })}
      />
      <FieldRow label="Blend" name="Media blend mode">
        <InspectorSegments
          value={stringOr(look.blendMode, 'normal')}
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
});
