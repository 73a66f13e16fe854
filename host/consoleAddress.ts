/** Base address of the maker's console service; request paths are appended to it as they are. */
export const consoleBaseUrl =
  process.env.KELVRA_CONSOLE_API || 'https://console.kelvra.example/api/v1';

/** Where library thumbnails come from; empty when the address is malformed. */
export const consoleOrigin = URL.canParse(consoleBaseUrl) ? new URL(consoleBaseUrl).origin : '';

/** A service that takes a question and stays silent is as good as one that can't be reached. */
export const answerLimitMs = 10_000;
