import { type ChildProcess, spawn } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import type { Readable, Writable } from 'node:stream';
import { findProgram, hasDisplay, systemPrograms } from '../../scripts/systemPrograms.mjs';
import { DevToolsPipe } from './devToolsPipe';
import { startServer } from './loopbackServer';
import { systemFolder } from './systemFolders';

export interface Chromium {
  readonly devTools: DevToolsPipe;
  readonly process: ChildProcess;
}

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
  const first = isHeadless ? ['--headless=new', firstPage] : [`--app=${firstPage}`];
  const options = [
    ...(await commonSwitches()),
    '--remote-debugging-pipe',
    `--window-size=${width},${height}`,
    ...first,
  ];
  const browser = spawn(executable(), options, {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
  });
  forwardDevToolsAddress(browser);
  await new Promise((resolve, reject) => browser.once('spawn', resolve).once('error', reject));
  browser.once('exit', () => {
    running = null;
  });
  process.once('exit', () => browser.kill('SIGKILL'));
  const [, , , output, input] = browser.stdio;
  return { devTools: new DevToolsPipe(output as Writable, input as Readable), process: browser };
}

/** The browser also reports every system service it misses: only its address matters to others. */
function forwardDevToolsAddress(browser: ChildProcess): void {
  if (!browser.stderr) return;
  createInterface(browser.stderr).on('line', (line) => {
    if (line.startsWith('DevTools listening')) console.error(line);
  });
}

/** Ends the browser, giving it a moment to write its profile. */
export async function stopChromium(): Promise<void> {
  const browser = await running?.catch(() => null);
  if (!browser) return;
  const ended = new Promise((resolve) => browser.process.once('exit', resolve));
  browser.devTools.send('Browser.close').catch(() => undefined);
  await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, 3000))]);
  browser.process.kill('SIGKILL');
}

function executable(): string {
  const path = findProgram('chromium');
  if (!path) throw new Error(`Chromium is missing. ${systemPrograms.chromium?.help}`);
  return path;
}

async function commonSwitches(): Promise<string[]> {
  const profile = join(systemFolder('userData'), 'browser');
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
  const own = ['--headless', '--user-data-dir'];
  return process.argv
    .slice(2)
    .filter((option) => option.startsWith('--') && !own.some((name) => option.startsWith(name)));
}
