import { execFileSync, spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, test } from 'vitest';

/** The bound library is compiled here: without a C compiler there is nothing to bind. */
const hasCompiler = spawnSync('cc', ['--version']).status === 0;
if (!hasCompiler) console.warn('Skipped: tests of the engine binding need the C compiler "cc".');
export const testWithLibrary = test.skipIf(!hasCompiler);

/** Goes away after the tests of the file that asks for it. */
export function engineFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'kelvra-engine-'));
  afterAll(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/** Leaves out the functions that the named switches stand for; gives the library's path. */
export function compileEngine(folder: string, name: string, ...without: string[]): string {
  const file = join(folder, `${name}.so`);
  const source = join(import.meta.dirname, 'engine.c');
  execFileSync('cc', ['-shared', '-fPIC', ...without.map((it) => `-D${it}`), '-o', file, source]);
  return file;
}
