const tickMs = 8;

/** The next animation frame, or a short timer where there are none. */
export function requestFrame(callback: (now: number) => void): number {
  if (typeof globalThis.requestAnimationFrame === 'function')
    return requestAnimationFrame(callback);
  return Number(setTimeout(() => callback(performance.now()), tickMs));
}

export function cancelFrame(request: number): void {
  if (typeof globalThis.cancelAnimationFrame === 'function') cancelAnimationFrame(request);
  else clearTimeout(request);
}
