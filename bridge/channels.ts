/*
 * Holds the contract between the page and its host, nearly all of it as types. Three tables map
 * channel names to what travels on them: requests as function signatures, messages as argument
 * tuples, events as one payload. The rows of `bridgeObjects` tie a method name to a kind and a
 * channel, and they are the data that exists at run time. From rows and tables together, the types
 * further down compute the functions the page sees, so a signature changed in a table reaches the
 * callers without a second edit. Methods that fit no row are added by hand.
 */
import type * as Ai from './aiRecords';
import type { KelvraNative } from './engine/kelvraNative';
import type * as R from './hostRecords';

/** Requests: the page asks and waits for one result. */
export interface RequestChannels {
  'dialog:openFile': (filters?: readonly R.FileFilter[]) => R.OpenedFile | null;
  'dialog:openFiles': (filters?: readonly R.FileFilter[]) => R.OpenedFile[] | null;
  'dialog:saveFile': (defaultPath: string, filters?: readonly R.FileFilter[]) => string | null;
  'dialog:openDirectory': () => string | null;
  'fs:readFile': (path: string) => Uint8Array;
  /** A large file's parts may go ahead of its end. */
  'fs:writeFile': (path: string, bytes: Uint8Array, partsId?: string) => true;
  'fs:sendFilePart': (partsId: string, bytes: Uint8Array) => void;
  'fs:revealItem': (path: string) => boolean;
  'app:getPath': (name: string) => string;
  'app:getVersion': () => string;
  'shell:openExternal': (url: string) => { ok: boolean };
  'window:nativeHandle': () => Uint8Array | null;
  'window:contentBounds': () => R.WindowGeometry | null;
  'export:checkTarget': (target: R.ExportTarget) => void;
  'export:writeDeliverables': (r: R.ExportDeliverablesRequest) => R.ExportDeliverablesResult;
  'video:extractSequence': (request: R.VideoSequenceRequest) => R.VideoSequenceResult;
  'fbx:checkAvailable': () => boolean;
  'fbx:convertToGLB': (bytes: Uint8Array, fileName: string) => R.FbxConversionResult;
  'preview:open': () => R.PreviewWindowState;
  'preview:close': () => R.PreviewWindowState;
  'preview:setAlwaysOnTop': (pinned: boolean) => R.PreviewWindowState;
  'preview:getState': () => R.PreviewWindowState;
  'update:check': (channel?: string) => R.UpdateCheckResult;
  'update:download': (download: R.InstallerDownload) => string;
  'update:install': (installerPath: string) => R.HostOutcome;
  'livePreview:startServer': (projectName: string | null) => R.CallResult;
  'livePreview:stopServer': () => R.CallResult;
  'livePreview:getStatus': () => R.LivePreviewStatus;
  'livePreview:getDevices': () => R.DeviceRecord[];
  'livePreview:getProfiling': () => R.ProfilingSample | null;
  'livePreview:broadcastPreview': (path: string, name: string, type: string) => R.CallResult;
  'livePreview:broadcastParameterChange': (parameter: string, value: unknown) => R.CallResult;
  'livePreview:broadcastClear': () => R.CallResult;
  'auth:session': () => R.SessionStatus;
  'auth:loginPassword': (email: string, password: string, keepSignedIn?: boolean) => R.SignInResult;
  'auth:verify2fa': (email: string, code: string, keepSignedIn?: boolean) => R.SignInResult;
  'auth:register': (
    name: string,
    email: string,
    password: string,
    keepSignedIn?: boolean,
  ) => R.SignInResult;
  'auth:loginOAuth': (provider: string, keepSignedIn?: boolean) => R.BrowserSignInResult;
  'auth:cancelOAuth': () => boolean;
  'auth:logout': () => void;
  'studioFilters:list': () => R.ConsoleApiEnvelope;
  'studioFilters:categories': () => R.ConsoleApiEnvelope;
  'studioFilters:create': (request: R.StudioFilterUploadRequest) => R.ConsoleApiEnvelope;
  'studioFilters:update': (request: R.StudioFilterUploadRequest) => R.ConsoleApiEnvelope;
  'studioFilters:delete': (id: string) => R.ConsoleApiEnvelope;
  'studioFilters:submit': (id: string, body: unknown) => R.ConsoleApiEnvelope;
  'ai:status': () => Ai.AiChatStatus;
  'ai:setKey': (provider: string, key: string) => { ok: true };
  'ai:clearKey': (provider: string) => { ok: true };
  'ai:chat': (request: Ai.AiChatRequest) => { runId: string };
  'ai:cancel': (runId: string) => { ok: true };
}

/** One-way messages from the page; nothing comes back. */
export interface MessageChannels {
  'preview:pushState': [state: unknown];
  /** The floating window listens from now on. */
  'preview:ready': [];
  'mcp:toolResult': [callId: number, answer: Ai.AgentToolAnswer];
  'ai:toolResult': [runId: string, callId: string, result: unknown];
  'window:setDirty': [dirty: boolean];
  'window:closeGuardReady': [installed: boolean];
  'window:closeGuardReply': [requestId: number, answer: R.CloseGuardAnswer | null];
}

