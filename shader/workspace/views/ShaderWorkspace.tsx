/*
 * Puts the file list, the code editor, the problems and the side panel into one window around
 * useShaderEditing. Typing changes the draft at once, while the panels follow the settled shader,
 * whose text is that of the last check. Work that must not lose fresh typing, such as placing the
 * brief, asks current() instead. Saving goes through the check first and closes the window only
 * when the text passes. The reference sheet opens over all this, on the view that was asked for.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { ProjectRecord } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { Button } from '../../../ui/controls/Button';
import { EmptyState } from '../../../ui/controls/EmptyState';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { EditorWindow } from '../../../ui/modal/EditorWindow';
import { CodeEditor, type CodeEditorHandle } from '../../../workbench/code-editor/CodeEditor';
import { SHADER_PLACEMENTS } from '../../draft/placements';
import { aiBriefSignature, aiBriefStartMarker, buildAiShaderBrief, placeAiBrief } from '../aiBrief';
import type { ShaderCheckResult } from '../checkShader';
import { type EditedShader, isVertexShader } from '../editedShader';
import { ProblemsStrip } from './ProblemsStrip';
import { type ReferenceView, ShaderApiSheet } from './ShaderApiSheet';
import { ShaderFileList } from './ShaderFileList';
import { ShaderSidePanel } from './ShaderSidePanel';
import styles from './ShaderWorkspace.module.css';
import { useShaderEditing } from './useShaderEditing';

interface ShaderWorkspaceProps {
  /** The file to show first. */
  readonly assetId: string;
  /** May ask about unsaved text, and stay. */
  readonly onClose: () => void;
  /**
   * Left out, the buttons for a new shader are not drawn.
   */
  readonly onOpenWizard?: () => void;
}

/** Edits the project's shader files in a window of their own. */
export function ShaderWorkspace(props: ShaderWorkspaceProps) {
  const project = useProjectStore((store) => store.project);
  // The hooks for editing live in the inner component, so they run only while there is a project.
  if (project) return <OpenWorkspace {...props} project={project} />;
  return (
    <EditorWindow title="Shaders" onClose={props.onClose}>
      <EmptyState title="No project open" hint="Open or create a project first." />
    </EditorWindow>
  );
}

