import type { PackagePiece } from './previewWindowMessage';

const firstPackageLimitMs = 15_000;
const noPackage = 'No filter from the editor yet. Open a project, then press Run.';

/** The packages that the editor sends; the engine preview asks for the latest of them. */
export class WindowPackages {
  private latest: Blob | undefined;
  private taken: Blob | undefined;
  /** The next one, as far as it has come. */
  private arriving: Blob | undefined;
  private waiting: ((file: Blob) => void)[] = [];
  /** The last to ask has gone without one: a large filter can take longer than anybody waits. */
  hasRefused = false;

  /** The preview has yet to ask for the latest one. */
  get hasNews(): boolean {
    return this.latest !== this.taken;
  }

  receive({ packageBytes, start, size }: PackagePiece): void {
    const known = this.arriving ?? this.latest ?? new Blob();
    const file = new Blob([known.slice(0, start), packageBytes as Uint8Array<ArrayBuffer>]);
    this.arriving = file.size < size ? file : undefined;
    if (this.arriving) return;
    this.latest = file;
    for (const give of this.waiting.splice(0)) give(file);
  }

  readonly next = (): Promise<Blob> => {
    this.hasRefused = false;
    if (this.latest) {
      this.taken = this.latest;
      return Promise.resolve(this.latest);
    }
    return new Promise((resolve, reject) => {
      const give = (file: Blob) => {
        clearTimeout(limit);
        this.taken = file;
        resolve(file);
      };
      const limit = setTimeout(() => {
        this.waiting = this.waiting.filter((other) => other !== give);
        this.hasRefused = true;
        reject(new Error(noPackage));
      }, firstPackageLimitMs);
      this.waiting.push(give);
    });
  };
}
