import { EventEmitter } from 'node:events';
import { readFileSync } from 'node:fs';
import type * as Electron from 'electron';
import type { WebSocket } from 'ws';
import { enginePageSettings } from '../engine/hostSide';
import { toBrowserAddress, toProgramAddress } from './addresses';
import { isHeadless } from './chromium';
import type { DevToolsPipe } from './devToolsPipe';
import { receiveRequest, receiveSend } from './ipcMain';
import type { HostMessage, LinkSettings, PageMessage, PagePlace } from './linkMessages';
import { blankPath, closeLink, openLink, programCookie } from './loopbackServer';
import { canScript, scriptedAnswer } from './script';
import { grantedPermissions } from './session';
import { PacketReader, writePacket } from './wire';

type Members = Pick<
  Electron.WebContents,
  | 'id'
  | 'send'
  | 'isDestroyed'
  | 'isCrashed'
  | 'getURL'
  | 'reload'
  | 'reloadIgnoringCache'
  | 'openDevTools'
  | 'setWindowOpenHandler'
  | 'executeJavaScript'
>;

const consoleLevels: Readonly<Record<string, string>> = {
  error: 'error',
  assert: 'error',
  warning: 'warning',
  debug: 'debug',
};

interface CodePlace {
  readonly url?: string;
  readonly lineNumber: number;
}

interface FrameNavigation {
  readonly frameId: string;
  readonly url: string;
}

/** The DevTools events that are listened to, with the fields that are read. */
interface PageEvents {
  'Page.loadEventFired': object;
  'Page.javascriptDialogOpening': { readonly type: string; readonly message: string };
  'Page.javascriptDialogClosed': object;
  'Page.frameRequestedNavigation': FrameNavigation;
  'Page.frameStartedNavigating': FrameNavigation;
  'Page.frameStoppedLoading': { readonly frameId: string };
  'Page.frameNavigated': { readonly frame: { readonly id: string } };
  'Runtime.consoleAPICalled': {
    readonly type: string;
    readonly args: readonly { readonly value?: unknown; readonly description?: string }[];
    readonly stackTrace?: { readonly callFrames: readonly CodePlace[] };
  };
  'Runtime.exceptionThrown': {
    readonly exceptionDetails: CodePlace & {
      readonly text: string;
      readonly exception?: { readonly description?: string };
    };
  };
}

interface Evaluation {
  readonly result: {
    readonly value?: unknown;
    /** Numbers that JSON lacks. */
    readonly unserializableValue?: string;
    readonly objectId?: string;
  };
  readonly exceptionDetails?: {
    readonly text: string;
    readonly exception?: { readonly description?: string; readonly value?: unknown };
  };
}

/** The real shell passes on why a promise was rejected, and of any other failure only that there was one. */
function scriptFailure({ text, exception }: NonNullable<Evaluation['exceptionDetails']>): string {
  if (!text.includes('in promise')) {
    return 'Script failed to execute, this normally means an error was thrown. Check the renderer console for the error.';
  }
  const [summary = ''] = (exception?.description ?? String(exception?.value)).split('\n    at ');
  return summary.replace(/^\w*Error: /, '');
}

/** One window's page: a DevTools session to steer it and a socket that its channels run over. */
export class WebContents extends EventEmitter implements Members {
  /** Where the page lies on the screen, as it last said. */
  place: PagePlace | null = null;

  private devTools: DevToolsPipe | null = null;
  private session = '';
  private frame = '';
  private socket: WebSocket | null = null;
  private address = '';
  private isLoaded = false;
  private hasCrashed = false;
  private isGone = false;
  /** Set while the host itself leaves the page, which then must not object. */
  private isLeaving = false;
  /** Where the page itself has asked to go. */
  private leavingTo: string | null = null;
  /** Whoever began it: the browser's "Back" and "Reload" count, too. */
  private isNavigating = false;
  /** Set while a `confirm` question of the page is open. */
  private isAsking = false;
  private windowOpenHandler: Parameters<Electron.WebContents['setWindowOpenHandler']>[0] = () => ({
    action: 'deny',
  });

