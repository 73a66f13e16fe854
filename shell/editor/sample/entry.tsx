/*
 * Starts the editor shell on a page of its own with a generated project and callbacks that only
 * write to the console. The query picks the number of layers and which editor is shown. The
 * project is loaded into the store before the first render, so the editor starts with content.
 */
import '../../../ui/theme/theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { useProjectStore } from '../../../document/store/projectStore';
import { attachLivePreview } from '../../../preview/attachLivePreview';
import { ToastStack } from '../../../ui/notices/ToastStack';
import { useShellUi } from '../../../workbench/shellUi';
import { useDocumentTheme } from '../../../workbench/useDocumentTheme';
import { DropOverlay } from '../DropOverlay';
import { StudioShell } from '../StudioShell';
import { sampleProject } from './sampleProject';

/** The editor by itself, for work on its looks: /shell/editor/sample/ on the development server. */
function Sample() {
  useDocumentTheme();
  return (
    <>
      <StudioShell
        onBack={log('back')}
        onSave={log('save')}
        onSaveMenu={log('save menu')}
        onExport={log('export')}
        onAddLayer={log('add a layer')}
        buildPreviewPackage={() => Promise.reject(new Error('The sample has no package.'))}
      />
      <DropOverlay onFiles={log('files')} />
      <ToastStack />
    </>
  );
}

/**
 * Returns a handler that prints its name and whatever arguments it was called with.
 */
function log(what: string) {
  return (...details: unknown[]) => console.log(what, ...details);
}

const query = new URLSearchParams(location.search);
/**
 * Four when the parameter is absent. Text that isn't a number becomes NaN, which sampleProject
 * turns into no extra stickers.
 */
const layerCount = Number(query.get('layers') ?? 4);
/** "?ui=classic" shows the same filter in the classic editor. */
const Editor =
  query.get('ui') === 'classic'
    ? (await import('../../classic/ClassicEditor')).ClassicEditor
    : Sample;
useProjectStore.getState().loadProject(await sampleProject(layerCount));
// Puts the stores and the preview hook-up on window, so they can be used from the browser console.
Object.assign(window, { useProjectStore, useShellUi, attachLivePreview });

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root element.');
createRoot(root).render(
  <StrictMode>
    <Editor />
  </StrictMode>,
);
