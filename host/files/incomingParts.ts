import type { WebContents } from 'electron';

/** What pages have sent ahead of the end of a large file, by page and file. */
const incoming = new WeakMap<WebContents, Map<string, Uint8Array[]>>();

export function keepFilePart(page: WebContents, id: string, bytes: Uint8Array): void {
  let files = incoming.get(page);
  if (!files) {
    files = new Map();
    incoming.set(page, files);
    // A page that is left never sends the rest.
    page.once('did-navigate', () => incoming.delete(page));
  }
  files.set(id, [...(files.get(id) ?? []), bytes]);
}

/** Hands over a file in the order in which its parts came. Without an id, its end is all of it. */
export function takeFileParts(
  page: WebContents,
  id: string | undefined,
  end: Uint8Array,
): readonly Uint8Array[] {
  if (id === undefined) return [end];
  const files = incoming.get(page);
  const parts = files?.get(id);
  if (!parts) throw new Error('A part of the file was lost on its way.');
  files?.delete(id);
  return [...parts, end];
}
