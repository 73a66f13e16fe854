/**
 * Starts the built program without a display, for tests that go through all of it:
 *
 *   const studio = await launchStudio();            // own user-data folder, removed at the end
 *   await studio.page.getByRole('button', { name: 'Save' }).click();   // a playwright Page
 *   studio.answer('showSaveDialog', { canceled: false, filePath });    // before what asks for it
 *   studio.chooseMenuItem('Undo');
 *   expect(studio.reports).toContainEqual(…);       // dialogs shown, files and addresses opened
 *   await studio.logged('[Main] …');                // waits for a line in the host's log
 *   await noticed(studio.page, 'Project saved');    // waits for a notice that may be gone by now
 *   await studio.close();
 *
 * `npm test` builds first; when running one test by hand, run `node scripts/build.mjs` before it.
 * A dialog without a queued answer is drawn over the page, where a test can click it: role "dialog".
 * The page's own `window.confirm` questions are declined, unless `answer('confirm', true)` came first.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { WebSocket } from 'ws';
import type { DesktopAction, ScriptMessage, ScriptReport } from '../platform/desktop/script';
import { keepNotices } from './notices';

/** A busy machine without a graphics card takes many times as long as a quiet one. */
const patienceMs = 240_000;

export interface LaunchOptions {
  readonly env?: Readonly<Record<string, string>>;
  /** Switches for the browser, such as "--use-fake-device-for-media-stream". */
  readonly switches?: readonly string[];
  /** Answers to what is asked before a test can reach the page. */
  readonly answers?: Partial<Record<DesktopAction, unknown>>;
  /** A folder to keep after the run, for tests that start the program twice. */
  readonly userData?: string;
}

export async function launchStudio(options: LaunchOptions = {}): Promise<Studio> {
  const userData = options.userData ?? mkdtempSync(join(tmpdir(), 'kelvra-e2e-'));
  const host = spawn(
    process.execPath,
    [
      'dist-host/standin/main.js',
      '--headless',
      '--scripted',
      '--remote-debugging-port=0',
      `--user-data-dir=${userData}`,
      ...(options.switches ?? []),
    ],
    {
      env: {
        ...process.env,
        KELVRA_USE_DIST: '1',
        KELVRA_DEBUG_CONSOLE: '1',
        // Any free one: an open editor holds the usual port.
        KELVRA_PREVIEW_PORT: '0',
        ...options.env,
      },
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    },
  );
  const studio = new Studio(host, userData, options.userData === undefined);
  for (const [action, result] of Object.entries(options.answers ?? {})) {
    studio.answer(action as DesktopAction, result);
  }
  try {
    await studio.connect();
    return studio;
  } catch (error) {
    await studio.close();
    throw new Error(`The program did not start:\n${studio.log}`, { cause: error });
  }
}

export class Studio {
  /** Everything the host has written; with the page's console as "[renderer:…]" lines. */
  log = '';
  /** What the host asked of its author or the system, oldest first. */
  readonly reports: ScriptReport[] = [];
  /** Settles when the program has ended. */
  readonly ended: Promise<number | null>;

  private browser: Browser | null = null;
  private mainPage: Page | null = null;

  constructor(
    private readonly host: ChildProcess,
    readonly userData: string,
    private readonly isTemporary: boolean,
  ) {
    this.ended = new Promise((resolve) => host.once('exit', resolve));
    for (const output of [host.stdout, host.stderr]) {
      output?.setEncoding('utf8').on('data', (text: string) => {
        this.log += text;
      });
    }
    host.on('message', (report: ScriptReport) => this.reports.push(report));
  }

  /** The main window's page. */
  get page(): Page {
    if (!this.mainPage) throw new Error('The program has no main window.');
    return this.mainPage;
  }

  /** Connects to the main window; needed again only after its page has crashed. */
  async connect(): Promise<void> {
    const address = await this.logged(/DevTools listening on (ws:\S+)/);
    this.mainPage = await waitUntil('the main window', async () => {
      await this.browser?.close();
      this.browser = await chromium.connectOverCDP(address[1] ?? '');
      // A driver that met the page while it was crashed never hears of the page again.
      return this.findPage((url) => url.searchParams.get('view') !== 'preview', 5000).catch(
        () => null,
      );
    });
  }

