/*
 * Keeps the records of filters in one JSON file and takes in their files by a two-step upload.
 * `create` and `update` answer with a preview of the record and one address per file; behind each
 * address stands a ticket in memory with the expected size and the change to make. `receive`
 * spends the ticket, writes the bytes to a draft and only then applies that change, so a record
 * doesn't claim a version whose package never came. Before that, `create` has stored a bare record
 * without a version. `change` checks no owner, so its callers first go through `find` or hold a
 * ticket.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { mkdir, readFile, rename, rm } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { extname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { JsonFile } from './jsonFile';
import { Refusal } from './reply';

interface Revision {
  readonly version: string;
  readonly fileSize: number;
  readonly createdAt: string;
}

interface FilterRecord {
  readonly id: string;
  readonly accountId: string;
  readonly filterId: string;
  readonly name: string;
  readonly description: string;
  readonly categoryId?: string;
  readonly filename: string;
  readonly fileSize: number;
  readonly version?: string;
  readonly versions: readonly Revision[];
  readonly updatedAt: string;
  readonly assetStoreStatus: string;
  readonly pictures: Readonly<Partial<Record<PictureName, string>>>;
}

type PictureName = (typeof pictureNames)[number];

export interface FilterRequest {
  readonly name?: string;
  readonly description?: string;
  readonly filename: string;
  readonly fileSize: number;
  readonly categoryId?: string;
  readonly pictures: readonly (readonly [PictureName, FileDescriptor])[];
}

interface FileDescriptor {
  readonly filename: string;
  readonly fileSize: number;
}

/** Leave to send one file, once. The record changes when the file has arrived. */
interface UploadTicket {
  readonly filterId: string;
  readonly file: string;
  readonly fileSize: number;
  readonly expires: number;
  /**
   * A function of the record as it is on arrival, not a ready value, since other uploads may have
   * changed the record after the ticket was made.
   */
  readonly changes: (record: FilterRecord) => Partial<FilterRecord>;
}

export const pictureNames = ['thumbnail', 'mobilePreview', 'filterPreview'] as const;

export const categories = ['Beauty', 'Makeup', 'Colour', 'Fun', 'Games', 'Backgrounds'].map(
  (name) => ({ id: name.toLowerCase(), name }),
);

const ticketLifetimeMs = 15 * 60_000;

/**
 * Keys are lower case, so file names are lowered before they are stored: 'Cover.PNG' is kept as
 * 'cover.png' and sent as image/png.
 */
const pictureTypes: Partial<Record<string, string>> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
};

/** Each account's filters, with their packages and pictures in one folder a filter. */
export class FilterLibrary {
  private readonly records: JsonFile<readonly FilterRecord[]>;
  private readonly tickets = new Map<string, UploadTicket>();

  /** `origin` is where the files are sent to and fetched from. */
  constructor(
    private readonly dataFolder: string,
    private readonly origin: () => string,
  ) {
    this.records = new JsonFile(join(dataFolder, 'filters.json'), []);
  }

  list(accountId: string) {
    const own = this.records.read().filter((record) => record.accountId === accountId);
    const newestFirst = own.sort((a, b) => b.updatedAt.localeCompare(a.updatedAt));
    return newestFirst.map((record) => this.shown(record));
  }

  create(accountId: string, request: FilterRequest) {
    const id = randomUUID();
    const stem = request.filename.replace(/\.kelvra$/, '');
    const record: FilterRecord = {
      id,
      accountId,
      filterId: `${stem}-${id.slice(0, 4)}`,
      name: request.name || 'Untitled filter',
      description: request.description ?? '',
      categoryId: request.categoryId,
      filename: request.filename,
      fileSize: 0,
      versions: [],
      updatedAt: new Date().toISOString(),
      assetStoreStatus: 'unpublished',
      pictures: {},
    };
    this.records.update((records) => [...records, record]);
    return this.awaitFiles(record, request);
  }

  update(accountId: string, id: string, request: FilterRequest) {
    return this.awaitFiles(this.find(accountId, id), request);
  }

  submit(accountId: string, id: string) {
    this.find(accountId, id);
    return this.shown(this.change(id, () => ({ assetStoreStatus: 'submitted' })));
  }

  async remove(accountId: string, id: string): Promise<void> {
    this.find(accountId, id);
    // The record goes first, so a failure while deleting the folder can't leave a listed filter
    // without its files.
    this.records.update((records) => records.filter((record) => record.id !== id));
    await rm(this.folderOf(id), { recursive: true, force: true });
  }