/** Events from the host to one window's page; `undefined` means no payload. */
export interface EventChannels {
  'export:progress': R.ExportProgressEvent;
  'livePreview:blendshapeClip': unknown;
  'preview:state': unknown;
  'preview:windowState': R.PreviewWindowState;
  'preview:requestState': undefined;
  'menu:undo': undefined;
  'menu:redo': undefined;
  'menu:preferences': undefined;
  'menu:refreshPreview': undefined;
  'menu:checkUpdates': undefined;
  'mcp:tool': Ai.AgentToolCall;
  'window:closeGuard': R.CloseGuardRequest;
  'update:download-progress': R.UpdateDownloadProgress;
  /**
   * Each run has a channel of its own, named by its id: run "7" reports on "ai:event:7". The full
   * name is known only at run time, so it stands here as a pattern and has no row in
   * `bridgeObjects`.
   */
  [aiRun: `ai:event:${string}`]: Ai.AiChatEvent;
}

/**
 * The names are taken from the table, so a channel added there is at once legal in a row, and a
 * misspelt one fails to compile.
 */
export type RequestChannel = keyof RequestChannels;
export type MessageChannel = keyof MessageChannels;
/**
 * Includes the pattern for runs, so a string that begins with "ai:event:" passes too.
 */
export type EventChannel = keyof EventChannels;

/**
 * Pairs each kind with its own channels: the `satisfies` check on `bridgeObjects` refuses a row of
 * kind "request" with the channel "menu:undo".
 */
export type BridgeMethod =
  | { readonly kind: 'request'; readonly channel: RequestChannel }
  | { readonly kind: 'message'; readonly channel: MessageChannel }
  | { readonly kind: 'event'; readonly channel: EventChannel };

/**
 * The type parameter keeps the exact channel name and `as const` the exact kind. If either
 * widened, `PageFunction` could no longer pick the one signature that belongs to the row.
 */
const request = <C extends RequestChannel>(channel: C) => ({ kind: 'request', channel }) as const;
const message = <C extends MessageChannel>(channel: C) => ({ kind: 'message', channel }) as const;
/**
 * An event row yields a method that subscribes, hence the names with "on" in the table.
 */
const event = <C extends EventChannel>(channel: C) => ({ kind: 'event', channel }) as const;

/**
 * Every method the page can call, by bridge object. The bridge turns each row into a thin forwarder;
 * only `onCloseRequest`, `notifyDirty` and `kelvraAi.onEvent` need code of their own.
 */
export const bridgeObjects = {
  hostApi: {
    openFile: request('dialog:openFile'),
    openFiles: request('dialog:openFiles'),
    saveFile: request('dialog:saveFile'),
    openDirectory: request('dialog:openDirectory'),
    readFile: request('fs:readFile'),
    writeFile: request('fs:writeFile'),
    sendFilePart: request('fs:sendFilePart'),
    revealItem: request('fs:revealItem'),
    checkExportTarget: request('export:checkTarget'),
    writeExportDeliverables: request('export:writeDeliverables'),
    extractVideoSequence: request('video:extractSequence'),
    nativeWindowHandle: request('window:nativeHandle'),
    onExportProgress: event('export:progress'),
    getPath: request('app:getPath'),
    fbxCheckAvailable: request('fbx:checkAvailable'),
    fbxConvertToGLB: request('fbx:convertToGLB'),
    openExternal: request('shell:openExternal'),
    livePreviewStartServer: request('livePreview:startServer'),
    livePreviewStopServer: request('livePreview:stopServer'),
    livePreviewGetStatus: request('livePreview:getStatus'),
    livePreviewGetDevices: request('livePreview:getDevices'),
    livePreviewGetProfiling: request('livePreview:getProfiling'),
    livePreviewBroadcastPreview: request('livePreview:broadcastPreview'),
    livePreviewBroadcastParameterChange: request('livePreview:broadcastParameterChange'),
    livePreviewBroadcastClear: request('livePreview:broadcastClear'),
    onBlendshapeClip: event('livePreview:blendshapeClip'),
    previewOpen: request('preview:open'),
    previewClose: request('preview:close'),
    previewSetAlwaysOnTop: request('preview:setAlwaysOnTop'),
    previewGetState: request('preview:getState'),
    previewPushState: message('preview:pushState'),
    previewReady: message('preview:ready'),
    onPreviewState: event('preview:state'),
    onPreviewWindowState: event('preview:windowState'),
    onPreviewRequestState: event('preview:requestState'),
    onMenuUndo: event('menu:undo'),
    onMenuRedo: event('menu:redo'),
    onMenuPreferences: event('menu:preferences'),
    onMenuRefreshPreview: event('menu:refreshPreview'),
    onMcpTool: event('mcp:tool'),
    mcpToolResult: message('mcp:toolResult'),
  },
  kelvraAuth: {
    session: request('auth:session'),
    loginPassword: request('auth:loginPassword'),
    verify2fa: request('auth:verify2fa'),
    register: request('auth:register'),
    loginOAuth: request('auth:loginOAuth'),
    cancelOAuth: request('auth:cancelOAuth'),
    logout: request('auth:logout'),
  },
  kelvraStudioFilters: {
    list: request('studioFilters:list'),
    categories: request('studioFilters:categories'),
    create: request('studioFilters:create'),
    update: request('studioFilters:update'),
    remove: request('studioFilters:delete'),
    submit: request('studioFilters:submit'),
  },
  kelvraAi: {
    status: request('ai:status'),
    setKey: request('ai:setKey'),
    clearKey: request('ai:clearKey'),
    chat: request('ai:chat'),
    cancel: request('ai:cancel'),
    toolResult: message('ai:toolResult'),
  },
  kelvraUpdates: {
    getVersion: request('app:getVersion'),
    check: request('update:check'),
    download: request('update:download'),
    install: request('update:install'),
    onProgress: event('update:download-progress'),
    onMenuCheck: event('menu:checkUpdates'),
  },
} as const satisfies Readonly<Record<string, Readonly<Record<string, BridgeMethod>>>>;

