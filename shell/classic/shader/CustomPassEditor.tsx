/*
 * Edits one custom shader pass as a draft of two parts, the shader text and a CustomPassState,
 * while the stored pass comes in as `existing`. buildCustomPass joins the draft with `existing`
 * into a ChainPass, and isApplied tells whether the draft still differs from what is stored. The
 * result goes up through onApply on leaving the shader field, on a change of triggers or on “Apply
 * pass”, and usePendingPass is handed whatever is still waiting. The parent must pass the stored
 * result back as `existing`, or the draft goes on counting as changed.
 */
import { useMemo, useState } from 'react';
import { pluralize } from '../../../base/pluralize';
import type { ChainPass } from '../../../document/filterManifest';
import {
  buildCustomPass,
  type CustomPassState,
  mirrorInputXUniform,
} from '../../../document/manifest/chainPasses';
import { passthroughShaderText } from '../../../document/manifest/defaultManifest';
import type { FaceSignalTrigger } from '../../../scripting/triggers/faceSignalTrigger';
import { PassTriggersEditor } from '../../../scripting/triggers/views/PassTriggersEditor';
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { reportsLate } from '../../../ui/typedText';
import styles from './CustomPassEditor.module.css';
import { customPassShader, customPassState, isApplied } from './customPassState';
import { PassExtraInputs, type PassPicture } from './PassExtraInputs';
import { PassReferenceDrawers } from './PassReferenceDrawers';
import { usePendingPass } from './usePendingPass';

interface CustomPassEditorProps {
  /**
   * Absent while the filter has no pass; the draft then starts from the defaults, and Remove and
   * the status text are not drawn.
   */
  readonly existing?: ChainPass;
  /** The pictures that it can sample. */
  readonly assets: readonly PassPicture[];
  readonly parameterNames: readonly string[];
  readonly blendshapesRequired: boolean;
  readonly onRequireBlendshapes: () => void;
  /** What keeps the pass from running. */
  readonly findError: (pass: ChainPass) => string | undefined;
  /**
   * Receives a whole pass, which may carry `enabled: false` if findError objected to it. It can be
   * called without a click on “Apply pass”.
   */
  readonly onApply: (pass: ChainPass) => void;
  readonly onRemove: () => void;
}

/**
 * The filter's one full-frame pass of the author's own. It holds its own state from the first
 * drawing on: give each project an editor with a `key` of its own.
 */
