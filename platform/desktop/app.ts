import { spawnSync } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { constants } from 'node:os';
import { join } from 'node:path';
import type * as Electron from 'electron';
import { BrowserWindow, windowEvents } from './browserWindow';
import { stopChromium } from './chromium';
import { listenForSecondInstance, startServer } from './loopbackServer';
import { programFolder, programName, programVersion, systemFolder } from './systemFolders';

type Members = Pick<
  Electron.App,
  | 'exit'
  | 'getAppPath'
  | 'getName'
  | 'getPath'
  | 'getVersion'
  | 'isPackaged'
  | 'isReady'
  | 'quit'
  | 'requestSingleInstanceLock'
  | 'setAppUserModelId'
  | 'whenReady'
>;

const lockFile = join(systemFolder('userData'), 'running.json');

/** Asks the copy that holds the lock to come forward; fails when it has long ended. */
const callFirstCopy = `
  const { readFileSync } = require('node:fs');
  const call = async (tries) => {
    const { pid, port, token } = JSON.parse(readFileSync(process.argv[1], 'utf8'));
    process.kill(pid, 0);
    // It has just begun, and its server is still to come.
    if (!port && tries > 0) return setTimeout(() => call(tries - 1).catch(fail), 200);
    const url = 'http://127.0.0.1:' + port + '/second-instance';
    const signal = AbortSignal.timeout(3000);
    const answer = await fetch(url, { method: 'POST', headers: { authorization: token }, signal });
    process.exit(answer.ok ? 0 : 1);
  };
  const fail = () => process.exit(1);
  call(10).catch(fail);`;

class App extends EventEmitter implements Members {
  readonly isPackaged = false;
  readonly name = programName;
  /** Only macOS has one, and there only for a program of its own. */
  readonly dock = undefined;
  private ready = false;
  private isQuitting = false;
  private isEnding = false;
  private hasLock = false;
  private readonly whenStarted: Promise<void>;

  constructor() {
    super();
    this.whenStarted = new Promise((resolve) => setImmediate(resolve)).then(() => {
      this.ready = true;
      this.emit('ready');
    });
    windowEvents.on('all-closed', () => {
      if (this.isQuitting) this.finishQuit();
      else if (!this.emit('window-all-closed')) this.quit();
    });
    windowEvents.on('no-browser', (error: Error) => {
      console.error(error.message);
      this.exit(1);
    });
    // Listened to for good: a second one would kill the program while it tidies up.
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP', 'SIGQUIT'] as const) {
      process.on(signal, () => this.exit(128 + constants.signals[signal]));
    }
  }

  isReady(): boolean {
    return this.ready;
  }

  whenReady(): Promise<void> {
    return this.whenStarted;
  }

  getName(): string {
    return programName;
  }

  getVersion(): string {
    return programVersion;
  }

  getAppPath(): string {
    return programFolder;
  }

  getPath(name: string): string {
    return systemFolder(name);
  }

  setAppUserModelId(): void {}

  setActivationPolicy(): void {}

  requestSingleInstanceLock(): boolean {
    const folder = systemFolder('userData');
    try {
      mkdirSync(folder, { recursive: true });
      this.hasLock = takeLock() || (!isFirstCopyAwake() && takeLock());
    } catch (error) {
      console.error(`The data folder ${folder} can’t be written to: ${(error as Error).message}`);
      process.exit(1);
    }
    if (!this.hasLock) return false;
    const token = listenForSecondInstance(() => this.emit('second-instance', {}, [], ''));
    startServer()
      .then((port) => {
        const note = JSON.stringify({ pid: process.pid, port, token });
        // Over the shorter one, as a new start may read it at any moment.
        if (this.hasLock) writeFileSync(lockFile, note, { flag: 'r+' });
      })
      .catch((error: unknown) => console.error('[desktop] no loopback server:', error));
    return true;
  }

  /** Asks every window to close; one that refuses keeps the program running. */
  quit(): void {
    if (this.isQuitting) return;
    let isPrevented = false;
    const event = {
      preventDefault: () => {
        isPrevented = true;
      },
    };
    this.emit('before-quit', event);
    if (isPrevented) return;
    this.isQuitting = true;
    for (const window of BrowserWindow.getAllWindows()) {
      window.close();
      if (!window.isDestroyed()) {
        this.isQuitting = false;
        return;
      }
    }
    this.finishQuit();
  }

  exit(code = 0): void {
    if (this.isEnding) return;
    this.isEnding = true;
    if (this.hasLock) rmSync(lockFile, { force: true });
    this.hasLock = false;
    // What they were still loading then fails unheard.
    for (const window of BrowserWindow.getAllWindows()) window.destroy();
    // What was answered on the way out still leaves in this round.
    stopChromium().finally(() => setImmediate(() => process.exit(code)));
  }

  private finishQuit(): void {
    if (!this.ready) {
      this.exit();
      return;
    }
    if (!this.isQuitting) return;
    this.isQuitting = false;
    this.emit('will-quit', { preventDefault: () => undefined });
    this.emit('quit', {}, 0);
    this.exit();
  }
}

/** False when there is one already. */
function takeLock(): boolean {
  try {
    writeFileSync(lockFile, JSON.stringify({ pid: process.pid }), { flag: 'wx', mode: 0o600 });
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
    // A full disk still takes an empty file.
    rmSync(lockFile, { force: true });
    throw error;
  }
}

/** Has the copy that holds the lock come forward; the lock of one that has ended is removed. */
function isFirstCopyAwake(): boolean {
  if (spawnSync(process.execPath, ['-e', callFirstCopy, lockFile]).status === 0) return true;
  rmSync(lockFile, { force: true });
  return false;
}

export const app = new App();
