import { failureMessage } from './failureMessage';

/** `fetch` hides what went wrong ("connection refused") behind "fetch failed". */
export function networkFailure(error: unknown, fallback: string): string {
  const cause = error instanceof Error ? error.cause : undefined;
  // A host with several addresses fails once for each of them.
  const reason = cause instanceof AggregateError ? cause.errors[0] : cause;
  return failureMessage(reason, '') || failureMessage(error, fallback);
}
