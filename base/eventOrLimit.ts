/** Resolves with the first of the events, or after the limit at the latest. */
export function eventOrLimit(
  target: EventTarget,
  types: readonly string[],
  limitMs: number,
): Promise<void> {
  return new Promise((resolve) => {
    const listening = new AbortController();
    const finish = () => {
      clearTimeout(limit);
      listening.abort();
      resolve();
    };
    const limit = setTimeout(finish, limitMs);
    for (const type of types) target.addEventListener(type, finish, { signal: listening.signal });
  });
}
