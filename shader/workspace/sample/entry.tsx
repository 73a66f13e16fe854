/*
 * Sets up a sample project with one shader made from a starter, then renders the whole workspace
 * or the bare editor, depending on the query. The steps run in order as the module loads: the
 * project must exist before its manifest is read, and the shader must be stored before it can be
 * looked up. Two timing functions are put on the window, where a benchmark can call them.
 */
import '../../../ui/theme/theme.css';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { useProjectStore } from '../../../document/store/projectStore';
import { CodeEditor } from '../../../workbench/code-editor/CodeEditor';
import { draftFromStarter } from '../../draft/createShaderDraft';
import { writeShaderDraft } from '../../draft/writeShaderDraft';
import { findStarterShader } from '../../starters/starterShaders';
import { acquireValidationContext } from '../../validate/validationContext';
import { checkShaderDraft } from '../checkShader';
import { type EditedShader, findEditedShader, shippedShader } from '../editedShader';
import { ShaderWorkspace } from '../views/ShaderWorkspace';

/** The workspace with one shader, or with "?bare" its code editor alone, for benchmarks. */
const { createNewProject, updateContents } = useProjectStore.getState();
createNewProject('Sample');
const { manifest } = useProjectStore.getState().project!;
const written = writeShaderDraft(
  draftFromStarter(findStarterShader('t13')!, 'camera'),
  manifest,
  [],
);
updateContents({ manifest: written.manifest, assets: [written.asset] });
const shader = findEditedShader(useProjectStore.getState().project, written.asset.id)!;

/** A compiler remembers what it has seen, so every run has a text of its own. */
let runs = 0;
/**
 * The first run appends "const float run1 = 1.0;", the second run2, so no two sources on this page
 * are equal.
 */
function nextText(): EditedShader {
  runs += 1;
  return { ...shader, text: `${shader.text}\nconst float run${runs} = ${runs}.0;\n` };
}

function timeOf(work: () => void): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

/** Both in milliseconds. */
const shaderTimes = {
  check: () => {
    // Built before the clock starts, so that only the check is timed.
    const next = nextText();
    return timeOf(() => checkShaderDraft(next));
  },
  compile: () => {
    const { source } = shippedShader(nextText());
    // Acquired outside the timed part as well, since setting up a context would swamp the compile
    // time.
    const { gl } = acquireValidationContext();
    return timeOf(() => {
      const compiled = gl!.createShader(gl!.FRAGMENT_SHADER)!;
      gl!.shaderSource(compiled, source);
      gl!.compileShader(compiled);
      // A driver may compile in the background; asking for the status waits for the result, so the
      // time covers the whole compile.
      gl!.getShaderParameter(compiled, gl!.COMPILE_STATUS);
      // Warnings stand in the log of a shader that compiles, too.
      gl!.getShaderInfoLog(compiled);
      gl!.deleteShader(compiled);
    });
  },
};
export type ShaderTimes = typeof shaderTimes;
Object.assign(window, { shaderTimes });

function BareEditor() {
  const [text, setText] = useState(shader.text);
  return <CodeEditor value={text} language="glsl" ariaLabel="source" onChange={setText} />;
}

createRoot(document.getElementById('root')!).render(
  new URLSearchParams(location.search).has('bare') ? (
    <BareEditor />
  ) : (
    <ShaderWorkspace assetId={written.asset.id} onClose={() => undefined} />
  ),
);
