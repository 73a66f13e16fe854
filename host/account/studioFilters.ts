/*
 * Lists, creates, updates, deletes and submits an author's filters through `consoleRequest`, which
 * adds the session token. Creating and updating take two stages: the record is sent first as JSON
 * with names and sizes, and its reply brings the addresses to which `uploadFiles` then sends the
 * bytes. The package must arrive for the call to succeed, whereas a picture that fails is merely
 * named in the result.
 */
import type {
  ConsoleApiEnvelope,
  NamedBytes,
  StudioFilterUploadRequest,
} from '../../bridge/hostRecords';
import { asBytes } from '../bytes';
import { consoleRequest, putToUploadUrl } from './consoleClient';

interface UploadReply {
  readonly filter?: unknown;
  readonly uploadUrl?: string;
  readonly thumbnailUploadUrl?: string;
  readonly mobilePreviewUploadUrl?: string;
  readonly filterPreviewUploadUrl?: string;
}

type Media = NonNullable<StudioFilterUploadRequest['media']>;

const filtersPath = '/customer/studio/filters';
/**
 * Encoding keeps an id within one path segment: "a/b" becomes "a%2Fb".
 */
const filterPath = (id: string) => `${filtersPath}/${encodeURIComponent(id)}`;
const mediaNames = ['thumbnail', 'mobilePreview', 'filterPreview'] as const;

export function listStudioFilters(): Promise<ConsoleApiEnvelope> {
  return consoleRequest(filtersPath);
}

/** Categories are a convenience: without them the list is empty, never a failure. */
export async function listFilterCategories(): Promise<ConsoleApiEnvelope> {
  const { success, data, httpStatus } = await consoleRequest(`${filtersPath}/categories`);
  // The reply may hold the array itself or an object with `categories`; absent or null data gives
  // `undefined` and so an empty list.
  const listed = Array.isArray(data) ? data : (data as { categories?: unknown } | null)?.categories;
  const categories = success && Array.isArray(listed) ? listed : [];
  return { success: true, data: { categories }, httpStatus };
}

export async function createStudioFilter(
  request: StudioFilterUploadRequest,
): Promise<ConsoleApiEnvelope> {
  const { name, description = '', filename, bytes } = request;
  const reply = await consoleRequest(filtersPath, {
    method: 'POST',
    body: JSON.stringify({
      name,
      description,
      filename,
      fileSize: bytes.length,
      ...optionalFields(request),
    }),
  });
  const result = await uploadFiles(reply, request);
  // Without a record there is nothing to add, so a refusal by the service goes back unchanged.
  if (result.success || !reply.success) return result;
  // The record exists by now: its id lets the next attempt update it.
  const { filter } = (reply.data ?? {}) as UploadReply;
  // `result` still says that the upload failed; only the record and the status of the first stage
  // are added.
  return { ...result, data: { filter }, httpStatus: reply.httpStatus };
}

export async function updateStudioFilter(
  request: StudioFilterUploadRequest,
): Promise<ConsoleApiEnvelope> {
  // Unlike in `createStudioFilter`, `description` gets no default: left `undefined`, it is missing
  // from the JSON text instead of being sent as an empty one.
  const { id = '', name, description, filename, bytes } = request;
  const reply = await consoleRequest(filterPath(id), {
    method: 'PUT',
    body: JSON.stringify({
      filename,
      fileSize: bytes.length,
      name,
      description,
      ...optionalFields(request),
    }),
  });
  return uploadFiles(reply, request);
}

export function deleteStudioFilter(id: string): Promise<ConsoleApiEnvelope> {
  return consoleRequest(filterPath(id), { method: 'DELETE' });
}

export function submitStudioFilter(id: string, body: unknown): Promise<ConsoleApiEnvelope> {
  return consoleRequest(`${filterPath(id)}/submit`, { method: 'POST', body: JSON.stringify(body) });
}

/** What is absent here stays out of the JSON text. */
function optionalFields({ categoryId, media = {} }: StudioFilterUploadRequest) {
  const descriptors = mediaNames.map((name) => [name, mediaDescriptor(media[name])] as const);
  // An empty `categoryId` becomes `undefined`, and `JSON.stringify` drops such fields. A request
  // with just a thumbnail therefore sends neither `mobilePreview` nor `filterPreview`.
  return { categoryId: categoryId || undefined, ...Object.fromEntries(descriptors) };
}

function mediaDescriptor(file: NamedBytes | undefined) {
  return file && { filename: file.filename, fileSize: file.bytes.length };
}

/** Sends the package and its pictures to the addresses that came with the record. */
async function uploadFiles(
  reply: ConsoleApiEnvelope,
  { bytes, media = {} }: StudioFilterUploadRequest,
): Promise<ConsoleApiEnvelope> {
  if (!reply.success) return reply;
  const data = (reply.data ?? {}) as UploadReply;
  // A reply without an address counts as a failed upload; its empty error turns into "upload
  // failed" below.
  const upload = data.uploadUrl
    ? await putToUploadUrl(data.uploadUrl, asBytes(bytes))
    : { ok: false as const, error: '' };
  if (!upload.ok) {
    const message = upload.error || 'upload failed';
    return { success: false, error: { code: 'UPLOAD_FAILED', message } };
  }
  // Pictures go only after the package has arrived, and their failures leave `success` true.
  const mediaFailed = await uploadFilterMedia(data, media);
  return {
    success: true,
    data: { filter: data.filter, mediaFailed },
    httpStatus: reply.httpStatus,
  };
}

async function uploadFilterMedia(data: UploadReply, media: Media): Promise<string[]> {
  const failed: string[] = [];
  for (const name of mediaNames) {
    // The key is built from the name, "thumbnail" giving `thumbnailUploadUrl`, so `mediaNames` and
    // the fields of `UploadReply` must change together.
    const url = data[`${name}UploadUrl`];
    const file = media[name];
    // A picture is tried only when it has both an address and bytes, so the result names those
    // that were sent and failed.
    if (!url || !file) continue;
    const { ok } = await putToUploadUrl(url, asBytes(file.bytes));
    if (!ok) failed.push(name);
  }
  return failed;
}
