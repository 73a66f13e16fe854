/*
 * Gives the program its windows as windows of one shared Chromium process, driven over a DevTools
 * pipe. A new window is at first only an entry in `windows`. Its first loadURL starts the browser,
 * or asks the running one for another window, recognises the new target by a blank page address
 * with the window's id, and attaches the web contents to it. A window ends through destroy, or
 * when the browser reports its target gone or exits; these ways meet in forget, which announces
 * the end of the last one on windowEvents.
 */
import { EventEmitter } from 'node:events';
import type * as Electron from 'electron';
import { toBrowserAddress } from './addresses';
import { isChromiumRunning, isHeadless, openAppWindow, startChromium } from './chromium';
import type { DevToolsPipe } from './devToolsPipe';
import { blankPath } from './loopbackServer';
import { WebContents } from './webContents';

type Members = Pick<
  Electron.BrowserWindow,
  | 'id'
  | 'close'
  | 'destroy'
  | 'focus'
  | 'getContentBounds'
  | 'getNativeWindowHandle'
  | 'getTitle'
  | 'isAlwaysOnTop'
  | 'isDestroyed'
  | 'isMinimized'
  | 'isVisible'
  | 'restore'
  | 'setAlwaysOnTop'
  | 'setDocumentEdited'
  | 'setVisibleOnAllWorkspaces'
  | 'show'
>;

const windows = new Set<BrowserWindow>();
/**
 * Pipes that already have their listeners, so that a browser is watched once however many windows
 * it opens, and a restarted one, with its new pipe, is watched again.
 */
const watched = new WeakSet<DevToolsPipe>();
let lastId = 0;
let focused: BrowserWindow | null = null;

/** Tells the application that a window opened, that the last one closed, or that there can be none. */
export const windowEvents = new EventEmitter();

/**
 * A window of the installed browser, opened with its first address. It is visible from the start;
 * "show" only brings it forward.
 */
export class BrowserWindow extends EventEmitter implements Members {
  readonly id: number;
  readonly webContents: WebContents;
  /**
   * The browser's id for this window's page. Empty until open has found it, which is how the other
   * methods tell whether there is a page to act on.
   */
  private target = '';
  private isPinned: boolean;
  private isShown: boolean;
  private isMinimised = false;
  private isFullScreen = false;
  private isGone = false;

  static getAllWindows(): BrowserWindow[] {
    return [...windows];
  }

  static getFocusedWindow(): BrowserWindow | null {
    return focused;
  }

  static fromWebContents(page: unknown): BrowserWindow | null {
    return [...windows].find((window) => window.webContents === page) ?? null;
  }

  constructor(private readonly options: Electron.BrowserWindowConstructorOptions = {}) {
    super();
    lastId += 1;
    this.id = lastId;
    this.isPinned = options.alwaysOnTop ?? false;
    this.isShown = options.show ?? true;
    const { preload, backgroundThrottling = true } = options.webPreferences ?? {};
    this.webContents = new WebContents(this.id, preload, backgroundThrottling);
    this.webContents.once('ready', () => this.emit('ready-to-show'));
    this.webContents.on('close-requested', () => this.close());
    // The browser isn't asked about focus: the window whose page last sent a message counts as the
    // focused one.
    this.webContents.on('window-message', () => {
      focused = this;
    });
    windows.add(this);
    windowEvents.emit('opened', this);
  }

  async loadURL(address: string): Promise<void> {
    // The window opens on a blank page, so that the web contents are attached before the real
    // address loads.
    if (!this.target) await this.open(address);
    await this.webContents.load(address);
  }

  /**
   * Listeners run synchronously and their verdict is read right after, so a preventDefault called
   * later has no effect. A caller recognises a refusal by isDestroyed() still being false.
   */
  close(): void {
    if (this.isGone) return;
    let isPrevented = false;
    this.emit('close', {
      preventDefault: () => {
        isPrevented = true;
      },
    });
    if (!isPrevented) this.destroy();
  }

  destroy(): void {
    if (this.isGone) return;
    // Sent before forget tears the web contents down, and not waited for: the window counts as
    // gone at once, whatever the browser answers.
    this.webContents.closeTarget().catch(() => undefined);
    this.forget();
  }

  show(): void {
    this.isShown = true;
    this.focus();
  }

  focus(): void {
    focused = this;
    if (this.target) this.webContents.command('Page.bringToFront').catch(() => undefined);
  }

  restore(): void {
    this.isMinimised = false;
    this.setState('normal');
  }

  minimize(): void {
    this.isMinimised = true;
    this.setState('minimized');
  }

  toggleFullScreen(): void {
    this.isFullScreen = !this.isFullScreen;
    this.setState(this.isFullScreen ? 'fullscreen' : 'normal');
  }

  isVisible(): boolean {
    return this.isShown && !this.isGone;
  }

  isMinimized(): boolean {
    return this.isMinimised;
  }

  isDestroyed(): boolean {
    return this.isGone;
  }

  getTitle(): string {
    return this.options.title ?? '';
  }

  /** A browser window can't be pinned from outside: only the flag is kept. */
  setAlwaysOnTop(isPinned: boolean): void {
    this.isPinned = isPinned;
  }

  isAlwaysOnTop(): boolean {
    return this.isPinned;
  }

  setVisibleOnAllWorkspaces(): void {}

