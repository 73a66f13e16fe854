/*
 * Runs installBridge against a fake link, an event emitter with mocked `invoke` and `send`, and
 * gathers what it exposes in a plain page object. The tests then call the exposed methods and
 * check what reached the link, or emit on the link and check what reached the callback.
 */
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import type { BridgeGlobals, HostApi } from './channels';
import type { HostLink } from './hostLink';
import { installBridge } from './installBridge';

/**
 * Builds a new link and page on each call, so no listener or call count carries over between
 * tests. `reply` is what a request resolves with.
 */
function install(reply: unknown = { result: null }) {
  const events = new EventEmitter();
  const invoke = vi.fn(async () => reply);
  const send = vi.fn();
  const page: BridgeGlobals = {};
  const link = Object.assign(events, { invoke, send }) as unknown as HostLink;
  installBridge(link, (name, api) => Object.assign(page, { [name]: api }));
  return { events, invoke, send, page, hostApi: page.hostApi as HostApi };
}

test('requests forward their arguments and fail with the bare message', async () => {
  const { hostApi, invoke } = install({ failure: 'ENOENT: no such file' });
  // The anchors matter: any prefix before the message would fail the match.
  await expect(hostApi.saveFile('a.kelvraproj', [])).rejects.toThrow(/^ENOENT: no such file$/);
  expect(invoke).toHaveBeenCalledWith('dialog:saveFile', 'a.kelvraproj', []);
});

test('subscriptions hear the payload alone until they end', () => {
  const { page, hostApi, events, send } = install();
  const heard = vi.fn();
  const end = [hostApi.onPreviewState(heard), page.kelvraAi?.onEvent('run-1', heard)];
  // The empty object takes the place of the event argument that a listener gets first; callbacks
  // must hear only what follows it.
  events.emit('preview:state', {}, 'state');
  events.emit('ai:event:run-1', {}, 'token');
  for (const stop of end) stop?.();
  events.emit('preview:state', {}, 'late');
  expect(heard.mock.calls).toEqual([['state'], ['token']]);
  hostApi.notifyDirty('yes' as unknown as boolean);
  expect(send).toHaveBeenCalledWith('window:setDirty', true);
});

test('the close guard answers each question, with null for a failure, and signs off', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { hostApi, events, send } = install();
  const remove = hostApi.onCloseRequest((action) => {
    if (action === 'save') throw new Error('disk full');
    return { dirty: true, name: 'Hat' };
  });
  events.emit('window:closeGuard', {}, { requestId: 1, action: 'query' });
  events.emit('window:closeGuard', {}, { requestId: 2, action: 'save' });
  // Replies come asynchronously, so the guard may go only after three sends: the ready signal and
  // one reply for each of the two questions.
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(3));
  remove();
  expect(send.mock.calls).toEqual([
    ['window:closeGuardReady', true],
    ['window:closeGuardReply', 1, { dirty: true, name: 'Hat' }],
    ['window:closeGuardReply', 2, null],
    ['window:closeGuardReady', false],
  ]);
});
