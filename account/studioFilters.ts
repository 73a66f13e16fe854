/*
 * Wraps the desktop bridge for the author's cloud library: listing, deleting and reading
 * categories. Outside the desktop app the bridge is absent, and each call then returns its own
 * fallback without asking anyone. Replies pass through one helper that turns a rejected promise
 * into a failed reply, and entries are checked before they go on. Callers therefore get a result
 * to read and need no catch for a failing host.
 */
import type { StudioFiltersApi } from '../bridge/channels';
import type { ConsoleApiEnvelope } from '../bridge/hostRecords';
import { consoleFailure } from './consoleFailure';

/** One filter of the author's cloud library. */
export interface LibraryFilter {
  readonly id: string;
  readonly name: string;
  readonly filterId?: string;
  readonly filename?: string;
  /** The library's revision. */
  readonly version?: string;
  /**
   * Only its length is used for the revision count, so the entries stay untyped.
   */
  readonly versions?: readonly unknown[];
  /** In bytes. */
  readonly fileSize?: number;
  readonly updatedAt?: string;
  readonly thumbnailUrl?: string;
  readonly assetStoreStatus?: string;
}

export interface LibraryCategory {
  readonly id: string;
  readonly name: string;
}

/**
 * A failure carries an empty list as well, so filters can be read without checking ok first.
 */
export type LibraryList =
  | { readonly ok: true; readonly filters: readonly LibraryFilter[] }
  | { readonly ok: false; readonly error: string; readonly filters: readonly [] };

export type DeleteOutcome = { readonly ok: true } | { readonly ok: false; readonly error: string };

export function getStudioFiltersBridge(): StudioFiltersApi | undefined {
  return window.kelvraStudioFilters;
}

export async function listLibraryFilters(): Promise<LibraryList> {
  const bridge = getStudioFiltersBridge();
  if (!bridge) return { ok: false, error: 'The library needs the desktop app.', filters: [] };
  const reply = await answered(bridge.list());
  if (!reply.success) {
    return { ok: false, error: consoleFailure(reply, 'Could not load your library.'), filters: [] };
  }
  // Entries without a text id and name are dropped one by one. Data that is no list counts as an
  // empty library, not as an error.
  return { ok: true, filters: Array.isArray(reply.data) ? reply.data.filter(isNamedRecord) : [] };
}

export async function deleteLibraryFilter(id: string): Promise<DeleteOutcome> {
  const bridge = getStudioFiltersBridge();
  if (!bridge) return { ok: false, error: 'Needs the desktop app.' };
  const reply = await answered(bridge.remove(id));
  return reply.success
    ? { ok: true }
    : { ok: false, error: consoleFailure(reply, 'Delete failed.') };
}

/**
 * A failure is not reported: no bridge, a refusal without data and a malformed reply all give an
 * empty list.
 */
export async function fetchLibraryCategories(): Promise<readonly LibraryCategory[]> {
  const bridge = getStudioFiltersBridge();
  if (!bridge) return [];
  const { data } = await answered(bridge.categories());
  const { categories } = (data ?? {}) as { readonly categories?: unknown };
  if (!Array.isArray(categories)) return [];
  // Copies the two known fields, so whatever else the service sends does not travel on.
  return categories.filter(isNamedRecord).map(({ id, name }) => ({ id, name }));
}

/** A host that could not answer counts as a refusal without a message. */
function answered(reply: Promise<ConsoleApiEnvelope>): Promise<ConsoleApiEnvelope> {
  // With no error in the reply, consoleFailure picks the caller's fallback text.
  return reply.catch(() => ({ success: false }));
}

function isNamedRecord(entry: unknown): entry is LibraryCategory {
  // The empty object keeps a null entry from throwing here. Id and name are the only fields
  // checked.
  const { id, name } = (entry ?? {}) as Partial<LibraryCategory>;
  return typeof id === 'string' && typeof name === 'string';
}
