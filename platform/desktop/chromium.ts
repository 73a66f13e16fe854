import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { createInterface } from 'node:readline';
import type { Readable, Writable } from 'node:stream';
import { asObject } from '../../base/json';
import { parseJson } from '../../base/parseJson';
import { findProgram, hasDisplay, systemPrograms } from '../../scripts/systemPrograms.mjs';
import { DevToolsPipe } from './devToolsPipe';
import { startServer } from './loopbackServer';
import { systemFolder } from './systemFolders';

export interface Chromium {
  readonly devTools: DevToolsPipe;
  readonly process: ChildProcess;
}

/** A busy machine takes long; a display that never answers takes for ever. */
const startLimitMs = 60_000;

const profile = join(systemFolder('userData'), 'browser');

let running: Promise<Chromium> | null = null;

export const isHeadless = process.argv.includes('--headless') || !hasDisplay;

/** Gives the browser, started with a window on `firstPage` when it does not run yet. */
export function startChromium(firstPage: string, width: number, height: number): Promise<Chromium> {
  running ??= launch(firstPage, width, height).catch((error: unknown) => {
    running = null;
    throw error;
  });
  return running;
}

export function isChromiumRunning(): boolean {
  return running !== null;
}

/** A second app window: a browser that already runs takes the request over. */
export async function openAppWindow(page: string, width: number, height: number): Promise<void> {
  const windowOptions = [`--app=${page}`, `--window-size=${width},${height}`];
  spawn(executable(), [...(await commonSwitches()), ...windowOptions], { stdio: 'ignore' });
}

async function launch(firstPage: string, width: number, height: number): Promise<Chromium> {
  const options = [
    ...(await commonSwitches()),
    '--remote-debugging-pipe',
    `--window-size=${width},${height}`,
    // Around any other window the browser builds an address bar, which takes as long as the page.
    `--app=${firstPage}`,
    ...(isHeadless ? ['--headless=new'] : []),
  ];
  const path = executable();
  declineToSavePasswords();
  const browser = spawn(path, options, { stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'] });
  const ending = listenTo(browser);
  process.once('exit', () => browser.kill('SIGKILL'));
  const [, , , output, input] = browser.stdio;
  const devTools = new DevToolsPipe(output as Writable, input as Readable);
  const limit = setTimeout(() => browser.kill('SIGKILL'), startLimitMs);
  try {
    await devTools.send('Browser.getVersion');
  } catch {
    throw new Error(`The browser ${path} could not be started: ${await ending}`);
  } finally {
    clearTimeout(limit);
  }
  browser.once('exit', () => {
    running = null;
  });
  return { devTools, process: browser };
}

/** The browser has no switch for this, only a preference, which it reads as it starts. */
function declineToSavePasswords(): void {
  const file = join(profile, 'Default', 'Preferences');
  // Missing or damaged ones count as none, as they do for the browser.
  const preferences = existsSync(file) ? asObject(parseJson(readFileSync(file, 'utf8'))) : {};
  if (preferences.credentials_enable_service === false) return;
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, JSON.stringify({ ...preferences, credentials_enable_service: false }));
}

/**
 * Gives what the browser said last, once it has ended. It reports every system service it misses: while
 * it runs, only its address matters to others.
 */
function listenTo(browser: ChildProcess): Promise<string> {
  const lines: string[] = [];
  createInterface(browser.stderr as Readable).on('line', (line) => {
    if (line.startsWith('DevTools listening')) console.error(line);
    else if (lines.length < 100) lines.push(line);
  });
  return new Promise((resolve) => {
    browser.once('error', (error) => resolve(error.message));
    browser.once('close', (code, signal) =>
      resolve(lastWords(lines) || `it ended with ${signal ?? code}.`),
    );
  });
}

/** Lines of its log begin with process and thread. Only its first one knows why the browser ended. */
function lastWords(lines: readonly string[]): string {
  const speakers = lines.map((line) => /^\[(\d+):\1:.*?\] */.exec(line));
  const first = speakers.find((speaker) => speaker)?.[1];
  return lines
    .flatMap((line, i) => (speakers[i]?.[1] === first ? line.slice(speakers[i]?.[0].length) : []))
    .slice(-2)
    .join(' ');
}

/** Ends the browser, giving it a moment to write its profile. */
export async function stopChromium(): Promise<void> {
  const closed = running?.then(async ({ devTools, process: browser }) => {
    const ended = new Promise((resolve) => browser.once('exit', resolve));
    devTools.send('Browser.close').catch(() => undefined);
    await ended;
  });
  if (!closed) return;
  // What still runs then is killed as this program exits.
  const limit = new Promise((resolve) => setTimeout(resolve, 3000));
  await Promise.race([closed.catch(() => undefined), limit]);
}

function executable(): string {
  const path = findProgram('chromium');
  if (!path) throw new Error(`Chromium is missing. ${systemPrograms.chromium?.help}`);
  return path;
}

async function commonSwitches(): Promise<string[]> {
  mkdirSync(profile, { recursive: true });
  const port = await startServer();
  return [
    `--user-data-dir=${profile}`,
    // Gives the page one lasting address, so that its local storage outlives the server's port.
    `--host-resolver-rules=MAP *.localhost:80 127.0.0.1:${port}`,
    // The browser would warn of the rule above in a bar over the page.
    '--test-type',
    '--no-first-run',
    '--no-default-browser-check',
    '--disable-background-timer-throttling',
    '--disable-backgrounding-occluded-windows',
    '--disable-renderer-backgrounding',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    '--disable-features=Translate,MediaRouter',
    '--password-store=basic',
    '--autoplay-policy=no-user-gesture-required',
    '--enable-unsafe-swiftshader',
    ...(isHeadless ? ['--use-angle=swiftshader', '--disable-dev-shm-usage'] : []),
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ...passedOnSwitches(),
  ];
}

/** Like the real shell, hands the browser the switches of the command line. */
function passedOnSwitches(): string[] {
  const own = ['--headless', '--scripted', '--user-data-dir'];
  return process.argv
    .slice(2)
    .filter((option) => option.startsWith('--') && !own.some((name) => option.startsWith(name)));
}
