/*
 * Edits the float uniforms of one shader pass together with the triggers that write them. Both
 * lists belong to the parent. On each render they are joined into one object, the helpers derive a
 * next object from it, and a single commit step hands both lists back if anything changed. Float
 * rows and trigger rows go through that same step, so a change that touches both lists arrives as
 * one update. The only state is the name being typed in a float row.
 */
import { Plus } from 'lucide-react';
import type { PassUniform } from '../../../document/filterManifest';
import { Button } from '../../../ui/controls/Button';
import { IconButton } from '../../../ui/controls/IconButton';
import { NumberInput } from '../../../ui/controls/NumberInput';
import { useNameDraft } from '../../../ui/controls/nameDraft';
import { TextInput } from '../../../ui/controls/TextInput';
import { icon } from '../../../ui/icons/icon';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import type { FaceSignalTrigger } from '../faceSignalTrigger';
import {
  addPassTrigger,
  declareFloat,
  floatUniforms,
  type PassTriggers,
  removeFloat,
  renameFloat,
  setFloat,
  sharedTargets,
} from '../passTriggers';
import { u_trigger, uniqueUniformName } from '../triggerUniform';
import { InfoNote } from './Notes';
import { PassTriggerRow } from './PassTriggerRow';
import styles from './PassTriggersEditor.module.css';
import { RemoveIcon } from './removeIcon';

const PlusIcon = icon(Plus, 13);

interface PassTriggersEditorProps {
  readonly triggers: readonly FaceSignalTrigger[];
  readonly uniforms: readonly PassUniform[];
  /** Gets both lists after every change. */
  readonly onChange: (
    triggers: readonly FaceSignalTrigger[],
    uniforms: readonly PassUniform[],
  ) => void;
  /** The pass's fragment source. */
  readonly shader: string;
  /**
   * Names of the runtime parameters, used to flag a uniform that is also written by a trigger.
   */
  readonly parameterNames: readonly string[];
  readonly blendshapesRequired: boolean;
  readonly onRequireBlendshapes: (isRequired: true) => void;
}

/** The float uniforms of one shader pass, and the triggers that write them. */
export function PassTriggersEditor(props: PassTriggersEditorProps) {
  const { triggers, uniforms, onChange } = props;
  // Built anew on each render, and the reference against which commit tells whether something
  // changed.
  const lists: PassTriggers = { triggers, uniforms };
  const floats = floatUniforms(lists);
  const commit = (next: PassTriggers) => {
    // Compares identity, not content. A helper that has nothing to do can return the object it was
    // given, and the parent hears nothing; an equal copy would be reported as a change.
    if (next !== lists) onChange(next.triggers, next.uniforms);
  };
  const declare = (name: string) => commit(declareFloat(lists, name));
  const declareNext = () => {
    // Takes the names of all uniforms, not just the floats, because a uniform of another type
    // occupies its name too. With u_trigger and u_trigger2 present, the new float is called
    // u_trigger3.
    const taken = uniforms.map(({ name }) => name);
    declare(uniqueUniformName(u_trigger, taken));
  };

  // Without any float the trigger rows give way to a note, while the heading still counts the
  // stored triggers. The float rows are keyed by position, so a rename keeps the row and its input
  // mounted.
  return (
    <div className={styles.editor}>
      <p className={styles.text}>
        Drive a <code>float</code> uniform of this pass from a face signal — jaw open scrubbing it
        0..1, or a wink firing a timed ramp. The SDK evaluates it once per frame before any pass
        renders, so a pre-3D and a post-3D pass see the same value on the same frame.
      </p>
      <SectionLabel
        aside={
          <Button variant="quiet" icon={<PlusIcon />} onClick={declareNext}>
            float
          </Button>
        }
      >
        Float uniforms
      </SectionLabel>
      {floats.length === 0 ? (
        <p className={styles.text}>None declared — add one for a trigger to write into.</p>
      ) : (
        <>
          {floats.map((float, index) => (
            <FloatRow key={index} float={float} lists={lists} onChange={commit} />
          ))}
          <p className={styles.text}>
            The number is the manifest <code>default</code> — what the uniform reads before a
            trigger touches it, and what it keeps if the trigger is set to binding <i>none</i>.
          </p>
        </>
      )}
      <SectionLabel
        aside={
          <Button
            variant="quiet"
            icon={<PlusIcon />}
            disabled={floats.length === 0}
            onClick={() => commit(addPassTrigger(lists))}
          >
            trigger
          </Button>
        }
      >
        Triggers{triggers.length > 0 && ` (${triggers.length})`}
      </SectionLabel>
      {floats.length === 0 ? (
        <InfoNote>
          <span>
            This pass declares no float uniform, so there is nothing a trigger could write to — the
            SDK resolves the binding by name against the pass's declared floats and drops any
            trigger that misses.
          </span>
          <Button onClick={() => declare(u_trigger)}>Declare float {u_trigger}</Button>
        </InfoNote>
      ) : (
        <TriggerRows {...props} lists={lists} onCommit={commit} onDeclare={declare} />
      )}
    </div>
  );
}

