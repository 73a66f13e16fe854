/*
 * Runs an HTTP server and a WebSocket server on one port and ties them to the registered devices,
 * the network advertisement and the current filter. A preview goes out as a short socket message,
 * and the package is then fetched over HTTP from whatever `currentFilter` holds at that moment.
 * `start` and `stop` pass through one queue, and `listening` is set only between them. Project
 * name and filter live outside it, so they can be set before a start.
 */
import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';
import type { JsonObject } from '../../base/json';
import { serialQueue } from '../../base/serialQueue';
import type { LivePreviewStatus, ProfilingSample } from '../../bridge/hostRecords';
import { Advertisement } from './advertisement';
import { type BroadcastResult, describeBroadcastResult } from './broadcastReport';
import { type ConnectedDevice, ConnectedDevices } from './connectedDevices';
import { answerRequest, type CurrentFilter } from './packageRoutes';
import { livePreviewPort, previewExtensionOrigin } from './settings';

export interface LivePreviewServerOptions {
  readonly port?: number;
  readonly serviceName?: string;
  /** "loopback" serves this machine only. */
  readonly bind?: 'lan' | 'loopback';
  readonly allowedOrigin?: string;
}

const timeIntervalMs = 3000;
/**
 * A device is pinged in one round and dropped in the next if it stayed silent, so a dead one is
 * gone after 30 to 60 seconds.
 */
const aliveIntervalMs = 30_000;
/** Eight minutes of a face take, 60 times a second with every digit; nothing else comes near. */
const longestMessage = 32 * 1024 ** 2;
/** How long a stop waits for connections to end by themselves. */
const closingGraceMs = 500;

/**
 * What exists only while the server runs, held as one value so that it is there as a whole or not
 * at all.
 */
interface Listening {
  readonly http: Server;
  readonly sockets: WebSocketServer;
  readonly timers: readonly NodeJS.Timeout[];
}

/** Shows the open filter on phones and in browsers: HTTP for the package, WebSocket for the rest. */
export class LivePreviewServer {
  private readonly devices: ConnectedDevices;
  private readonly advertisement: Advertisement;
  private readonly serviceName: string;
  private readonly bind: 'lan' | 'loopback';
  private readonly allowedOrigin: string | undefined;
  /**
   * May be 0. Each start asks for this one again, so with 0 the actual port can differ from run to
   * run.
   */
  private readonly wantedPort: number;
  /**
   * The wanted port until the first start, then the one really bound. It keeps its value after a
   * stop.
   */
  private port: number;
  private listening: Listening | undefined;
  private currentFilter: CurrentFilter | undefined;
  private currentProjectName: string | undefined;
  /** Starts and stops wait for each other, so that the port is never bound twice. */
  private readonly inTurn = serialQueue();

  constructor(options: LivePreviewServerOptions = {}) {
    this.wantedPort = options.port ?? livePreviewPort();
    this.port = this.wantedPort;
    this.serviceName = options.serviceName || 'Kelvra Studio';
    this.bind = options.bind ?? 'lan';
    this.allowedOrigin = options.allowedOrigin ?? previewExtensionOrigin;
    this.devices = new ConnectedDevices(this.serviceName, this.allowedOrigin);
    this.advertisement = new Advertisement(this.serviceName);
  }

  /** True when it was not running before. */
  start(): Promise<boolean> {
    return this.inTurn(async () => {
      if (this.listening) {
        console.log('[LivePreview] Server already running');
        return false;
      }
      console.log('[LivePreview] Starting server...');
      // The handler reads the fields at each request, so a filter set after the start is served
      // too.
      const http = createServer((request, response) => {
        answerRequest(request, response, {
          serviceName: this.serviceName,
          allowedOrigin: this.allowedOrigin,
          connectedDevices: this.devices.count,
          currentFilter: this.currentFilter,
        }).catch((error: unknown) => {
          console.error('[LivePreview] A request failed:', error);
          // Part of the reply may be out already, when an error status can no longer follow;
          // cutting the connection tells the client in any case.
          response.destroy();
        });
      });
      // Binding comes first: if it throws, there are no timers and no advertisement to undo, and
      // `listening` is still unset for another try.
      await this.listen(http);
      const sockets = new WebSocketServer({ server: http, maxPayload: longestMessage });
      // `ws` passes errors of the HTTP server on to this object, where an error without a listener
      // would end the program.
      sockets.on('error', (error) => console.error('[LivePreview] WebSocket server error:', error));
      sockets.on('connection', (ws, request) => this.devices.accept(ws, request));
      const timers = [
        setInterval(() => this.devices.sendTime(), timeIntervalMs),
        setInterval(() => this.devices.checkAlive(), aliveIntervalMs),
      ];
      this.listening = { http, sockets, timers };
      // Takes the bound port, as the wanted one may be 0. A project name set before the start is
      // published now.
      this.advertisement.open(this.port);
      console.log('[LivePreview] Server started successfully');
      return true;
    });
  }