  /** Waits for the window whose address has this `view`, such as "preview". */
  findWindow(view: string): Promise<Page> {
    return this.findPage((url) => url.searchParams.get('view') === view);
  }

  /** Queues the answer to the next dialog or system request of this kind. */
  answer(action: DesktopAction, result: unknown): void {
    this.send({ kind: 'answer', action, result });
  }

  chooseMenuItem(label: string): void {
    this.send({ kind: 'menu', label });
  }

  /** Asks the program to quit, as its menu does: unsaved changes may hold it. */
  requestQuit(): void {
    this.send({ kind: 'quit' });
  }

  async logged(text: string | RegExp): Promise<RegExpExecArray | [string]> {
    const find = () =>
      typeof text === 'string'
        ? this.log.includes(text) && ([text] as [string])
        : text.exec(this.log);
    return waitUntil(`the log line ${text}`, async () => {
      const found = find();
      if (!found && this.host.exitCode !== null) throw new Error('The program has ended.');
      return found || null;
    });
  }

  /**
   * Runs a function in the main page with no test driver attached, for benchmarks: the driver gets a
   * copy of every byte that a page's sockets carry. `connect` brings it back.
   */
  async measureInPage<Argument>(
    work: (argument: Argument) => number | Promise<number>,
    argument: Argument,
  ): Promise<number> {
    await this.browser?.close();
    const [, host] = /DevTools listening on ws:\/\/([^/]+)/.exec(this.log) ?? [];
    const list = await fetch(`http://${host}/json/list`);
    const targets = (await list.json()) as { url: string; webSocketDebuggerUrl: string }[];
    const target = targets.find(({ url }) => url.endsWith('/index.html'));
    const devTools = new WebSocket(target?.webSocketDebuggerUrl ?? '');
    const expression = `(${work})(${JSON.stringify(argument)})`;
    const params = { expression, awaitPromise: true, returnByValue: true };
    devTools.once('open', () =>
      devTools.send(JSON.stringify({ id: 1, method: 'Runtime.evaluate', params })),
    );
    const reply = await new Promise<string>((resolve, reject) => {
      devTools.once('message', (data) => resolve(String(data)));
      devTools.once('error', reject);
    });
    devTools.close();
    const { result, exceptionDetails } = JSON.parse(reply).result;
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description);
    return result.value;
  }

  /** Ends the program at once, whatever is unsaved. */
  async close(): Promise<void> {
    await this.browser?.close().catch(() => undefined);
    this.host.kill('SIGTERM');
    await this.ended;
    if (this.isTemporary) rmSync(this.userData, { recursive: true, force: true, maxRetries: 5 });
  }

  private send(message: ScriptMessage): void {
    this.host.send(message);
  }

  private async findPage(isWanted: (url: URL) => boolean, limitMs = patienceMs): Promise<Page> {
    const look = async () => {
      const pages = this.browser?.contexts().flatMap((context) => context.pages()) ?? [];
      const found = pages.find((candidate) => {
        const url = new URL(candidate.url());
        return url.pathname === '/index.html' && isWanted(url);
      });
      return found ?? null;
    };
    const page = await waitUntil('a window', look, limitMs);
    // With a listener in place, the host and not the test driver answers what the page asks.
    page.on('dialog', () => undefined);
    page.setDefaultTimeout(patienceMs);
    await page.waitForLoadState();
    await keepNotices(page);
    return page;
  }
}

/** Repeats a look until it finds something. */
export async function waitUntil<Found>(
  what: string,
  look: () => Promise<Found | null>,
  limitMs = patienceMs,
): Promise<Found> {
  const end = Date.now() + limitMs;
  for (;;) {
    const found = await look();
    if (found !== null) return found;
    if (Date.now() > end) throw new Error(`Waited in vain for ${what}.`);
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
}
