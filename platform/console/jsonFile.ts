import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/** One JSON record on disk, read afresh each time, so that two running services can share it. */
export class JsonFile<Value> {
  constructor(
    private readonly path: string,
    private readonly empty: Value,
  ) {}

  read(): Value {
    try {
      return JSON.parse(readFileSync(this.path, 'utf8'));
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return this.empty;
      throw error;
    }
  }

  update(change: (value: Value) => Value): void {
    const text = JSON.stringify(change(this.read()), null, 2);
    const draft = `${this.path}.${process.pid}.tmp`;
    mkdirSync(dirname(this.path), { recursive: true, mode: 0o700 });
    writeFileSync(draft, text, { mode: 0o600 });
    renameSync(draft, this.path);
  }
}