  stop(): Promise<void> {
    return this.inTurn(async () => {
      if (!this.listening) return;
      console.log('[LivePreview] Stopping server...');
      const { http, sockets, timers } = this.listening;
      for (const timer of timers) clearInterval(timer);
      this.devices.disconnectAll();
      this.advertisement.close();
      // With an HTTP server from outside, this neither closes that server nor ends the open
      // clients; the steps below do.
      sockets.close();
      // Subscribed before `close` is called, so that the event cannot be missed.
      const closed = once(http, 'close');
      http.close();
      // A peer that never answers the close would hold up `closed` for as long as it likes.
      // `closeAllConnections` does not reach connections upgraded to WebSocket, so those are
      // terminated one by one.
      const cut = setTimeout(() => {
        http.closeAllConnections();
        for (const socket of sockets.clients) socket.terminate();
      }, closingGraceMs);
      await closed;
      clearTimeout(cut);
      // Unset only when the port is free again, so `getStatus` reports a running server until
      // then.
      this.listening = undefined;
      console.log('[LivePreview] Server stopped');
    });
  }

  /** The project that phones find the editor under. Another one makes them all start afresh. */
  setProjectName(name: string | null | undefined): void {
    // Trimming only decides whether there is a name at all. A real one keeps its spaces, so "
    // Glow" and "Glow" are two projects.
    const next = name?.trim() ? name : undefined;
    if (next === this.currentProjectName) return;
    this.currentProjectName = next;
    if (this.listening) this.disconnectAllDevices('project changed');
    this.advertisement.setProjectName(next);
  }

  disconnectAllDevices(reason: string): void {
    if (this.devices.count === 0) return;
    console.log(`[LivePreview] Disconnecting ${this.devices.count} device(s): ${reason}`);
    this.currentFilter = undefined;
    // The reason makes this send each open device a clear before closing, unlike the silent
    // disconnect of a stop.
    this.devices.disconnectAll(reason);
  }

  /** Hears of the face takes that phones record. */
  setBlendshapeClipHandler(handler: (clip: JsonObject) => void): void {
    this.devices.onClip = handler;
  }

  /**
   * Makes a package the current filter and has every device fetch it. Fails with a report for the
   * author when a phone, or everyone, has missed it; who connects later gets the package all the same.
   */
  broadcastPreview(path: string, name: string, type: string): void {
    // Set before the broadcast, because a device may fetch the package as soon as it hears the
    // message.
    this.currentFilter = { path, name, type };
    console.log(`[LivePreview] Broadcasting preview: ${name} (${type})`);
    const result = this.broadcast({ type: 'preview', filterName: name, filterType: type });
    // A phone reached and a browser missed is a success; a browser reached and a phone missed
    // throws. With nobody connected `delivered` is empty, so that throws too.
    if (result.delivered.length === 0 || result.failed.some(({ incidental }) => !incidental)) {
      throw new Error(describeBroadcastResult(result));
    }
  }

  /** A device that misses one change gets the next: they stream while a slider moves. */
  broadcastParameterChange(parameter: unknown, value: unknown): BroadcastResult {
    console.log(`[LivePreview] Broadcasting parameter: ${parameter} = ${value}`);
    return this.broadcast({ type: 'parameter_change', parameter, value });
  }

  broadcastClear(): BroadcastResult {
    this.currentFilter = undefined;
    console.log('[LivePreview] Broadcasting clear');
    const result = this.broadcast({ type: 'clear' });
    // With no devices there is nothing to clear, so that is no failure. A partial miss does not
    // throw either, but can be read from the result.
    if (result.connected > 0 && result.delivered.length === 0) {
      throw new Error(describeBroadcastResult(result));
    }
    return result;
  }

  broadcast(message: JsonObject): BroadcastResult {
    return this.devices.broadcast(message);
  }

  getConnectedDevices(): ConnectedDevice[] {
    return this.devices.list();
  }

  getLastProfiling(): ProfilingSample | undefined {
    return this.devices.getLastProfiling();
  }

  getStatus(): LivePreviewStatus {
    return {
      isRunning: this.listening !== undefined,
      port: this.port,
      connectedDevices: this.devices.count,
      currentFilter: this.currentFilter?.name ?? null,
      currentProject: this.currentProjectName ?? null,
      serviceName: this.serviceName,
    };
  }

  private async listen(http: Server): Promise<void> {
    const isLoopback = this.bind === 'loopback';
    http.listen(this.wantedPort, isLoopback ? '127.0.0.1' : undefined);
    try {
      // `once` rejects when an error event comes first, which is how a port already in use shows
      // itself.
      await once(http, 'listening');
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
      throw new Error(
        `Live preview port ${this.wantedPort} is already in use. Close the other Studio instance or the app using that port, then retry.`,
      );
    }
    // When port 0 was asked for, the system's choice is known only from here on.
    this.port = (http.address() as AddressInfo).port;
    const place = isLoopback ? '127.0.0.1' : 'all interfaces';
    console.log(`[LivePreview] HTTP server listening on ${place}:${this.port}`);
  }
}