  constructor(
    readonly id: number,
    private readonly preload: string | undefined,
    private readonly isThrottled: boolean,
  ) {
    super();
  }

  async attach(devTools: DevToolsPipe, target: string): Promise<void> {
    this.devTools = devTools;
    const attached = await devTools.send('Target.attachToTarget', {
      targetId: target,
      flatten: true,
    });
    this.session = String(attached.sessionId);
    this.frame = target;
    this.listen(devTools, target);
    await Promise.all(
      ['Page.enable', 'Runtime.enable', 'Inspector.enable'].map((method) => this.command(method)),
    );
    if (!this.isThrottled) {
      await this.command('Emulation.setFocusEmulationEnabled', { enabled: true });
    }
    const path = openLink(this.id, (socket, origin) => this.connect(socket, origin));
    if (this.preload) {
      const settings: LinkSettings = {
        socket: path,
        platform: process.platform,
        engine: enginePageSettings(),
      };
      const script = readFileSync(this.preload, 'utf8');
      await this.command('Page.addScriptToEvaluateOnNewDocument', {
        source: `if (self === top) { const desktopLink = ${JSON.stringify(settings)};\n${script}\n}`,
      });
    }
  }

  async load(address: string): Promise<void> {
    this.address = address;
    const url = toBrowserAddress(address);
    const origin = new URL(url).origin;
    await this.devTools?.send('Browser.grantPermissions', {
      origin,
      permissions: grantedPermissions(this as unknown as Electron.WebContents),
    });
    // The window's first page may still be on its way, so it can't be what brings the cookie.
    if (url !== address) await this.command('Network.setCookie', { url: origin, ...programCookie });
    await this.leaveFor('Page.navigate', { url });
  }

  send(channel: string, ...args: unknown[]): void {
    this.post({ kind: 'event', channel, args });
  }

  post(message: HostMessage): boolean {
    if (!this.socket) return false;
    const { socket } = this;
    writePacket(message, (part) => socket.send(part));
    return true;
  }

  isDestroyed(): boolean {
    return this.isGone;
  }

  isCrashed(): boolean {
    return this.hasCrashed;
  }

  getURL(): string {
    return this.address;
  }

  reload(): void {
    this.renew('Page.reload', {});
  }

  reloadIgnoringCache(): void {
    this.renew('Page.reload', { ignoreCache: true });
  }

  /** The browser's own keys (F12) open them: they can't be asked for from outside. */
  openDevTools(): void {}

  /** Waits for a pending result. What it gives must be plain data, as it is copied to the host. */
  async executeJavaScript(code: string): Promise<unknown> {
    const { result, exceptionDetails } = await this.evaluate('Runtime.evaluate', {
      expression: code,
      awaitPromise: true,
    });
    if (exceptionDetails) throw new Error(scriptFailure(exceptionDetails));
    if (!result.objectId) {
      const { value, unserializableValue } = result;
      return unserializableValue === undefined ? value : Number(unserializableValue);
    }
    const copy = await this.evaluate('Runtime.callFunctionOn', {
      objectId: result.objectId,
      functionDeclaration: 'function () { structuredClone(this); return this; }',
      returnByValue: true,
    });
    if (copy.exceptionDetails) throw new Error('An object could not be cloned.');
    return copy.result.value;
  }

  setWindowOpenHandler(handler: Parameters<Electron.WebContents['setWindowOpenHandler']>[0]): void {
    this.windowOpenHandler = handler;
  }

  isTarget(target: string | undefined): boolean {
    return this.frame !== '' && this.frame === target;
  }

  refuseWindow(url: string): void {
    this.windowOpenHandler({ url } as Electron.HandlerDetails);
  }

  command(method: string, params: object = {}): Promise<Record<string, unknown>> {
    if (!this.devTools) return Promise.reject(new Error('The window has no page yet.'));
    return this.devTools.send(method, params, this.session);
  }