  async receive(ticketId: string, request: IncomingMessage): Promise<void> {
    const ticket = this.tickets.get(ticketId);
    if (!ticket || ticket.expires < Date.now()) {
      throw new Refusal(403, 'UPLOAD_EXPIRED', 'This upload address is no longer valid.');
    }
    // A missing header gives NaN, which equals nothing, and is refused too. The ticket is still
    // there after this refusal, so the upload can be tried again with the right length.
    if (Number(request.headers['content-length']) !== ticket.fileSize) {
      throw new Refusal(400, 'WRONG_SIZE', 'The file is not of the announced size.');
    }
    // Spent before the first await, so a second request with the same ticket is refused even while
    // the first is still sending. An upload that breaks off needs a new ticket.
    this.tickets.delete(ticketId);
    const folder = this.folderOf(ticket.filterId);
    const draft = join(folder, `${ticketId}.part`);
    await mkdir(folder, { recursive: true });
    try {
      await pipeline(request, createWriteStream(draft, { mode: 0o600 }));
      // Comes before the rename because it throws when the filter was removed during the upload;
      // the draft is then deleted and takes no file's place.
      this.change(ticket.filterId, ticket.changes);
      await rename(draft, join(folder, ticket.file));
    } catch (error) {
      await rm(draft, { force: true });
      throw error;
    }
  }

  async thumbnail(id: string) {
    const record = this.records.read().find((other) => other.id === id);
    // The file on disk has no extension, so the type comes from the name that was announced. A
    // record without a thumbnail, or with an extension not in the table, ends in the same 404 as
    // an unknown id.
    const type = pictureTypes[extname(record?.pictures.thumbnail ?? '')];
    if (!type) throw notFound();
    return { type, bytes: await readFile(join(this.folderOf(id), 'thumbnail')) };
  }

  /** The record as it will be, and where its files go. */
  private awaitFiles(record: FilterRecord, request: FilterRequest) {
    const { name, description, filename, fileSize } = request;
    // Runs twice: now for the preview and again when the package arrives. With one version stored,
    // two open updates both preview '2'; the first to arrive becomes 2 and the later one 3. An
    // empty name keeps the current one, while an empty description replaces it.
    const packageChanges = (current: FilterRecord) => {
      const version = String(current.versions.length + 1);
      const updatedAt = new Date().toISOString();
      return {
        name: name || current.name,
        description: description ?? current.description,
        categoryId: request.categoryId ?? current.categoryId,
        filename,
        fileSize,
        version,
        versions: [...current.versions, { version, fileSize, createdAt: updatedAt }],
        updatedAt,
      };
    };
    const addresses = request.pictures.map(([picture, file]) => [
      `${picture}UploadUrl`,
      this.openUpload(record.id, picture, file.fileSize, (current) => ({
        pictures: { ...current.pictures, [picture]: file.filename.toLowerCase() },
      })),
    ]);
    return {
      filter: this.shown({ ...record, ...packageChanges(record) }),
      uploadUrl: this.openUpload(record.id, 'package.kelvra', fileSize, packageChanges),
      ...Object.fromEntries(addresses),
    };
  }

  private openUpload(
    filterId: string,
    file: string,
    fileSize: number,
    changes: UploadTicket['changes'],
  ): string {
    const ticketId = randomBytes(24).toString('base64url');
    const expires = Date.now() + ticketLifetimeMs;
    this.tickets.set(ticketId, { filterId, file, fileSize, expires, changes });
    return `${this.origin()}/uploads/${ticketId}`;
  }

  private find(accountId: string, id: string): FilterRecord {
    const record = this.records.read().find((other) => other.id === id);
    // An unknown id and another account's filter get the same answer.
    if (record?.accountId !== accountId) throw notFound();
    return record;
  }

  private change(id: string, changes: UploadTicket['changes']): FilterRecord {
    let changed: FilterRecord | undefined;
    this.records.update((records) =>
      records.map((record) => {
        if (record.id !== id) return record;
        changed = { ...record, ...changes(record) };
        return changed;
      }),
    );
    if (!changed) throw notFound();
    return changed;
  }

  /**
   * Leaves out the owner and the picture names. The version in the address gives the thumbnail a
   * new address with each new package, so a picture cached for the last one isn't shown again.
   */
  private shown({ accountId: _owner, pictures, ...record }: FilterRecord) {
    const address = `${this.origin()}/thumbnails/${record.id}?rev=${record.version}`;
    return { ...record, thumbnailUrl: pictures.thumbnail && address };
  }

  private folderOf(id: string): string {
    return join(this.dataFolder, 'filters', id);
  }
}

function notFound(): Refusal {
  return new Refusal(404, 'NOT_FOUND', 'This filter is not in your library.');
}
