/*
 * Maps the addresses of the filter library to `FilterLibrary` methods. Handlers for records take
 * the account from the session and pass its id along, so the library can check the owner, while an
 * upload names no account: the ticket id in its address is enough. Bodies are turned into a
 * `FilterRequest` here, so the library gets file names as text and sizes as whole numbers.
 */
import { categories, type FilterRequest, pictureNames } from './filterLibrary';
import { dataReply, Refusal, type Reply } from './reply';
import { apiPath, type Call, type Route, readJson, signedInAccount, textOr } from './routing';

const listPath = apiPath('studio/filters');
const filterPath = apiPath('studio/filters/([^/]+)');

export const libraryRoutes: readonly Route[] = [
  ['GET', listPath, (call) => dataReply(call.library.list(signedInAccount(call).id))],
  ['GET', apiPath('studio/filters/categories'), listCategories],
  ['POST', listPath, createFilter],
  ['PUT', filterPath, updateFilter],
  ['DELETE', filterPath, deleteFilter],
  ['POST', apiPath('studio/filters/([^/]+)/submit'), submitFilter],
  ['PUT', /^\/uploads\/([\w-]+)$/, receiveFile],
  ['GET', /^\/thumbnails\/([\w-]+)$/, sendThumbnail],
];

function listCategories(call: Call): Reply {
  // The list is the same for everyone; the call is here to refuse a request without a session.
  signedInAccount(call);
  return dataReply({ categories });
}

async function createFilter(call: Call): Promise<Reply> {
  const { id } = signedInAccount(call);
  return dataReply(call.library.create(id, await readFilterRequest(call)));
}

async function updateFilter(call: Call): Promise<Reply> {
  const { id } = signedInAccount(call);
  return dataReply(call.library.update(id, call.part, await readFilterRequest(call)));
}

async function deleteFilter(call: Call): Promise<Reply> {
  await call.library.remove(signedInAccount(call).id, call.part);
  return dataReply(null);
}

function submitFilter(call: Call): Reply {
  return dataReply(call.library.submit(signedInAccount(call).id, call.part));
}

async function receiveFile({ library, request, part }: Call): Promise<Reply> {
  await library.receive(part, request);
  return dataReply(null);
}

async function sendThumbnail({ library, part }: Call): Promise<Reply> {
  const { type, bytes } = await library.thumbnail(part);
  // The type was derived from a file name, not from the bytes, so browsers are told not to guess
  // another.
  const headers = { 'Content-Type': type, 'X-Content-Type-Options': 'nosniff' };
  return { status: 200, headers, body: bytes };
}

async function readFilterRequest({ request }: Call): Promise<FilterRequest> {
  const body = await readJson(request);
  // A field that wasn't sent stays undefined, which lets an update keep the record's value.
  const optional = (key: string) => (body[key] === undefined ? undefined : textOr(body[key]));
  return {
    ...fileDescriptor(body),
    name: optional('name'),
    description: optional('description'),
    categoryId: optional('categoryId'),
    pictures: pictureNames
      .filter((name) => body[name] !== undefined)
      .map((name) => [name, fileDescriptor(body[name])]),
  };
}

function fileDescriptor(value: unknown) {
  // `null` is read as an object without fields, so it meets the refusal below instead of a
  // TypeError; a picture sent as null ends there too.
  const { filename, fileSize } = (value ?? {}) as { filename?: unknown; fileSize?: unknown };
  if (typeof filename !== 'string' || !filename || !Number.isSafeInteger(fileSize)) {
    throw new Refusal(400, 'INVALID_INPUT', 'A file needs a name and a size.');
  }
  return { filename, fileSize: fileSize as number };
}
