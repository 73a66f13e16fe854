/*
 * Renders one trigger of a shader pass: the uniform it writes, notes on problems with that choice,
 * and the editor for its binding. The row keeps no state. It compares the trigger's uniform with
 * the floats the pass declares, and sends edits up as patches, declarations or a removal. The
 * parent owns the lists and passes the result back down.
 */
import { Button } from '../../../ui/controls/Button';
import { IconButton } from '../../../ui/controls/IconButton';
import { Select } from '../../../ui/controls/Select';
import type { FaceSignalTrigger } from '../faceSignalTrigger';
import { containsIdentifier } from '../triggerUniform';
import { InfoNote, WarningNote } from './Notes';
import styles from './PassTriggersEditor.module.css';
import { RemoveIcon } from './removeIcon';
import { TriggerBindingEditor } from './TriggerBindingEditor';

interface PassTriggerRowProps {
  /** Counts from 1. */
  readonly number: number;
  readonly trigger: FaceSignalTrigger;
  /**
   * The floats the pass declares. An empty name may be among them and is left out of the choices.
   */
  readonly floatNames: readonly string[];
  /** Another trigger of the pass writes the same uniform. */
  readonly isShared: boolean;
  /** The uniform is also a runtime parameter. */
  readonly isParameter: boolean;
  /**
   * Fragment source, searched for the uniform's name.
   */
  readonly shader: string;
  readonly blendshapesRequired: boolean;
  /**
   * Typed as true alone, so a row can ask for the model but cannot turn it off.
   */
  readonly onRequireBlendshapes: (isRequired: true) => void;
  /**
   * Gets the name the trigger already holds, so the trigger needs no edit once a float of that
   * name is declared.
   */
  readonly onDeclare: (name: string) => void;
  readonly onPatch: (patch: Partial<FaceSignalTrigger>) => void;
  readonly onRemove: () => void;
}

export function PassTriggerRow(props: PassTriggerRowProps) {
  const { number, trigger, floatNames, onPatch, onRemove } = props;
  const uniform = trigger.uniform ?? '';
  // An empty name counts as missing even if a float with an empty name is declared, since that
  // float cannot be picked either.
  const isMissing = !floatNames.includes(uniform) || uniform === '';
  // Keeps a stored name visible when no float matches it. Without this entry the select would hold
  // a value that none of its options has. With floats a and b and a trigger on c, the list reads
  // "c — not declared", a, b; picking a removes the first entry.
  const missingOption = {
    value: uniform,
    label: uniform ? `${uniform} — not declared` : '— pick a uniform —',
  };
  // Stands in the middle of sentences in the hints, so an unset name needs words of its own.
  const target = uniform || 'the uniform';
  return (
    <fieldset aria-label={`Trigger ${number}`} className={styles.trigger}>
      <div className={styles.target}>
        <span>#{number} writes</span>
        <Select
          aria-label={`Uniform that trigger ${number} writes`}
          value={uniform}
          onChange={(value) => value !== uniform && onPatch({ uniform: value })}
          options={[
            ...(isMissing ? [missingOption] : []),
            ...floatNames
              .filter((name) => name !== '')
              .map((name) => ({ value: name, label: name })),
          ]}
          className={styles.name}
        />
        <IconButton label="Remove trigger" title="Remove trigger" onClick={onRemove}>
          <RemoveIcon />
        </IconButton>
      </div>
      <TargetNotes {...props} uniform={uniform} isMissing={isMissing} />
      <TriggerBindingEditor
        trigger={trigger}
        onPatch={onPatch}
        blendshapesRequired={props.blendshapesRequired}
        onRequireBlendshapes={props.onRequireBlendshapes}
        target={target}
        noneHint={`The SDK skips this trigger entirely (binding "none" fails IsActive()), and ${target} keeps its manifest default.`}
      />
    </fieldset>
  );
}

interface TargetNotesProps extends PassTriggerRowProps {
  readonly uniform: string;
  readonly isMissing: boolean;
}

/**
 * The notes are independent and can stack: a uniform may be shared and a parameter at once. The
 * exceptions are the first two and the last. An undeclared name gets either the request to pick
 * one or the offer to declare it, and the shader is searched only once the name is declared. That
 * search is for whole words, so u_trigger2 in the source does not count as u_trigger.
 */
function TargetNotes(props: TargetNotesProps) {
  const { uniform, isMissing, isShared, isParameter, shader, onDeclare } = props;
  return (
    <>
      {isMissing && uniform === '' && (
        <WarningNote>Pick the float uniform this trigger writes, or the SDK drops it.</WarningNote>
      )}
      {isMissing && uniform !== '' && (
        <WarningNote>
          <span>
            This pass does not declare a float called {uniform}. The SDK resolves the binding by
            name at load and drops the whole trigger when it misses — on device the effect simply
            never moves.
          </span>
          <Button onClick={() => onDeclare(uniform)}>Declare float {uniform}</Button>
        </WarningNote>
      )}
      {isShared && (
        <WarningNote>
          Another trigger on this pass also writes {uniform}. Both are evaluated every frame and
          both write the same slot, so the last one declared wins and the other is dead config. Bind
          them to different uniforms.
        </WarningNote>
      )}
      {isParameter && (
        <WarningNote>
          {uniform} is also exposed as a tweakable parameter. A trigger-bound uniform is not
          app-writable: the trigger rewrites it every frame, so a setEffectParameter on this name is
          overwritten before the next draw. Drop the parameter, or point the trigger at its own
          uniform.
        </WarningNote>
      )}
      {!isMissing && !containsIdentifier(shader, uniform) && (
        <InfoNote>
          The fragment shader never reads {uniform}. The value is still computed and uploaded, but
          nothing consumes it — add uniform float {uniform}; and use it.
        </InfoNote>
      )}
    </>
  );
}
