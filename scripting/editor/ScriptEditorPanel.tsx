/*
 * Shows the project's scripts as tabs above one code editor, with a status line below. The draft
 * from useScriptDraft is the shared state: its text goes into the editor, typing comes back
 * through change, and save passes it on to the project. Problems are worked out from a deferred
 * copy of that text and feed both the marked line and the status. Open requests arrive through a
 * store: the draft picks the script, and an effect here then moves the focus.
 */
import {
  type RefObject,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
} from 'react';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { Button } from '../../ui/controls/Button';
import { EmptyState } from '../../ui/controls/EmptyState';
import { Tabs } from '../../ui/controls/Tabs';
import { CheckIcon, FileIcon } from '../../ui/modal/dialogIcons';
import { CodeEditor, type CodeEditorHandle } from '../../workbench/code-editor/CodeEditor';
import { scriptLanguageOf } from '../lua/luaSource';
import { useScriptProblems } from '../lua/views/useScriptProblems';
import styles from './ScriptEditorPanel.module.css';
import { ScriptStatus } from './ScriptStatus';
import { useScriptEditorRequest } from './scriptEditorRequest';
import { type ScriptDraft, useScriptDraft } from './useScriptDraft';

/** Edits the project's Lua scripts; only its own Save writes them back. */
export function ScriptEditorPanel() {
  const assets = useProjectStore(({ project }) => project?.assets);
  // Stays undefined without a project, which tells that case from a project without scripts, where
  // it is an empty list. The two get different messages below.
  const scripts = useMemo(() => assets?.filter(({ type }) => type === 'script'), [assets]);
  // Hooks must run on every render, so this one comes before the early returns and gets an empty
  // list while there is no project.
  const draft = useScriptDraft(scripts ?? []);
  const codeRef = useRef<CodeEditorHandle>(null);
  const openRequest = useScriptEditorRequest((store) => store.openRequest);
  // Whoever asks for a script is about to write in it.
  const takeFocus = useEffectEvent(() => {
    const { requestedAssetId, requestedLine } = useScriptEditorRequest.getState();
    // The requested script may not be the open one, for instance when the user refused to leave
    // unsaved text. A line number meant for another file would then mislead, so the editor just
    // takes the focus.
    if (requestedLine && draft.file?.id === requestedAssetId) {
      codeRef.current?.goToLine(requestedLine);
    } else codeRef.current?.focus();
  });
  // Depends on the counter rather than on the id, so a second request for the same script takes
  // the focus again. At 0 nobody has asked, and mounting the panel leaves the focus where it was.
  useEffect(() => {
    if (openRequest > 0) takeFocus();
  }, [openRequest]);

  if (!scripts) return <EmptyState title="Open a project to edit its scripts." />;
  if (!draft.file) {
    return (
      <EmptyState
        title="This package has no editable code."
        hint={
          <>
            Lua scripts (<code>.lua</code>) appear here once imported. Shader files open in their
            own workspace from Code or Files.
          </>
        }
      />
    );
  }
  // A new draft.key mounts a fresh editor, so undo steps of one script cannot be applied to
  // another.
  return (
    <OpenScript
      key={draft.key}
      scripts={scripts}
      script={draft.file}
      draft={draft}
      codeRef={codeRef}
    />
  );
}

interface OpenScriptProps {
  readonly scripts: readonly ProjectAsset[];
  readonly script: ProjectAsset;
  readonly draft: ScriptDraft;
}

/**
 * The ref belongs to the parent, whose effect needs the editor's handle, and so it outlasts the
 * remounts that the key causes.
 */
function OpenScript(
  props: OpenScriptProps & { readonly codeRef: RefObject<CodeEditorHandle | null> },
) {
  const { scripts, script, draft, codeRef } = props;
  const { text, isDirty, change, save } = draft;
  const language = scriptLanguageOf(script.name);
  const manifest = useProjectStore(({ project }) => project?.manifest);
  // Checks may lag behind the typing, never hold it up.
  const checkedText = useDeferredValue(text);
  // Other languages pass undefined in place of a text, as these checks are for Lua.
  const problems = useScriptProblems(language === 'lua' ? checkedText : undefined, manifest);
  // The list may also hold milder problems, but just the first error marks a line in the editor.
  const firstError = problems.find(({ severity }) => severity === 'error');

  return (
    <div className={styles.panel}>
      <ScriptTabs scripts={scripts} script={script} draft={draft} />
      <CodeEditor
        ref={codeRef}
        value={text}
        language={language}
        ariaLabel={`${script.name} source`}
        errorLine={firstError?.line}
        onChange={change}
        onSave={save}
      />
      <ScriptStatus
        language={language}
        text={text}
        problems={problems}
        isDirty={isDirty}
        isOvertaken={draft.isOvertaken}
      />
    </div>
  );
}

/**
 * There is one draft at a time, so the dot can stand only at the open script. The 'Saved' label
 * implies that nothing is dirty, and so it appears on a disabled button for as long as the mark
 * lasts.
 */
function ScriptTabs({ scripts, script, draft }: OpenScriptProps) {
  const { isDirty, isJustSaved, choose, revert, save } = draft;
  return (
    <header className={styles.header}>
      <FileIcon />
      <Tabs
        aria-label="Scripts"
        value={script.id}
        onChange={choose}
        items={scripts.map(({ id, name }) => ({
          value: id,
          label: (
            <>
              {name}
              {isDirty && id === script.id && <span className={styles.dot}> ●</span>}
            </>
          ),
        }))}
        className={styles.tabs}
      />
      <Button title="Discard changes" disabled={!isDirty} onClick={revert}>
        Revert
      </Button>
      <Button
        variant="primary"
        title="Save to the project (Cmd/Ctrl+S)"
        disabled={!isDirty}
        icon={isJustSaved && <CheckIcon />}
        onClick={save}
      >
        {isJustSaved ? 'Saved' : 'Save'}
      </Button>
    </header>
  );
}
