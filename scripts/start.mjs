/** `npm start`: installs what is missing, builds, and opens the editor. `-- --dev` serves the sources. */
import { buildAllButPage, buildProgram } from './build.mjs';
import { findDesktopShell } from './desktopShell.mjs';
import { offerLocalConsole } from './localConsole.mjs';
import { callOpenEditor, spawnEditor } from './openEditor.mjs';
import { prepareMachine } from './prepare.mjs';
import { endAfter, projectFolder, step } from './steps.mjs';
import { hasDisplay } from './systemPrograms.mjs';

/**
 * Read in two places: it chooses what is built and whether the editor gets KELVRA_USE_DIST. The
 * flag itself stays here; `npm start -- --dev a` passes on only `a`.
 */
const isDevelopment = process.argv.includes('--dev');
const passedOn = process.argv.slice(2).filter((option) => option !== '--dev');

try {
  // Comes before the slow work: once callOpenEditor reports success, this process ends and nothing
  // is prepared or built.
  if (await callOpenEditor(passedOn)) process.exit();
  await prepareMachine();
  await step('Building the program', isDevelopment ? buildAllButPage : buildProgram);
  if (isDevelopment) await serveSources();
  await offerLocalConsole();
  // The builder would run as long as the editor.
  await (await import('esbuild')).stop();
  await openEditor();
} catch (error) {
  // The explicit exit matters in development, where a listening server would otherwise keep the
  // failed start alive.
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
}

/**
 * The server lives in this process and ends with it. Vite is imported here because a static import
 * would be resolved before prepareMachine had run.
 */
async function serveSources() {
  const { createServer } = await import('vite');
  const server = await createServer({ root: projectFolder, logLevel: 'warn' });
  await server.listen();
}

async function openEditor() {
  const shell = await findDesktopShell();
  if (!hasDisplay) {
    console.log('There is no display: the editor runs without a window. Ctrl+C ends it.');
  } else if (shell) {
    console.log('Opening the editor in the desktop shell.');
  } else {
    console.log(
      'The desktop shell is not there: opening the editor in the installed Chromium. F10 opens its menu.',
    );
  }
  const editor = spawnEditor(shell, passedOn, {
    env: { ...process.env, ...(isDevelopment ? {} : { KELVRA_USE_DIST: '1' }) },
    // By the channel it notices our end, whatever that was.
    stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
  });
  endAfter(editor, () => editor.kill());
  editor.once('error', (error) => {
    console.error(`The editor could not be opened: ${error.message}`);
    process.exit(1);
  });
  // The code is null when a signal ended the editor, which counts as failure 1. Leaving here also
  // ends the development server.
  editor.once('exit', (code) => process.exit(code ?? 1));
}