  setDocumentEdited(): void {}

  getContentBounds(): Electron.Rectangle {
    const { x, y, width, height } = this.place();
    return { x, y, width, height };
  }

  getNativeWindowHandle(): Buffer {
    throw new Error('This window belongs to the browser and has no handle here.');
  }

  place() {
    const { width = 800, height = 600 } = this.options;
    // While the web contents have no place to give, the requested size at the origin stands in,
    // with a scale of 1.
    return this.webContents.place ?? { x: 0, y: 0, width, height, scaleFactor: 1 };
  }

  private async open(address: string): Promise<void> {
    const { width = 800, height = 600 } = this.options;
    // The id makes this address unlike that of other windows, as in `?window=2`. Taking `href`
    // gives it the normalised form, which matters because findTarget compares whole strings.
    const blank = new URL(`${blankPath}?window=${this.id}`, toBrowserAddress(address)).href;
    // Read before startChromium, which sets the running browser. The first window comes with the
    // launch itself; only later ones must be asked for separately.
    const isFirst = !isChromiumRunning();
    const browser = await startChromium(blank, width, height).catch((error: unknown) => {
      // Marked here without forget, so this failure is told by `no-browser` alone, with neither
      // `closed` nor `all-closed`.
      this.isGone = true;
      windowEvents.emit('no-browser', error);
      throw error;
    });
    const { devTools } = browser;
    if (!watched.has(devTools)) {
      watched.add(devTools);
      watchTargets(devTools);
      browser.process.once('exit', () => {
        // Windows without a target have no page in the browser that ended and stay. forget deletes
        // from the set during this loop, which a Set allows.
        for (const window of windows) if (window.target) window.forget();
      });
    }
    // Listens before discovery is turned on, because that reports existing targets too, and the
    // first window's page may be among them. It is awaited only further down, after the window has
    // been asked for.
    const found = findTarget(devTools, blank);
    await devTools.send('Target.setDiscoverTargets', { discover: true });
    if (!isFirst && isHeadless) {
      await devTools.send('Target.createTarget', { url: blank, width, height, newWindow: true });
    } else if (!isFirst) {
      await openAppWindow(blank, width, height);
    }
    this.target = await found;
    await this.webContents.attach(devTools, this.target);
    // A browser that already runs gives a new window the size of the last one. Without a display it
    // still takes the height of its missing toolbars off the page.
    if (isHeadless) await this.changeWindow('Browser.setContentsSize', { width, height });
    else await this.changeWindow('Browser.setWindowBounds', { bounds: { width, height } });
  }

  /**
   * Sets the flag first, so that a `closed` listener calling close or destroy again has no effect.
   * The set is checked last: a listener that opens a new window keeps `all-closed` from going out.
   */
  private forget(): void {
    if (this.isGone) return;
    this.isGone = true;
    windows.delete(this);
    if (focused === this) focused = null;
    this.webContents.destroy();
    this.emit('closed');
    if (windows.size === 0) windowEvents.emit('all-closed');
  }

  private setState(windowState: string): void {
    const change = this.changeWindow('Browser.setWindowBounds', { bounds: { windowState } });
    change.catch(() => undefined);
  }

  private async changeWindow(method: string, change: object): Promise<void> {
    // Window commands want the browser's window id, which is not the target id, so it is looked up
    // for each change.
    const { windowId } = await this.webContents.command('Browser.getWindowForTarget');
    await this.webContents.command(method, { windowId, ...change });
  }
}

interface TargetEvent {
  readonly targetInfo: {
    readonly targetId: string;
    readonly type: string;
    readonly url: string;
    readonly openerId?: string;
  };
}

function findTarget(devTools: DevToolsPipe, url: string): Promise<string> {
  return new Promise((resolve, reject) => {
    // A target may be announced before it has its final address, so later changes are examined as
    // well.
    const methods = ['Target.targetCreated', 'Target.targetInfoChanged'];
    const limit = setTimeout(() => {
      stop();
      reject(new Error('The browser opened no window.'));
    }, 30_000);
    const look = ({ targetInfo }: TargetEvent) => {
      if (targetInfo.url !== url) return;
      stop();
      resolve(targetInfo.targetId);
    };
    const stop = () => {
      clearTimeout(limit);
      for (const method of methods) devTools.off(method, look);
    };
    for (const method of methods) devTools.on(method, look);
  });
}

/** Notices closed windows, and closes at once whatever window a page opens, after telling its host. */
function watchTargets(devTools: DevToolsPipe): void {
  // Calls destroy and not close: the page is already gone, so there is nothing left for a listener
  // to prevent.
  devTools.on('Target.targetDestroyed', ({ targetId }: { targetId: string }) => {
    [...windows].find((window) => window.webContents.isTarget(targetId))?.destroy();
  });
  devTools.on('Target.targetCreated', ({ targetInfo }: TargetEvent) => {
    const opener = [...windows].find((window) => window.webContents.isTarget(targetInfo.openerId));
    // Only pages opened by one of these windows are closed. Other kinds of target, and pages
    // without such an opener, are left alone.
    if (targetInfo.type !== 'page' || !opener) return;
    devTools.send('Target.closeTarget', { targetId: targetInfo.targetId }).catch(() => undefined);
    opener.webContents.refuseWindow(targetInfo.url);
  });
}
