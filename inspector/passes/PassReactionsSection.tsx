/*
 * Lists the reactions of a pass as cards, each with a choice of the float that it drives and an
 * editor for its trigger. Reactions have no id here: a card is tied to its trigger by its place in
 * the list, which also goes into the pointers and into the functions that patch and remove. Each
 * change is a function from the current manifest to the next one, handed to edit, so it builds on
 * what is stored at that moment.
 */
import { Plus } from 'lucide-react';
import { asList, nonEmptyStringOr } from '../../base/json';
import type { ChainPass, ManifestPointer } from '../../document/filterManifest';
import { floatNames } from '../../document/manifest/chainPasses';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import type { FaceSignalTrigger } from '../../scripting/triggers/faceSignalTrigger';
import { TriggerBindingEditor } from '../../scripting/triggers/views/TriggerBindingEditor';
import { Button } from '../../ui/controls/Button';
import { icon } from '../../ui/icons/icon';
import { SelectRow } from '../fields/SelectRow';
import type { InspectorContext } from '../inspectorContext';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ReactionCard } from '../pieces/ReactionCard';
import { addPassReaction, patchPassReaction, removePassReaction } from './passValues';

const PlusIcon = icon(Plus, 13);

interface PassReactionsSectionProps {
  readonly pass: ChainPass;
  readonly pointer: ManifestPointer;
  readonly ctx: InspectorContext;
}

/** The values of a shader that the face drives. */
export function PassReactionsSection({ pass, pointer, ctx }: PassReactionsSectionProps) {
  const { manifest, edit } = ctx;
  // The list is cast and not checked, which is why the fields below are read with optional
  // chaining. A missing list counts as no reactions.
  const triggers = asList(pass.triggers) as readonly FaceSignalTrigger[];
  // Serves as the options of each card and also decides whether a reaction can be added: without a
  // float there is nothing to drive.
  const floats = floatNames(pass.uniforms);
  // Blendshapes come from face tracking, so both flags are set in one edit.
  const requireBlendshapes = () =>
    edit((now) =>
      mergeAtPointer(now, '/metadata', { blendshapesRequired: true, faceTrackingRequired: true }),
    );
  // Removing a card moves the later ones up by one: with three reactions, taking out index 0 turns
  // "Reaction 2" into "Reaction 1". A reaction without a uniform shows the placeholder, and its
  // editor speaks of "this value".
  return (
    <InspectorSection title="Reaction-driven values" keys="triggers">
      {triggers.length === 0 && (
        <NoteText>
          No reactions drive this pass yet. A reaction writes one declared float every frame.
        </NoteText>
      )}
      {triggers.map((trigger, index) => (
        <ReactionCard key={index} owner={pointer} index={index}>
          <SelectRow
            layout="stacked"
            label="Drives"
            name={`Value driven by reaction ${index + 1}`}
            hint="A float declared by this pass."
            value={trigger?.uniform}
            placeholder="Choose a float"
            options={floats.map((name) => ({ value: name, label: name }))}
            onChange={(uniform) =>
              edit((now) =>
                mergeAtPointer(now, joinPointer(pointer, 'triggers', index), { uniform }),
              )
            }
          />
          <TriggerBindingEditor
            target={nonEmptyStringOr(trigger?.uniform, 'this value')}
            trigger={trigger}
            onPatch={(patch) => edit((now) => patchPassReaction(now, pointer, index, patch))}
            blendshapesRequired={manifest.metadata?.blendshapesRequired === true}
            onRequireBlendshapes={requireBlendshapes}
          />
          <div>
            <Button
              variant="destructive"
              onClick={() => edit((now) => removePassReaction(now, pointer, index))}
            >
              Remove reaction
            </Button>
          </div>
        </ReactionCard>
      ))}
      <div>
        <Button
          icon={<PlusIcon />}
          disabled={floats.length === 0}
          disabledReason={
            floats.length === 0
              ? 'Declare a float on this pass before a reaction can drive it.'
              : undefined
          }
          onClick={() => edit((now) => addPassReaction(now, pointer))}
        >
          Add reaction
        </Button>
      </div>
    </InspectorSection>
  );
}