  /** Ends the script that runs now, however long it would have run. */
  async interrupt(): Promise<void> {
    await this.command('Runtime.terminateExecution').catch(() => undefined);
  }

  /** Puts an empty page where a dead or hanging one was, so that a dialog can be drawn. */
  async showBlankPage(isHanging = false): Promise<void> {
    if (this.socket && !isHanging) return;
    const connected = new Promise((resolve) => this.once('link-opened', resolve));
    await this.leaveFor('Page.navigate', {
      url: new URL(blankPath, toBrowserAddress(this.address)).href,
    });
    await connected;
  }

  async closeTarget(): Promise<void> {
    this.isLeaving = true;
    await this.devTools?.send('Target.closeTarget', { targetId: this.frame });
  }

  destroy(): void {
    if (this.isGone) return;
    this.isGone = true;
    closeLink(this.id);
    this.socket?.close();
    this.socket = null;
    this.emit('destroyed');
  }

  private async evaluate(method: string, params: object): Promise<Evaluation> {
    return (await this.command(method, params)) as unknown as Evaluation;
  }

  private renew(method: string, params: object): void {
    const fresh = this.hasCrashed ? this.load(this.address) : this.leaveFor(method, params);
    fresh.catch((error: unknown) => console.error('[desktop] reload failed:', error));
  }

  private async leaveFor(method: string, params: object): Promise<void> {
    this.isLeaving = true;
    await this.command(method, params);
  }

  private listen(devTools: DevToolsPipe, target: string): void {
    const on = <Method extends keyof PageEvents>(
      method: Method,
      listener: (fields: PageEvents[Method]) => void,
    ) =>
      this.hear(devTools, method, (fields: PageEvents[Method], session?: string) => {
        if (session === this.session) listener(fields);
      });
    on('Page.loadEventFired', () => this.finishLoad());
    on('Page.javascriptDialogOpening', ({ type, message }) => {
      this.isAsking = type !== 'beforeunload';
      if (this.isAsking) this.answerQuestion(message);
      else this.answerLeaving();
    });
    on('Page.javascriptDialogClosed', () => {
      this.isAsking = false;
    });
    // The first comes before the page may object when the page itself leaves, else the second does.
    on('Page.frameRequestedNavigation', ({ frameId, url }) => {
      if (frameId === target) this.leavingTo = url;
    });
    on('Page.frameStartedNavigating', ({ frameId }) => {
      if (frameId !== target) return;
      this.isNavigating = true;
      // A page that waits for an answer gets no chance to object.
      if (this.isAsking && !this.isLeaving) this.command('Page.stopLoading').catch(() => undefined);
    });
    on('Page.frameStoppedLoading', ({ frameId }) => {
      if (frameId !== target) return;
      this.leavingTo = null;
      this.isNavigating = false;
    });
    on('Page.frameNavigated', ({ frame }) => {
      if (frame.id !== target) return;
      this.leavingTo = null;
      this.isNavigating = false;
      this.isLeaving = false;
    });
    on('Runtime.consoleAPICalled', ({ type, args, stackTrace }) => {
      const texts = args.map((value) => value.description ?? String(value.value));
      this.reportConsole(consoleLevels[type] ?? 'info', texts.join(' '), stackTrace?.callFrames[0]);
    });
    on('Runtime.exceptionThrown', ({ exceptionDetails: details }) => {
      const text = `${details.text} ${details.exception?.description ?? ''}`;
      this.reportConsole('error', text, details);
    });
    this.hear(devTools, 'Target.targetCrashed', ({ targetId, status }: Record<string, string>) => {
      if (targetId === target) this.endPage(status);
    });
  }

  private hear<Fields>(
    devTools: DevToolsPipe,
    method: string,
    listener: (fields: Fields, session?: string) => void,
  ): void {
    devTools.on(method, listener);
    this.once('destroyed', () => devTools.off(method, listener));
  }

