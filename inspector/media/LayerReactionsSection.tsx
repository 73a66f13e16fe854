import { Plus } from 'lucide-react';
import { ownMember } from '../../base/json';
import type { ManifestPointer } from '../../document/filterManifest';
import { setBlendshapesRequired } from '../../document/manifest/modelEntries';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import type { FaceSignalTrigger } from '../../scripting/triggers/faceSignalTrigger';
import {
  namedTriggersOf,
  noNamedTriggersReason,
  takesNamedTriggers,
} from '../../scripting/triggers/namedTriggers';
import { RemoveIcon } from '../../scripting/triggers/views/removeIcon';
import { TriggerBindingEditor } from '../../scripting/triggers/views/TriggerBindingEditor';
import { Button } from '../../ui/controls/Button';
import { IconButton } from '../../ui/controls/IconButton';
import { icon } from '../../ui/icons/icon';
import { InspectorSegments } from '../fields/InspectorSegments';
import { InspectorSelect } from '../fields/InspectorSelect';
import type { InspectorContext } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ReactionCard } from '../pieces/ReactionCard';
import {
  addMediaReaction,
  type MediaReaction,
  mediaReactionsAt,
  type ReactionKind,
  reactionChoices,
  removeMediaReaction,
  setReactionAction,
} from './mediaReactions';

const PlusIcon = icon(Plus, 13);

interface LayerReactionsSectionProps {
  /** Of the media layer. */
  readonly pointer: ManifestPointer;
  /** Only what plays can be started and stopped. */
  readonly animated: boolean;
  readonly ctx: InspectorContext;
}

/** What the face makes a media layer do. */
export function LayerReactionsSection(props: LayerReactionsSectionProps) {
  const { pointer, animated, ctx } = props;
  const reactions = mediaReactionsAt(ctx.manifest, pointer);
  const isOpen = takesNamedTriggers(ctx.manifest);
  return (
    <InspectorSection title="Reactions" keys="triggers">
      {reactions.length === 0 && (
        <NoteText>
          Nothing yet. A reaction makes this layer respond to the face — appear on a wink, fade with
          an open mouth{animated && ', or start and stop playing'}.
        </NoteText>
      )}
      {reactions.map((reaction, index) => (
        <ReactionCard
          key={index}
          title={`Reaction ${index + 1}`}
          action={
            <IconButton
              label="Remove this reaction"
              title="Remove this reaction"
              onClick={() => ctx.edit((now) => removeMediaReaction(now, pointer, index))}
            >
              <RemoveIcon />
            </IconButton>
          }
        >
          <ReactionFields {...props} reaction={reaction} index={index} />
        </ReactionCard>
      ))}
      <div>
        <Button
          icon={<PlusIcon />}
          disabled={!isOpen}
          disabledReason={isOpen ? undefined : noNamedTriggersReason}
          onClick={() => ctx.edit((now) => addMediaReaction(now, pointer))}
        >
          Add a reaction
        </Button>
      </div>
    </InspectorSection>
  );
}

interface ReactionFieldsProps extends LayerReactionsSectionProps {
  readonly reaction: MediaReaction;
  readonly index: number;
}

function ReactionFields({ pointer, animated, ctx, reaction, index }: ReactionFieldsProps) {
  const { when } = reaction;
  const { kind, op } = reaction.do;
  const { actions, target } = reactionChoices[kind];
  const kinds: readonly ReactionKind[] = ['visibility', 'opacity', 'sequence'];
  if (when === '') {
    return (
      <NoteText>
        This reaction names no trigger, so it would never fire. Remove it and add a new one.
      </NoteText>
    );
  }
  return (
    <>
      <FieldRow layout="stacked" label="Does" name="What the trigger does">
        <InspectorSegments
          value={kind}
          items={kinds
            .filter((choice) => animated || choice !== 'sequence')
            .map((value) => ({ value, label: reactionChoices[value].label }))}
          onChange={(choice) =>
            ctx.edit((now) => setReactionAction(now, pointer, index, choice as ReactionKind))
          }
        />
      </FieldRow>
      {actions.length > 0 && (
        <FieldRow
          layout="stacked"
          label="How"
          name={kind === 'sequence' ? 'Playback action' : 'Visibility action'}
        >
          <InspectorSelect
            value={op}
            options={actions}
            onChange={(choice) =>
              ctx.edit((now) => setReactionAction(now, pointer, index, kind, choice))
            }
          />
        </FieldRow>
      )}
      <ReactionTrigger name={when} target={target} ctx={ctx} />
    </>
  );
}

interface ReactionTriggerProps {
  readonly name: string;
  readonly target: string;
  readonly ctx: InspectorContext;
}

function ReactionTrigger({ name, target, ctx: { manifest, edit } }: ReactionTriggerProps) {
  const trigger = ownMember(namedTriggersOf(manifest), name);
  if (trigger === undefined) {
    return (
      <NoteText>
        This reaction names “{name}”, which is not declared anywhere in the filter, so it would
        never fire. Remove it and add a new one.
      </NoteText>
    );
  }
  return (
    <TriggerBindingEditor
      target={target}
      trigger={trigger as FaceSignalTrigger}
      onPatch={(patch) => edit((now) => mergeAtPointer(now, joinPointer('/triggers', name), patch))}
      blendshapesRequired={manifest.metadata?.blendshapesRequired === true}
      onRequireBlendshapes={(isRequired) => edit((now) => setBlendshapesRequired(now, isRequired))}
    />
  );
}
