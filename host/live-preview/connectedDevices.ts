/*
 * Takes accepted WebSockets, registers those that introduce themselves, and carries messages both
 * ways. A socket enters the map only with a `device_info` message; until then it gets no
 * broadcast, though its status lines and clips are heard. The handlers of one socket share its key
 * and look the record up anew each time, because another socket may have taken the place.
 * Broadcasts, time messages, liveness checks and disconnects walk the same map, so a removal
 * counts for them all at once.
 */
import type { IncomingMessage } from 'node:http';
import { WebSocket } from 'ws';
import { asList, asObject, isObject, type JsonObject, nonEmptyStringOr } from '../../base/json';
import { messageOf } from '../../base/messageOf';
import type { DeviceProfiling, DeviceRecord, ProfilingSample } from '../../bridge/hostRecords';
import {
  type BroadcastFailure,
  type BroadcastResult,
  describeBroadcastResult,
} from './broadcastReport';

export interface ConnectedDevice extends Pick<DeviceRecord, 'deviceName' | 'osVersion' | 'kind'> {
  readonly ws: WebSocket;
  readonly connectedAt: Date;
  /** It has answered the last protocol ping. */
  isAlive: boolean;
  /**
   * Absent until the first report. A repeated greeting makes a new record, so it is absent again
   * after that.
   */
  profiling?: DeviceProfiling;
}

/** Of all that one device tells about itself: anyone on the network can connect. */
const longestReport = 64 * 1024;

/**
 * Indexed by `readyState`, so the order has to follow the numbers of the WebSocket standard: 2
 * gives "closing".
 */
const socketStateNames = ['connecting', 'open', 'closing', 'closed'];

/** The phones and browsers that have introduced themselves, and what they say. */
export class ConnectedDevices {
  onClip: ((clip: JsonObject) => void) | undefined;
  /** In order of arrival. A browser keeps its key when it comes back, a phone is new each time. */
  private readonly devices = new Map<string, ConnectedDevice>();
  /**
   * Outlives the device's record, so the latest report can still be read when its phone has left.
   */
  private lastProfiling: ProfilingSample | undefined;
  private phoneCounter = 0;

  constructor(
    private readonly serviceName: string,
    private readonly allowedOrigin: string | undefined,
  ) {}

  get count(): number {
    return this.devices.size;
  }

  list(): ConnectedDevice[] {
    return [...this.devices.values()];
  }

  /**
   * The stored sample is the fallback for when no connected device has reported. Among several
   * that have, the first in map order answers.
   */
  getLastProfiling(): ProfilingSample | undefined {
    for (const { deviceName, profiling } of this.devices.values()) {
      if (profiling) return { deviceName, ...profiling };
    }
    return this.lastProfiling;
  }

  accept(ws: WebSocket, request: IncomingMessage): void {
    const { origin } = request.headers;
    // Browsers send an origin with every WebSocket handshake, so a web page is held to the allowed
    // one. A client that sends none goes through.
    if (origin && origin !== this.allowedOrigin) {
      console.warn(`[LivePreview] WebSocket refused from origin ${origin}`);
      // It is open by now. Nothing it sends is heard, but an unheard error would end the program.
      ws.on('error', () => undefined);
      // Codes from 4000 to 4999 are left to applications, so the peer can tell this refusal from
      // an ordinary close.
      closeQuietly(ws, 4003, 'origin not allowed');
      return;
    }
    console.log('[LivePreview] New WebSocket connection');
    let key: string | undefined;
    const own = () => {
      const device = key === undefined ? undefined : this.devices.get(key);
      // A newer connection of the same browser may have taken the place.
      return device?.ws === ws ? device : undefined;
    };
    // Can run twice for one socket, as a close follows an error. The second time `own` finds
    // nothing, so nothing is removed or logged again.
    const leave = () => {
      const device = own();
      if (!device || key === undefined) return;
      this.devices.delete(key);
      console.log(`[LivePreview] Device disconnected: ${device.deviceName}`);
    };

    ws.on('message', (data) => {
      // Catches what the clip handler throws as well as broken JSON, so one bad message does not
      // cost the connection.
      try {
        const message = asObject(JSON.parse(String(data)));
        console.log('[LivePreview] Received:', message);
        // The old key is handed over only while this socket still holds it. Otherwise `register`
        // could delete the entry of a newer connection.
        if (message.type === 'device_info') key = this.register(ws, message, own() && key);
        else this.hear(message, own());
      } catch (error) {
        console.error('[LivePreview] Error parsing WebSocket message:', error);
      }
    });
    ws.on('pong', () => {
      const device = own();
      if (!device) return;
      device.isAlive = true;
      console.log(`[LivePreview] Received pong from ${device.deviceName}`);
    });
    ws.on('close', (code, reason) => {
      console.log(`[LivePreview] WebSocket closed: code=${code}, reason=${reason}`);
      leave();
    });
    ws.on('error', (error) => {
      console.error('[LivePreview] WebSocket error:', error);
      leave();
      ws.terminate();
    });
  }

