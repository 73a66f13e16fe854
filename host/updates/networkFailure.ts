import { failureMessage } from '../failureMessage';

/** `fetch` hides what went wrong ("connection refused") behind "fetch failed". */
export function networkFailure(error: unknown, fallback: string): string {
  const cause = error instanceof Error ? error.cause : undefined;
  return failureMessage(cause, '') || failureMessage(error, fallback);
}