  private reportConsole(level: string, message: string, caller?: CodePlace): void {
    const sourceId = toProgramAddress(caller?.url ?? '');
    const lineNumber = (caller?.lineNumber ?? -1) + 1;
    this.emit('console-message', { level, message, lineNumber, sourceId });
  }

  private endPage(status: string | undefined): void {
    this.hasCrashed = true;
    this.isLoaded = false;
    this.socket?.close();
    this.socket = null;
    const reason = status === 'killed' ? 'killed' : 'crashed';
    this.emit('render-process-gone', {}, { reason, exitCode: 1 });
  }

  private connect(socket: WebSocket, origin: string): void {
    if (this.isGone || !toProgramAddress(this.address).startsWith(origin)) {
      socket.close();
      return;
    }
    this.socket = socket;
    const reader = new PacketReader();
    socket.on('message', (data: Buffer, isBinary: boolean) => {
      const packet = reader.read(isBinary ? data : data.toString());
      if (packet) this.receive(packet.value as PageMessage, `${origin}/`, socket);
    });
    socket.on('close', () => {
      if (this.socket === socket) this.socket = null;
      this.emit('link-closed');
    });
    // Before the new page's first message, which may depend on what its host has forgotten.
    this.emit('did-navigate', {}, this.address);
    this.emit('link-opened');
    this.finishLoad();
  }

  private receive(message: PageMessage, url: string, socket: WebSocket): void {
    const event = { sender: this, senderFrame: { url } };
    if (message.kind === 'invoke') {
      const reply = (answer: HostMessage) => {
        if (this.socket === socket) writePacket(answer, (part) => socket.send(part));
      };
      receiveRequest(event, message.channel, message.args).then(
        (result) => reply({ kind: 'reply', id: message.id, result }),
        (error: unknown) => reply({ kind: 'refusal', id: message.id, message: String(error) }),
      );
    } else if (message.kind === 'send') {
      receiveSend(event, message.channel, message.args);
    } else {
      if (message.kind === 'active') this.place = message.place;
      this.emit('window-message', message);
    }
  }

  /** A page counts as loaded once it also hears its host. */
  private finishLoad(): void {
    if (!this.isLoaded) {
      this.command('Runtime.evaluate', {
        expression: 'document.readyState + location.pathname',
      })
        .then(({ result }) => {
          const state = String((result as { value: string }).value);
          if (!state.startsWith('complete') || state.endsWith(blankPath)) return;
          if (!this.socket || this.isLoaded) return;
          this.announceLoad();
        })
        .catch(() => undefined);
    }
  }

  private announceLoad(): void {
    this.isLoaded = true;
    this.hasCrashed = false;
    this.socket?.once('close', () => {
      this.isLoaded = false;
    });
    // Without a gesture the browser closes a window without asking its page.
    this.command('Runtime.evaluate', { expression: '0', userGesture: true }).catch(() => undefined);
    this.emit('did-finish-load');
    this.emit('ready');
  }

  /** Without a display nobody sees what the page asks, and it stands still until it is told. */
  private answerQuestion(message: string): void {
    if (!isHeadless || !canScript) return;
    const accept = scriptedAnswer('confirm', { message })?.result === true;
    this.command('Page.handleJavaScriptDialog', { accept }).catch(() => undefined);
  }

  /**
   * Only the host and the page itself may replace the page. The window frame's close button shows as
   * an objection to being left that no navigation came before.
   */
  private answerLeaving(): void {
    const target = this.leavingTo;
    const isClosing = target === null && !this.isNavigating;
    this.leavingTo = null;
    this.isNavigating = false;
    const accept = this.isLeaving || (target !== null && this.mayNavigate(target));
    this.command('Page.handleJavaScriptDialog', { accept }).catch(() => undefined);
    if (!accept && isClosing) this.emit('close-requested');
  }

  private mayNavigate(target: string): boolean {
    let isAllowed = true;
    const event = {
      url: toProgramAddress(target),
      preventDefault: () => {
        isAllowed = false;
      },
    };
    this.emit('will-navigate', event);
    return isAllowed;
  }
}
