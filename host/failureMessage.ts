/** The text of whatever was thrown, or the fallback when it carries none. */
export function failureMessage(error: unknown, fallback = 'Unknown error'): string {
  return (error instanceof Error ? error.message : String(error ?? '')) || fallback;
}
