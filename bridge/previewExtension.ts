/** The preview extension's page in the browser's extension store. */
export const previewExtensionStoreUrl = 'https://chromewebstore.google.com/search/kelvra';

/** The one host whose pages the program opens in the system's browser. */
export const previewExtensionStoreHost = new URL(previewExtensionStoreUrl).host;
