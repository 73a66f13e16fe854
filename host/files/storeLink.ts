import { previewExtensionStoreHost } from '../../bridge/previewExtension';

/** The address to open when the text is a secure link to the extension store, else undefined. */
export function storeLink(text: unknown): string | undefined {
  if (typeof text !== 'string' || !URL.canParse(text)) return undefined;
  const url = new URL(text);
  return url.protocol === 'https:' && url.host === previewExtensionStoreHost ? url.href : undefined;
}