interface TriggerRowsProps extends PassTriggersEditorProps {
  readonly lists: PassTriggers;
  readonly onCommit: (lists: PassTriggers) => void;
  readonly onDeclare: (name: string) => void;
}

/**
 * Mounted only while the pass has a float. The names and the shared targets are worked out once
 * here for all rows, since a row cannot see the other triggers.
 */
function TriggerRows({ lists, onCommit, onDeclare, ...props }: TriggerRowsProps) {
  const { triggers } = lists;
  if (triggers.length === 0) {
    return <p className={styles.text}>None. The uniforms above keep their manifest defaults.</p>;
  }
  const floatNames = floatUniforms(lists).map(({ name }) => name);
  const shared = sharedTargets(lists);
  // Edits copy the list instead of changing it in place, as it belongs to the parent. A patch is
  // laid over the trigger, so settings it does not name survive. Uniforms pass through untouched:
  // removing a trigger leaves its float declared. Numbers shown to the author are the index plus
  // one.
  return triggers.map((trigger, index) => (
    <PassTriggerRow
      key={index}
      number={index + 1}
      trigger={trigger}
      floatNames={floatNames}
      isShared={shared.has(trigger.uniform ?? '')}
      isParameter={props.parameterNames.includes(trigger.uniform ?? '')}
      shader={props.shader}
      blendshapesRequired={props.blendshapesRequired}
      onRequireBlendshapes={props.onRequireBlendshapes}
      onDeclare={onDeclare}
      onPatch={(patch) =>
        onCommit({ ...lists, triggers: triggers.with(index, { ...trigger, ...patch }) })
      }
      onRemove={() => onCommit({ ...lists, triggers: triggers.toSpliced(index, 1) })}
    />
  ));
}

interface FloatRowProps {
  readonly float: PassUniform;
  readonly lists: PassTriggers;
  readonly onChange: (lists: PassTriggers) => void;
}

/**
 * One float with its name, default and remove button. Every result goes to the commit step of the
 * editor, so a helper that returns the same lists ends there.
 */
function FloatRow({ float, lists, onChange }: FloatRowProps) {
  // Takes the default first, then the value, then 0. The test is on the type, so a default of 0 is
  // kept and not skipped as empty. With no default and a value of 0.4, the box shows 0.4.
  const number = [float.default, float.value].find((value) => typeof value === 'number') ?? 0;
  const { refusals, inputProps } = useNameDraft(float.name, (typed) => {
    const renamed = renameFloat(lists, float, typed);
    // A text in place of lists is the reason a name was refused. It goes back to the draft as a
    // refusal and nothing is committed; an empty list means the name was accepted.
    if (typeof renamed === 'string') return [renamed];
    onChange(renamed);
    return [];
  });
  return (
    <div>
      <div className={styles.float}>
        <TextInput
          mono
          aria-label="Uniform name"
          invalid={refusals.length > 0}
          className={styles.name}
          {...inputProps}
        />
        <NumberInput
          aria-label={`Default of ${float.name}`}
          step={0.05}
          value={number}
          onChange={(next) => next !== number && onChange(setFloat(lists, float, next))}
          className={styles.number}
        />
        <IconButton
          label="Remove uniform"
          title="Remove uniform"
          onClick={() => onChange(removeFloat(lists, float))}
        >
          <RemoveIcon />
        </IconButton>
      </div>
      {refusals.length > 0 && (
        <p role="alert" className={styles.refusal}>
          {refusals[0]}
        </p>
      )}
    </div>
  );
}
