const firstPackageLimitMs = 15_000;
const noPackage = 'No filter from the editor yet. Open a project, then press Run.';

/** The packages that the editor sends; the engine preview asks for the latest of them. */
export class WindowPackages {
  private latest: Uint8Array | undefined;
  private taken: Uint8Array | undefined;
  private waiting: ((bytes: Uint8Array) => void)[] = [];

  /** The preview has yet to ask for the latest one. */
  get hasNews(): boolean {
    return this.latest !== this.taken;
  }

  receive(bytes: Uint8Array): void {
    this.latest = bytes;
    for (const give of this.waiting.splice(0)) give(bytes);
  }

  readonly next = (): Promise<Uint8Array> => {
    if (this.latest) {
      this.taken = this.latest;
      return Promise.resolve(this.latest);
    }
    return new Promise((resolve, reject) => {
      const give = (bytes: Uint8Array) => {
        clearTimeout(limit);
        this.taken = bytes;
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