function OpenWorkspace(props: ShaderWorkspaceProps & { readonly project: ProjectRecord }) {
  const { project, assetId, onClose, onOpenWizard } = props;
  const editing = useShaderEditing(project, assetId);
  const { files, draft, settled, result, current } = editing;
  const [reference, setReference] = useState<ReferenceView | null>(null);
  const code = useRef<CodeEditorHandle>(null);

  const placeBrief = () => {
    // Takes the text as typed up to now. Built from the settled shader, the brief would put back
    // the text of the last check and drop what was typed since.
    const shader = current();
    if (shader) draft.change(placeAiBrief(shader.text, buildAiShaderBrief(shader)));
  };
  // This hook and the effect below must stay above the early return, as React needs the same hooks
  // in the same order at each drawing.
  useFreshBrief(draft.key, current(), placeBrief);
  // Runs once, when the window opens. Without a file there is no editor, and the ref is still
  // null.
  useEffect(() => code.current?.focus(), []);

  // Undefined when no shader file is open. What follows can count on an entry.
  if (!settled) {
    return (
      <EditorWindow title="No shaders yet" onClose={onClose}>
        <EmptyState
          title="This project has no shader files"
          hint="A shader is a .frag file Studio writes for you and the pass points at."
          action={
            onOpenWizard && (
              <Button variant="primary" onClick={onOpenWizard}>
                New shader
              </Button>
            )
          }
        />
      </EditorWindow>
    );
  }

  const save = () => {
    // Drawn at once: closing asks about text that is not saved.
    if (flushSync(editing.save)) onClose();
  };
  const addBrief = () => {
    placeBrief();
    // The click leaves the focus on the button. Waiting a frame gives it back to the editor after
    // the changed text is drawn.
    requestAnimationFrame(() => code.current?.focus());
  };
  const { asset, path } = settled.entry;

  return (
    <EditorWindow
      title={path}
      note={
        <>
          <CheckPill result={result} />
          <span className={styles.place}>{placeText(settled)}</span>
          {draft.isDirty && <span className={styles.unsaved}>unsaved changes</span>}
        </>
      }
      actions={
        <>
          <Button variant="quiet" onClick={() => setReference('api')}>
            Uniform reference
          </Button>
          <Button onClick={onClose}>Close</Button>
          <Button variant="primary" onClick={save}>
            Save and compile
          </Button>
        </>
      }
    >
      <ShaderFileList
        files={files}
        selectedId={asset.id}
        onSelect={draft.choose}
        onOpenWizard={onOpenWizard}
      />
      <div className={styles.editor}>
        {draft.isOvertaken && (
          <p className={styles.overtaken}>
            This file was changed elsewhere while you were typing. Saving keeps your text.
            <Button variant="quiet" onClick={draft.revert}>
              Take the other text
            </Button>
          </p>
        )}
        <CodeEditor
          key={draft.key}
          ref={code}
          value={draft.text}
          language="glsl"
          ariaLabel={`${asset.name} source`}
          errorLine={result?.problems.find(({ line }) => line !== undefined)?.line}
          onChange={draft.change}
          onSave={save}
        />
        {result && (
          <ProblemsStrip
            result={result}
            shader={settled}
            onGoToLine={(line) => code.current?.goToLine(line)}
          />
        )}
      </div>
      {!isVertexShader(settled) && (
        <ShaderSidePanel
          shader={settled}
          hasBrief={draft.text.includes(aiBriefStartMarker)}
          onShowHeader={() => setReference('header')}
          onAddBrief={addBrief}
        />
      )}
      {reference && (
        <ShaderApiSheet
          shader={current() ?? settled}
          firstView={reference}
          onClose={() => setReference(null)}
        />
      )}
    </EditorWindow>
  );
}

/**
 * Failure is asked first, so a result that is not ok shows as an error whether or not it was
 * compiled. One that is ok but was not compiled stays neutral, not good.
 */
function CheckPill({ result }: { readonly result: ShaderCheckResult | null }) {
  if (!result) return <StatusPill>Checking…</StatusPill>;
  const tone = !result.ok ? 'error' : result.compiled ? 'good' : 'neutral';
  return (
    <StatusPill role="status" tone={tone}>
      {result.label}
    </StatusPill>
  );
}

function placeText(shader: EditedShader): string {
  // Answered before the placement is looked up, so a vertex shader shows no pass and no note about
  // a missing reference.
  if (isVertexShader(shader)) return 'Vertex shader';
  const { attach, orphan } = shader.entry;
  const { place } = SHADER_PLACEMENTS[attach];
  return orphan ? `${place} · not referenced by any pass` : place;
}

/** A brief names the files that the shader reads, so it is written anew when they change. */
function useFreshBrief(
  key: string,
  shader: EditedShader | undefined,
  placeBrief: () => void,
): void {
  const signature = shader ? aiBriefSignature(shader) : '';
  // Starts with the values of the first drawing, so opening a file whose text already has a brief
  // does not rewrite it.
  const seen = useRef({ key, signature });
  // Sees the newest shader and placeBrief without making the effect depend on them, as both change
  // with typing. A text without the marker is left alone, so a brief that the author deleted does
  // not return.
  const refresh = useEffectEvent(() => {
    if (shader?.text.includes(aiBriefStartMarker)) placeBrief();
  });
  useEffect(() => {
    const before = seen.current;
    // Noted before the comparison acts, so each change is weighed against the one just before it.
    seen.current = { key, signature };
    // With the key unchanged, a new signature means that the wiring of the open file changed. When
    // the key changes too, another draft was opened, and its differing signature is no reason to
    // rewrite its brief.
    if (before.key === key && before.signature !== signature) refresh();
  }, [key, signature]);
}
