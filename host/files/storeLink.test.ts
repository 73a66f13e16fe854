/*
 * Checks that `storeLink` gives the store's address back unchanged and refuses anything else.
 */
import { expect, test } from 'vitest';
import { previewExtensionStoreHost, previewExtensionStoreUrl } from '../../bridge/previewExtension';
import { storeLink } from './storeLink';

test('only secure links to the extension store are opened', () => {
  expect(storeLink(previewExtensionStoreUrl)).toBe(previewExtensionStoreUrl);
  // In the second, the store's name merely begins a longer host; in the third, it is a user name
  // before the `@`.
  const refused = [
    `http://${previewExtensionStoreHost}/`,
    `https://${previewExtensionStoreHost}.example.com/`,
    `https://${previewExtensionStoreHost}@example.com/`,
    `https://${previewExtensionStoreHost}:8443/`,
    'not a link',
    7,
  ];
  for (const text of refused) expect(storeLink(text), String(text)).toBeUndefined();
});
