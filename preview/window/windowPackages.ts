const firstPackageLimitMs = 15_000;
const noPackage = 'No filter from the editor yet. Open a project, then press Run.';

/** The packages that the editor sends; the engine preview asks for the latest of them. */
export class WindowPackages {
  private latest: Uint8Array | undefined;
  private waiting: ((bytes: Uint8Array) => void)[] = [];

  /** True for the first one, which a starting preview may be waiting for. */
  receive(bytes: Uint8Array): boolean {
    const isFirst = this.latest === undefined;
    this.latest = bytes;
    for (const give of this.waiting.splice(0)) give(bytes);
    return isFirst;
  }

  readonly next = (): Promise<Uint8Array> => {
    if (this.latest) return Promise.resolve(this.latest);
    return new Promise((resolve, reject) => {
      const give = (bytes: Uint8Array) => {
        clearTimeout(limit);
        resolve(bytes);
      };
      const limit = setTimeout(() => {
        this.waiting = this.waiting.filter((other) => other !== give);
        reject(new Error(noPackage));
      }, firstPackageLimitMs);
      this.waiting.push(give);
    });
  };
}
