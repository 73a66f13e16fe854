/*
 * Tests publishing together with the stored cloud state, with a fake localStorage and a fake host
 * bridge in place of the real ones. Each test queues the replies it expects to use; the bridge
 * records every request and hands out the replies in order. The assertions then compare the calls
 * made, the result returned and the state left in storage.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ConsoleApiEnvelope, StudioFilterUploadRequest } from '../bridge/hostRecords';
import { defaultManifest, withProjectName } from '../document/manifest/defaultManifest';
import { decryptKelvraPackage } from '../document/package/kelvraCodec';
import type { ProjectRecord } from '../document/projectRecord';
import {
  getFilterCloudState,
  getFilterCloudStatus,
  projectCloudBadge,
  renameFilterCloudState,
} from './cloudState';
import { libraryFileName, publishToLibrary } from './publishToLibrary';

const storageKey = 'kelvra-studio-filter-cloud-state';
const stored = new Map<string, string>();
const sent: [call: string, request: StudioFilterUploadRequest][] = [];
let replies: ConsoleApiEnvelope[] = [];

/**
 * Makes one bridge method. It records the request before it answers, and a call for which no reply
 * is queued fails the test.
 */
const answer = (call: string) => async (request: StudioFilterUploadRequest) => {
  sent.push([call, request]);
  return replies.shift() ?? expect.fail('one call too many');
};
/**
 * Reads and empties the record of calls, so each use lists only what was sent since the last one.
 * A request with an id reads 'update 1', one without just 'create'.
 */
const calls = () => sent.splice(0).map(([call, { id }]) => (id ? `${call} ${id}` : call));
const record = (id: string, version: string) => ({ filter: { id, version, filterId: `f-${id}` } });

const project: ProjectRecord = {
  version: '1.0',
  id: '8e6b9a53-5d1c-4a55-8f0e-2d0c2a1f7b11',
  name: 'My Cool Filter!',
  created: 1,
  modified: 1,
  manifest: withProjectName(defaultManifest, 'My Cool Filter!'),
  assets: [],
};

beforeEach(() => {
  // The map and the stubs are shared by all tests, so what one has stored must go before the next.
  stored.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  vi.stubGlobal('window', {
    kelvraStudioFilters: { create: answer('create'), update: answer('update') },
  });
});

test('a project keeps one library record through failures, and gets a new one when it is gone', async () => {
  const uploadFailed = { code: 'UPLOAD_FAILED', message: 'upload PUT failed: HTTP 500' };
  // The upload fails after the service has made the record, so the reply carries both an error and
  // an id. That id has to be kept, or the next attempt would create a second record.
  replies = [{ success: false, error: uploadFailed, data: record('1', '1') }];
  expect(await publishToLibrary(project, '/a')).toMatchObject({
    ok: false,
    error: uploadFailed.message,
    state: { cloudFilterId: '1', status: 'local-draft' },
  });
  const [, request] = sent[0]!;
  expect(request).toMatchObject({ name: 'My Cool Filter!', filename: 'my-cool-filter.kelvra' });
  // The bytes are decrypted again to show that the package really holds this project.
  expect((await decryptKelvraPackage(request.bytes)).manifest.name).toBe('My Cool Filter!');

  replies = [{ success: true, data: record('1', '2') }];
  expect(await publishToLibrary(project, '/a')).toMatchObject({ ok: true, version: '2' });
  expect(calls()).toEqual(['create', 'update 1']);
  expect(projectCloudBadge('/a')).toEqual({ label: 'Uploaded · rev 2', tone: 'uploaded' });

  replies = [{ success: false, error: { code: 'NETWORK', message: 'refused' } }];
  await publishToLibrary(project, '/a');
  // A reply without data leaves the known version 2 in place; only the status falls back.
  expect(getFilterCloudState('/a')).toMatchObject({ version: '2', status: 'local-draft' });

  // The update finds no record, so the same publish call goes on to create one and uses up both
  // replies.
  replies = [
    { success: false, httpStatus: 404 },
    { success: true, data: { filter: { id: '9' } } },
  ];
  // The new record came without a version, and the 2 of the lost one must not show up here.
  expect(await publishToLibrary(project, '/a')).toMatchObject({ ok: true, version: undefined });
  expect(calls()).toEqual(['update 1', 'update 1', 'create']);
  expect(projectCloudBadge('/a')).toEqual({ label: 'Uploaded', tone: 'uploaded' });
});

test('an unsaved project leaves no trace; a broken one is not sent', async () => {
  replies = [{ success: true, data: record('1', '1') }];
  expect(await publishToLibrary(project, undefined)).toMatchObject({ ok: true, version: '1' });
  // Without a path there is no key to remember the record under.
  expect(stored.size).toBe(0);
  const broken = { ...project, manifest: {} as ProjectRecord['manifest'] };
  expect(await publishToLibrary(broken, '/a')).toMatchObject({
    error: expect.stringMatching(/^Could not build the package: ./),
  });
  // The manifest can be built but is refused: its media layer names an asset that the project does
  // not have.
  const layers = [{ id: 'leaf', type: 'media', source: 'gone', attachment: 'frame' }];
  const unfinished = { ...project, manifest: { ...project.manifest, layers } } as ProjectRecord;
  expect(await publishToLibrary(unfinished, '/a')).toEqual({
    ok: false,
    error: expect.stringMatching(/^Media layer "leaf" needs an image/),
  });
  // The one call is that of the unsaved project; neither of the other two reached the bridge.
  expect(calls()).toEqual(['create']);
  expect(stored.size).toBe(0);
});

test('the cloud state follows a project to its new path and survives damage', () => {
  const state = { cloudFilterId: '1', status: 'uploaded', version: '3', assetStore: null };
  stored.set(storageKey, JSON.stringify({ '/a': state, '/b': null }));
  renameFilterCloudState('/a', '/c');
  // A path without an entry must not disturb what '/c' has just received.
  renameFilterCloudState('/none', '/c');
  expect(JSON.parse(stored.get(storageKey)!)).toEqual({ '/c': state });
  // Broken JSON, a list and a bare number are all read as no state at all.
  for (const text of ['{', '[]', '3']) {
    stored.set(storageKey, text);
    expect(getFilterCloudStatus('/c')).toBe('local-draft');
  }
});

test.each([
  ['', 'filter.kelvra'],
  ['¡éü!', 'filter.kelvra'],
  ['  Teal & Orange 2 ', 'teal-orange-2.kelvra'],
])('the project "%s" is uploaded as %s', (name, fileName) => {
  expect(libraryFileName({ name })).toBe(fileName);
});
