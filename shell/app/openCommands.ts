/*
 * Carries out the commands that open, start or reveal a project, and tells through toasts how they
 * ended. `createNewFilter` and `openTemplate` ask before work is discarded and hand the consent on
 * to the call that replaces the project. Whichever way a project was opened, the layers tab comes
 * forward only after that succeeded. Without a desktop host, opening or revealing a file ends in a
 * notice.
 */
import { fileFailure } from '../../base/fileFailure';
import { messageOf } from '../../base/messageOf';
import { pluralize } from '../../base/pluralize';
import { hostBridge } from '../../bridge/hostBridge';
import { saveUnderWay } from '../../document/session/saveUnderWay';
import type { TemplateEntry } from '../../import/templates/templateCatalogue';
import { toast } from '../../ui/notices/toast';
import { markChecklistStep } from '../../workbench/firstFilterChecklist';
import { useShellUi } from '../../workbench/shellUi';
import { EmptyProjectFile, openProjectFile } from '../session/openProjectFile';
import { askToDiscard, replaceProject, startProject } from '../session/replaceProject';
import { projectFileFilter } from '../session/saveProject';
import { templateProject } from '../session/templateProject';
import { seedStartingPoint } from './seedStartingPoint';

/** Where work on a filter begins, whatever showed in the one before. */
const showLayers = () => useShellUi.getState().setTab('layers');

export async function openProjectFromPath(path: string, content?: Uint8Array): Promise<void> {
  if (needsDesktopToOpen()) return;
  toast.clearErrors();
  try {
    // A false result is not an error: no project was opened, so the tab stays where it was.
    if (await openProjectFile(path, { content })) showLayers();
  } catch (error) {
    reportOpenFailure(error);
  }
}

export async function openProjectFromDisk(): Promise<void> {
  const host = hostBridge();
  // The host is checked first, so nobody in a browser is asked to give up work for a file that
  // cannot be opened anyway.
  if (needsDesktopToOpen() || !askToDiscard('Open a project from disk?')) return;
  try {
    // A save under way may be writing the very file that is chosen.
    await saveUnderWay();
    const file = await host?.openFile([projectFileFilter]);
    // Passes on the bytes that came with the choice. `openProjectFromPath` reports its own
    // failures, so the `catch` below serves the waiting and the file dialog.
    if (file) await openProjectFromPath(file.filePath, file.data);
  } catch (error) {
    reportOpenFailure(error);
  }
}

export function reportOpenFailure(error: unknown): void {
  const isEmpty = error instanceof EmptyProjectFile;
  toast.error(
    isEmpty ? 'That project could not be read' : 'That project could not be opened',
    fileFailure(error),
  );
}

/**
 * Shows the notice itself: after true the caller only has to return.
 */
function needsDesktopToOpen(): boolean {
  if (hostBridge()) return false;
  toast.error(
    'Studio needs the desktop app to open a file',
    'Run the desktop app rather than the browser build.',
  );
  return true;
}

export async function createNewFilter(name: string, startingPoint: string): Promise<void> {
  const consent = askToDiscard('Start a new filter?');
  if (!consent) return;
  toast.clearErrors();
  // If no project was started, neither the tab changes nor is a starting point put in.
  if (!(await startProject(consent, name))) return;
  showLayers();
  await seedStartingPoint(startingPoint);
}

export async function openTemplate(template: TemplateEntry, name?: string): Promise<void> {
  const consent = askToDiscard(`Open the template “${template.name}”?`);
  if (!consent) return;
  toast.clearErrors();
  try {
    // Both are filled inside the callback, because `replaceProject` only tells whether the project
    // opened. They are read after that check.
    let fileCount = 0;
    let injected: readonly string[] = [];
    const isOpen = await replaceProject(consent, async () => {
      const loaded = await templateProject(template, name);
      fileCount = loaded.project.assets.length;
      injected = loaded.injected;
      return loaded.project;
    });
    if (!isOpen) return;
    showLayers();
    if (injected.length > 0) {
      toast.info(
        `Repaired ${pluralize(injected.length, 'undeclared asset')}`,
        `Added to the manifest on open: ${injected.join(', ')}`,
      );
    }
    markChecklistStep('openedTemplate');
    toast.success(
      `Opened “${template.name}”`,
      `${pluralize(fileCount, 'file')} from ${template.path}. Save it to make it yours.`,
    );
  } catch (error) {
    toast.error(`“${template.name}” could not be opened`, messageOf(error));
  }
}

export async function revealProjectFile(path: string): Promise<void> {
  const host = hostBridge();
  if (!host) {
    toast.error('Studio needs the desktop app to do that', 'A browser cannot open Finder.');
  } else if (!(await host.revealItem(path))) {
    toast.error('That file could not be revealed', path);
  }
}

/**
 * A prompt of 200 characters is cut to its first 80 in the notice, and a shorter one appears
 * whole.
 */
const shownPromptLength = 80;

export function askAiPlaceholder(prompt: string): void {
  toast.info('Kelvra AI is not connected yet', prompt.slice(0, shownPromptLength));
}
