/*
 * Lists the reactions of one media layer and lets the author add, change and remove them. A
 * reaction is stored on the layer and holds only the name of its trigger, while the trigger itself
 * lives in the filter's shared triggers. So the section reads two sources: the layer's list gives
 * the cards, and each card looks its trigger up by name. Changes go through edit as functions of
 * the current manifest, either to the layer's list by index or to the shared trigger by name.
 */
import { Plus } from 'lucide-react';
import { memo } from 'react';
import { ownMember } from '../../base/json';
import type { FilterManifest, ManifestPointer, MediaLayer } from '../../document/filterManifest';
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
import { SelectRow } from '../fields/SelectRow';
import type { InspectorContext } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ReactionCard } from '../pieces/ReactionCard';
import {
  addMediaReaction,
  type MediaReaction,
  type ReactionKind,
  reactionChoices,
  readMediaReactions,
  removeMediaReaction,
  setReactionAction,
} from './mediaReactions';

const PlusIcon = icon(Plus, 13);

/**
 * The layer and the filter come in as separate pieces because memo compares props one by one.
 * Moving the layer makes a new layer object, but the section is skipped as long as each of these
 * pieces stays the same.
 */
interface LayerReactionsSectionProps {
  /** Of the media layer. */
  readonly pointer: ManifestPointer;
  /**
   * The layer's own list, in its stored form; it is parsed on each draw, unlike the filter-wide
   * triggers below, which hold the definitions.
   */
  readonly reactions: MediaLayer['triggers'];
  /** Only what plays can be started and stopped. */
  readonly animated: boolean;
  /** The filter's named triggers, in their stored form. */
  readonly triggers: FilterManifest['triggers'];
  readonly blendshapesRequired: boolean;
  readonly edit: InspectorContext['edit'];
}

/** What the face makes a media layer do. Long, so it isn't drawn anew while the layer is dragged. */
export const LayerReactionsSection = memo((props: LayerReactionsSectionProps) => {
  const { pointer, animated, triggers, edit } = props;
  // The reader expects something shaped like a layer, so the bare list is wrapped again.
  const reactions = readMediaReactions({ triggers: props.reactions });
  // A filter may keep its triggers as a plain list, which has no names to refer to. Adding a
  // reaction would then return the manifest unchanged, so the button is disabled and says why.
  const isOpen = takesNamedTriggers({ triggers });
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
          owner={pointer}
          index={index}
          action={
            <IconButton
              label="Remove this reaction"
              title="Remove this reaction"
              onClick={() => edit((now) => removeMediaReaction(now, pointer, index))}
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
          onClick={() => edit((now) => addMediaReaction(now, pointer))}
        >
          Add a reaction
        </Button>
      </div>
    </InspectorSection>
  );
});

interface ReactionFieldsProps extends LayerReactionsSectionProps {
  readonly reaction: MediaReaction;
  readonly index: number;
}

/**
 * Everything that isn't about this one reaction is gathered in section and passed on whole to the
 * trigger's editor.
 */
function ReactionFields({ reaction, index, ...section }: ReactionFieldsProps) {
  const { pointer, animated, edit } = section;
  const { when } = reaction;
  const { kind, op } = reaction.do;
  // The kind decides both what the “How” row offers and which target the trigger editor is given.
  // A kind with an empty list of actions gets no such row.
  const { actions, target } = reactionChoices[kind];
  // The order here is the order of the segments. For a layer that doesn't play, the sequence
  // choice is filtered out and two remain.
  const kinds: readonly ReactionKind[] = ['visibility', 'opacity', 'sequence'];
  // Without a name there is nothing to look up or to edit, so this case ends before the controls
  // are drawn.
  if (when === '') {
    return (
      <NoteText>
        This reaction names no trigger, so it would never fire. Remove it and add a new one.
      </NoteText>
    );
  }
  // Choosing a kind passes no action along, since the old one belongs to the former kind; choosing
  // an action repeats the present kind with it.
  return (
    <>
      <FieldRow layout="stacked" label="Does" name="What the trigger does">
        <InspectorSegments
          value={kind}
          items={kinds
            .filter((choice) => animated || choice !== 'sequence')
            .map((value) => ({ value, label: reactionChoices[value].label }))}
          onChange={(choice) =>
            edit((now) => setReactionAction(now, pointer, index, choice as ReactionKind))
          }
        />
      </FieldRow>
      {actions.length > 0 && (
        <SelectRow
          layout="stacked"
          label="How"
          name={kind === 'sequence' ? 'Playback action' : 'Visibility action'}
          value={op}
          options={actions}
          onChange={(choice) => edit((now) => setReactionAction(now, pointer, index, kind, choice))}
        />
      )}
      <ReactionTrigger {...section} name={when} target={target} />
    </>
  );
}

interface ReactionTriggerProps extends LayerReactionsSectionProps {
  readonly name: string;
  readonly target: string;
}

function ReactionTrigger(props: ReactionTriggerProps) {
  const { name, target, triggers, blendshapesRequired, edit } = props;
  // The name may point to nothing, for example when the trigger's entry is gone from the filter
  // but the layer still mentions it.
  const trigger = ownMember(namedTriggersOf({ triggers }), name);
  if (trigger === undefined) {
    return (
      <NoteText>
        This reaction names “{name}”, which is not declared anywhere in the filter, so it would
        never fire. Remove it and add a new one.
      </NoteText>
    );
  }
  // The patch goes to the shared entry under /triggers and not to the layer. Whatever else names
  // the same trigger, such as another reaction or the animation of a model, changes with it.
  return (
    <TriggerBindingEditor
      target={target}
      trigger={trigger as FaceSignalTrigger}
      onPatch={(patch) => edit((now) => mergeAtPointer(now, joinPointer('/triggers', name), patch))}
      blendshapesRequired={blendshapesRequired}
      onRequireBlendshapes={(isRequired) => edit((now) => setBlendshapesRequired(now, isRequired))}
    />
  );
}