export function CustomPassEditor(props: CustomPassEditorProps) {
  const { existing, assets, parameterNames, blendshapesRequired, onRequireBlendshapes } = props;
  const { findError, onApply } = props;
  // The initializer runs on the first render only, so a later `existing` gets into the draft just
  // through the comparison below.
  const [state, setState] = useState(() => customPassState(existing));
  const [shader, setShader] = useState(customPassShader(existing));
  // The `existing` of the last render, kept so that a change of the prop can be told from a change
  // of the draft.
  const [shown, setShown] = useState(existing);
  if (existing !== shown) {
    // Setting state while rendering makes React render again at once, before the children. Storing
    // the new value first is what ends the loop, since the next round finds both equal. For
    // example, a draft equal to the old pass 'one' follows a change to 'two', but a typed 'mine'
    // is left alone. A pass that comes back from the editor's own apply already matches the draft
    // and needs no reset.
    setShown(existing);
    // Undo, or an edit from elsewhere. What the author has not applied yet stays.
    if (isApplied(shader, state, shown) && !isApplied(shader, state, existing)) {
      // State and shader are replaced together; with only one of them new, the draft would match
      // neither pass and count as an edit.
      setState(customPassState(existing));
      setShader(customPassShader(existing));
    }
  }
  const isBlank = shader.trim() === '';
  const hasChanges = !isApplied(shader, state, existing);
  // Undefined when there is nothing to store: the draft equals the stored pass, or the shader is
  // blank. Blur relies on this to stay without effect.
  const pending = useMemo(
    () => (hasChanges && !isBlank ? buildCustomPass(shader, state, existing) : undefined),
    [hasChanges, isBlank, shader, state, existing],
  );
  /** Half-typed, a shader is kept, but must not run. */
  const asItMayRun = (pass: ChainPass) => (findError(pass) ? { ...pass, enabled: false } : pass);
  // Blur, trigger changes and “Apply pass” all go through here, so a pass with an error is stored
  // switched off instead of being refused.
  const store = (pass: ChainPass) => onApply(asItMayRun(pass));
  usePendingPass(pending, asItMayRun, onApply);
  // Touches the draft alone. The handler of the triggers below differs: it stores the pass as
  // well.
  const patch = (change: Partial<CustomPassState>) => setState({ ...state, ...change });
  const apply = () => {
    // Dropping `enabled` is what switches a pass on again, because buildCustomPass works from
    // `existing` and may bring its `enabled: false` along. The check in `store` can still put it
    // back if the shader has an error.
    const { enabled, ...pass } = buildCustomPass(shader, state, existing);
    store(pass);
  };
  // The draft goes back to the defaults along with the pass. Left as it was, it would count as
  // unapplied work on a pass that is gone, and an undo would not show the restored pass, since a
  // changed draft is kept.
  const remove = () => {
    setState(customPassState());
    setShader(customPassShader());
    props.onRemove();
  };

  return (
    <div className={styles.editor}>
      <p className={styles.text}>
        A full-frame GLSL ES 3.0 pass. Paste a shader, hit Apply, export. Use the reference below
        for the uniforms the SDK binds automatically.
      </p>
      <p className={state.after3D ? styles.after : styles.before}>
        {state.after3D
          ? 'Runs AFTER the overlay stage — this shader covers face masks and 3D models, like a filter applied on top of AR.'
          : 'Runs BEFORE the overlay stage, so 3D models and face masks draw ON TOP of this shader.'}
      </p>
      <Checkbox
        label="Apply after 3D / AR (post-overlay)"
        checked={state.after3D}
        onChange={(after3D) => patch({ after3D })}
      />
      <Checkbox
        label="Expose platform mirror flag (mirrorInputX)"
        checked={state.platformMirrorFlag}
        onChange={(platformMirrorFlag) => patch({ platformMirrorFlag })}
      />
      {state.platformMirrorFlag && (
        <p className={styles.text}>
          Declares <code>uniform int mirrorInputX</code>, which the runtime sets to 1 on Android and
          0 on iOS. Flip what has a direction by it, such as fixed artwork or the wind, and one
          shader is right on both. The runtime can only set what the manifest declares: without this
          box, a shader that reads it gets 0 everywhere.
        </p>
      )}
      <PassReferenceDrawers />
      <Checkbox
        label="Enable feedback (sample previous frame)"
        checked={state.feedback}
        onChange={(feedback) => patch({ feedback })}
      />
      {state.feedback && (
        <p className={styles.text}>
          Bound as {state.feedbackUniform}. The buffer is RGBA, so whatever you write to fragColor.a
          is what survives to the next frame.
        </p>
      )}
      <PassExtraInputs
        inputs={state.extraInputs}
        assets={assets}
        onChange={(extraInputs) => patch({ extraInputs })}
      />
      <PassTriggersEditor
        triggers={state.triggers as readonly FaceSignalTrigger[]}
        uniforms={state.uniforms}
        shader={shader}
        parameterNames={parameterNames}
        blendshapesRequired={blendshapesRequired}
        onRequireBlendshapes={onRequireBlendshapes}
        onChange={(triggers, uniforms) => {
          // Built by hand and passed on, because `state` in this closure stays the old one after
          // setState. With a blank shader the change waits in the draft, as there is no pass to
          // store yet.
          const next = { ...state, triggers, uniforms };
          setState(next);
          if (!isBlank) store(buildCustomPass(shader, next, existing));
        }}
      />
      <section className={styles.group}>
        <SectionLabel
          aside={
            <Button variant="quiet" onClick={() => setShader(passthroughShaderText)}>
              Insert passthrough
            </Button>
          }
        >
          Fragment shader
        </SectionLabel>
        <textarea
          {...reportsLate}
          aria-label="Fragment shader"
          rows={14}
          spellCheck={false}
          placeholder={'#version 300 es\nprecision highp float;\n...'}
          className={styles.shader}
          value={shader}
          onChange={(event) => setShader(event.target.value)}
          // Passing through the field is no edit.
          onBlur={() => pending && store(pending)}
        />
      </section>
      <div className={styles.row}>
        <Button variant="primary" disabled={isBlank} onClick={apply}>
          Apply pass
        </Button>
        {existing && <Button onClick={remove}>Remove</Button>}
        {existing && (
          <span className={styles.text}>
            {appliedText(existing)}
            {hasChanges && ' — your last changes are not'}
          </span>
        )}
      </div>
      {existing?.enabled === false && <SwitchedOff pass={existing} findError={findError} />}
    </div>
  );
}

interface SwitchedOffProps extends Pick<CustomPassEditorProps, 'findError'> {
  readonly pass: ChainPass;
}

/**
 * Tells a pass that errors keep off from one that is merely off: a corrected shader stored on blur
 * stays disabled until “Apply pass”.
 */
function SwitchedOff({ pass, findError }: SwitchedOffProps) {
  // Checks the stored pass, not the draft, and repeats the check only when the pass or the
  // function is a new one.
  const error = useMemo(() => findError(pass), [findError, pass]);
  return error ? (
    <p className={styles.error}>Switched off, because the shader has errors. {error}</p>
  ) : (
    <p className={styles.before}>Switched off. “Apply pass” switches it on.</p>
  );
}

/**
 * Sums up the stored pass in one line: feedback and after3D set, with no mirror uniform and no
 * triggers, give “Applied · feedback · after 3D”. Parts that don't hold come out as false or
 * undefined and are filtered away before joining.
 */
function appliedText({
  enabled,
  enableFeedback,
  after3D,
  uniforms,
  triggers = [],
}: ChainPass): string {
  // Goes by the uniform declared on the pass, not by the checkbox, which belongs to the draft.
  const hasMirrorFlag = uniforms?.some(({ name }) => name === mirrorInputXUniform.name);
  return [
    enabled === false ? 'Kept' : 'Applied',
    enableFeedback && 'feedback',
    after3D && 'after 3D',
    hasMirrorFlag && 'mirror flag',
    triggers.length > 0 && pluralize(triggers.length, 'trigger'),
  ]
    .filter(Boolean)
    .join(' · ');
}
