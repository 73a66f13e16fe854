const longestHoldMs = 10;

/**
 * For long jobs on the page's thread: call the result after every slice of work, and it lets the
 * page draw and answer whenever the job has held it for most of a frame.
 */
export function pageBreaks(): () => Promise<void> | undefined {
  let heldSince = performance.now();
  return () => {
    if (performance.now() - heldSince < longestHoldMs) return undefined;
    return nextTask().then(() => {
      heldSince = performance.now();
    });
  };
}

// Timers are slowed down in windows that are not in front; messages are not.
function nextTask(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}
