const unfinished = new Set<() => unknown>();

process.on('exit', () => {
  // Newest first: an encoder has to stop before the folder that it writes into can go.
  for (const end of [...unfinished].reverse()) {
    try {
      end();
    } catch {
      // One job that can't clean up must not keep the others from it.
    }
  }
});

/** Has a running job cleaned up if the program quits before it is done; gives the call that ends this. */
export function endWithProgram(end: () => unknown): () => void {
  unfinished.add(end);
  return () => {
    unfinished.delete(end);
  };
}