/** Ends a subscription. */
export type Unsubscribe = () => void;

/**
 * Turns a row into the function the page calls, by testing its kind and looking its channel up in
 * the matching table. The row for "fs:readFile" becomes a function that takes a path and gives a
 * promise of a Uint8Array: arguments stay as they are, and the result is wrapped because the page
 * waits for it. A message returns nothing, so the page can't learn from it whether it arrived. An
 * event takes a callback and hands back the function that ends the subscription.
 */
type PageFunction<M> = M extends { kind: 'request'; channel: infer C extends RequestChannel }
  ? (...args: Parameters<RequestChannels[C]>) => Promise<ReturnType<RequestChannels[C]>>
  : M extends { kind: 'message'; channel: infer C extends MessageChannel }
    ? (...args: MessageChannels[C]) => void
    : M extends { kind: 'event'; channel: infer C extends EventChannel }
      ? (callback: (payload: EventChannels[C]) => void) => Unsubscribe
      : never;

/**
 * Keeps the method names of a table and swaps each row for its function: `hostApi.readFile` exists
 * because the table has a row `readFile`.
 */
type PageObject<Table> = { readonly [Method in keyof Table]: PageFunction<Table[Method]> };

/**
 * Relies on `as const satisfies` at the table: a type annotation there would check the rows as
 * well, but lose the exact method and channel names that the types below are computed from.
 */
type Bridge = typeof bridgeObjects;

/**
 * The rows plus two methods that need code of their own; the channels for the unsaved flag and the
 * close guard therefore have no row in the table.
 */
export type HostApi = PageObject<Bridge['hostApi']> & {
  /** Mirrors the unsaved flag to the host, which falls back on it when the page cannot answer. */
  notifyDirty(dirty: boolean): void;
  /**
   * `installCloseGuard` makes a function of this shape. Registering a handler tells the host that
   * a guard is in place, and unsubscribing takes that back. A handler that throws or returns
   * nothing is answered as null.
   */
  onCloseRequest(handler: R.CloseGuardHandler): Unsubscribe;
};
/**
 * Made of rows alone: a further method needs a channel in `RequestChannels` and a row, but no
 * change here.
 */
export type AuthApi = PageObject<Bridge['kelvraAuth']>;
/**
 * `remove` is the one method here whose name differs from its channel, "studioFilters:delete".
 */
export type StudioFiltersApi = PageObject<Bridge['kelvraStudioFilters']>;
export type AiApi = PageObject<Bridge['kelvraAi']> & {
  /**
   * Written by hand because the channel depends on `runId`, while a row holds one fixed name. The
   * id is what `chat` resolves to.
   */
  onEvent(runId: string, callback: (event: Ai.AiChatEvent) => void): Unsubscribe;
};
/**
 * Its rows cross the channel prefixes: `getVersion` asks on "app:getVersion", and `onMenuCheck`
 * listens on "menu:checkUpdates".
 */
export type UpdatesApi = PageObject<Bridge['kelvraUpdates']>;

/** What the page finds on `window`; all absent in a plain browser. */
export interface BridgeGlobals {
  /**
   * Being optional, the fields make the compiler insist that callers handle a page without a host.
   * The names repeat the keys of `bridgeObjects` by hand, so a new bridge object needs a field
   * here too before `window` shows it.
   */
  hostApi?: HostApi;
  kelvraAuth?: AuthApi;
  kelvraStudioFilters?: StudioFiltersApi;
  kelvraAi?: AiApi;
  kelvraUpdates?: UpdatesApi;
  /**
   * Not computed from the tables: it has no rows in `bridgeObjects`, and its type comes from the
   * engine's own module.
   */
  kelvraNative?: KelvraNative;
}

/**
 * The imports make this a module, so without `declare global` the interface would be a local one
 * and `window` would stay as it was.
 */
declare global {
  // The empty body is enough: TypeScript merges it with the DOM's own `Window`.
  interface Window extends BridgeGlobals {}
}
