/*
 * Builds and encrypts a project's package, sends it through the desktop bridge and remembers the
 * resulting library record under the project's path. The stored id decides between an update and a
 * new record. Failures do not throw: a refused or broken package ends the call before anything is
 * sent, and errors of the bridge are turned into a reply like those of the service. Success and
 * failure then take the same way through reading and storing the record.
 */
import { messageOf } from '../base/messageOf';
import type { ConsoleApiEnvelope, StudioFilterUploadRequest } from '../bridge/hostRecords';
import { encryptKelvraPackage } from '../document/package/kelvraCodec';
import { withPackageType } from '../document/package/packageType';
import type { ProjectRecord } from '../document/projectRecord';
import {
  forgetFilterCloudState,
  getFilterCloudState,
  type LibraryCloudState,
  updateFilterCloudState,
} from './cloudState';
import { consoleFailure } from './consoleFailure';
import { getStudioFiltersBridge } from './studioFilters';

export type PublishOptions = Pick<
  StudioFilterUploadRequest,
  'description' | 'categoryId' | 'media'
>;

export type PublishResult =
  | { readonly ok: true; readonly state?: LibraryCloudState; readonly version?: string }
  | { readonly ok: false; readonly error: string; readonly state?: LibraryCloudState };

/**
 * Puts the project into the author's library: a new record at first, then revisions of it. What may not
 * be exported is not sent either.
 */
export async function publishToLibrary(
  project: ProjectRecord,
  path: string | undefined,
  { description, categoryId, media }: PublishOptions = {},
): Promise<PublishResult> {
  const bridge = getStudioFiltersBridge();
  if (!bridge) return { ok: false, error: 'Publishing needs the desktop app.' };

  let bytes: Uint8Array;
  try {
    const { manifest, assets } = project;
    // Loaded on demand, so the package builder costs nothing until someone publishes.
    const { buildCheckedPackage } = await import('../document/package/packageBuildModule');
    const { contents, refusal } = buildCheckedPackage(withPackageType(manifest), assets);
    if (refusal) return { ok: false, error: refusal };
    bytes = await encryptKelvraPackage(contents);
  } catch (error) {
    return { ok: false, error: `Could not build the package: ${messageOf(error)}` };
  }

  const { name } = project;
  const filename = libraryFileName(project);
  const request = { description, categoryId, media, filename, bytes };
  const create = () => bridge.create({ ...request, name: name || 'Untitled filter' });

  // A project that was never saved has no path, so each publish of it creates a new record.
  let earlier = path ? getFilterCloudState(path) : undefined;
  let reply: ConsoleApiEnvelope;
  try {
    const id = earlier?.cloudFilterId;
    reply = await (id ? bridge.update({ ...request, id, name }) : create());
    // The remembered record no longer exists in the library, so its id is useless and a new record
    // takes its place within the same call.
    if (path && id && isGone(reply)) {
      forgetFilterCloudState(path);
      // Otherwise readRecord would fill gaps in the new reply with the version and ids of the lost
      // record.
      earlier = undefined;
      reply = await create();
    }
  } catch (error) {
    reply = { success: false, error: { code: 'HOST', message: messageOf(error) } };
  }

  const record = readRecord(reply, earlier);
  // Runs after a failure too, as long as an id is known from the reply or from before. Without an
  // id there is nothing to update later, so nothing is stored.
  const state = path && record.cloudFilterId ? rememberRecord(path, record, reply) : undefined;
  return reply.success
    ? { ok: true, state, version: record.version }
    : { ok: false, error: consoleFailure(reply, 'Upload failed.'), state };
}

/** The package's file name for the library. */
export function libraryFileName({ name }: Pick<ProjectRecord, 'name'>): string {
  // Runs of other characters become one dash, so at most one is left to cut at either end: '  Teal
  // & Orange 2 ' gives '-teal-orange-2-', then 'teal-orange-2'.
  const slug = name
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
  // A name without any a–z or digit leaves an empty slug.
  return `${slug || 'filter'}.kelvra`;
}

function isGone({ success, httpStatus, error }: ConsoleApiEnvelope): boolean {
  // Any other failure, such as a lost connection, must not count as gone, since the record would
  // then be forgotten and made twice.
  return !success && (httpStatus === 404 || error?.code === 'NOT_FOUND');
}

type LibraryRecord = Pick<LibraryCloudState, 'cloudFilterId' | 'filterId' | 'version'>;

/** What the service says about the record; what it leaves out stays as it was. */
function readRecord({ data }: ConsoleApiEnvelope, earlier?: LibraryRecord): LibraryRecord {
  // A failed reply may carry no data; the empty objects let the fields fall back to the earlier
  // ones.
  const { filter } = (data ?? {}) as { readonly filter?: Readonly<Record<string, unknown>> };
  const { id, version, filterId } = filter ?? {};
  return {
    cloudFilterId: id ? String(id) : (earlier?.cloudFilterId ?? ''),
    filterId: typeof filterId === 'string' ? filterId : earlier?.filterId,
    version: typeof version === 'string' ? version : earlier?.version,
  };
}

/** After a failed upload the record keeps its id, so that the next attempt updates it. */
function rememberRecord(path: string, record: LibraryRecord, { success }: ConsoleApiEnvelope) {
  // The upload time is added on success only, so a failure keeps that of the last good upload.
  return updateFilterCloudState(path, {
    ...record,
    status: success ? 'uploaded' : 'local-draft',
    ...(success && { uploadedAt: Date.now() }),
  });
}