  /** Gives the device's key. `oldKey` is the one under which this very socket is known already. */
  private register(ws: WebSocket, message: JsonObject, oldKey: string | undefined): string {
    const sentName = nonEmptyStringOr(message.deviceName, undefined);
    const osVersion = nonEmptyStringOr(message.osVersion, undefined);
    const kind = message.kind === 'browser' ? 'browser' : 'device';
    // Two tabs that both say "Chrome" share the key "browser Chrome", while two phones called
    // "iPhone" become "phone 1" and "phone 2".
    const key =
      kind === 'browser' ? `browser ${sentName ?? 'Browser'}` : `phone ${++this.phoneCounter}`;
    // A phone that greets again gets a new number. Left in place, its old entry would have the
    // same socket counted and written to twice.
    if (oldKey !== undefined && oldKey !== key) this.devices.delete(oldKey);
    const before = this.devices.get(key);
    this.devices.set(key, {
      ws,
      deviceName: sentName ?? 'Unknown Device',
      osVersion: osVersion ?? 'Unknown',
      connectedAt: new Date(),
      isAlive: true,
      kind,
    });
    // Comes after the new record is set, so the old socket's close event finds another socket
    // under the key and leaves the entry alone. A browser that repeats its greeting on one socket
    // finds itself here and must stay open.
    if (before && before.ws !== ws) closeQuietly(before.ws, 1000, 'replaced by a newer connection');
    console.log(`[LivePreview] Device connected: ${sentName} (iOS ${osVersion})`);
    ws.send(JSON.stringify({ type: 'connected', serviceName: this.serviceName }));
    return key;
  }

  /**
   * `device` is undefined for a socket that has not greeted. Its profiling is dropped, as there is
   * no record to merge it into.
   */
  private hear(message: JsonObject, device: ConnectedDevice | undefined): void {
    switch (message.type) {
      case 'preview_status':
        console.log(`[LivePreview] Preview status: ${message.status} - ${message.message}`);
        return;
      case 'profiling':
        if (device) this.mergeProfiling(device, message);
        return;
      case 'blendshape_clip':
        console.log(
          `[LivePreview] Blendshape clip received: ${asList(message.frames).length} frames`,
        );
        // Handed on as it came: `frames` is not checked here, so the handler has to cope with any
        // value.
        this.onClip?.(message);
        return;
      default:
        console.log('[LivePreview] Unknown message type:', message.type);
    }
  }

  private mergeProfiling(device: ConnectedDevice, { device: specs, perf }: JsonObject): void {
    const before = device.profiling;
    device.profiling = {
      device: merged(before?.device, specs),
      perf: merged(before?.perf, perf),
      updatedAt: Date.now(),
    };
    // Saved with each report, so none of the ways a device is removed has to save it first.
    this.lastProfiling = { deviceName: device.deviceName, ...device.profiling };
  }

  /**
   * Each device is tried by itself, so a closed or throwing socket costs only its own delivery.
   * Every device lands in exactly one of the two lists.
   */
  broadcast(message: JsonObject): BroadcastResult {
    const text = JSON.stringify(message);
    const delivered: string[] = [];
    const failed: BroadcastFailure[] = [];
    for (const { ws, deviceName, kind } of this.devices.values()) {
      const fail = (reason: string) =>
        failed.push({ deviceName, reason, incidental: kind === 'browser' });
      if (ws.readyState !== WebSocket.OPEN) {
        fail(`socket is ${socketStateNames[ws.readyState] ?? ws.readyState}, not open`);
        continue;
      }
      try {
        ws.send(text);
        delivered.push(deviceName);
      } catch (error) {
        console.error(`[LivePreview] Failed to send to ${deviceName}:`, error);
        fail(messageOf(error));
      }
    }
    const result = { delivered, failed, connected: this.count };
    console.log(`[LivePreview] ${describeBroadcastResult(result)}`);
    return result;
  }

  /** Keeps the companion apps' own idea of the connection fresh; they don't answer. */
  sendTime(): void {
    if (this.count === 0) return;
    const text = JSON.stringify({ type: 'ping', t: Date.now() });
    for (const { ws } of this.devices.values()) {
      // The empty callback swallows a failed send; a dead socket is left for `checkAlive` to
      // remove.
      if (ws.readyState === WebSocket.OPEN) ws.send(text, () => undefined);
    }
  }

  /** Drops whoever has not answered since the last call, and asks the others again. */
  checkAlive(): void {
    for (const [key, device] of this.devices) {
      if (device.isAlive) {
        device.isAlive = false;
        if (device.ws.readyState === WebSocket.OPEN) device.ws.ping(() => undefined);
        continue;
      }
      console.log(`[LivePreview] Device ${device.deviceName} timed out (no pong), removing`);
      // Removed before the socket is cut, so the close event that follows finds no entry and
      // reports no second departure.
      this.devices.delete(key);
      device.ws.terminate();
    }
  }

  /** Without a reason, the devices are left without a word. */
  disconnectAll(reason?: string): void {
    const devices = this.list();
    // Cleared first, so the count is 0 at once and the close events find nothing left to remove.
    this.devices.clear();
    for (const { ws } of devices) {
      try {
        if (reason === undefined) ws.close();
        else if (ws.readyState === WebSocket.OPEN) {
          // Has to go out before `close`, after which the socket takes no more messages.
          ws.send(JSON.stringify({ type: 'clear' }));
          ws.close(1000, reason);
        }
      } catch (error) {
        console.error('[LivePreview] Error disconnecting device:', error);
      }
    }
  }
}

/**
 * A throw must not get out: `register` still has to answer the new connection after closing the
 * old one.
 */
function closeQuietly(ws: WebSocket, code: number, reason: string): void {
  try {
    ws.close(code, reason);
  } catch {}
}

/** What would grow too long stays as it was. */
function merged(before: JsonObject | undefined, news: unknown): JsonObject | undefined {
  // Anything but an object is no news. The merge is shallow: `{ fps: 30, ms: 9 }` and then `{ fps:
  // 60 }` give `{ fps: 60, ms: 9 }`, while a nested object is replaced whole.
  if (!isObject(news)) return before;
  const report = { ...before, ...news };
  return JSON.stringify(report).length > longestReport ? before : report;
}
