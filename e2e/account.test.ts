import { createHash } from 'node:crypto';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, expect, test } from 'vitest';
import { startConsoleService } from '../platform/console/startConsoleService';
import { launchStudio, type Studio } from './launch';
import { signUp } from './steps';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-e2e-account-'));
const [dataFolder, userData] = [join(folder, 'console'), join(folder, 'user')];
let studio: Studio | undefined;
afterEach(() => studio?.close());
afterAll(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));

test('an author registers, is told when the console is away, and is still signed in later', async () => {
  let service = await startConsoleService({ dataFolder });
  const env = { KELVRA_CONSOLE_API: service.address };
  studio = await launchStudio({ env, userData });
  await signUp(studio.page);
  await studio.close();

  await service.stop();
  studio = await launchStudio({ env, userData });
  await studio.page.getByRole('alert').getByText('can’t be reached').waitFor();
  await studio.close();

  service = await startConsoleService({ dataFolder, port: Number(new URL(service.address).port) });
  studio = await launchStudio({ env, userData });
  const session = await studio.page.evaluate(() => window.kelvraAuth?.session());
  expect(session).toMatchObject({ authed: true, account: { name: 'Ann' } });
  const { log } = studio;
  await studio.close();
  await service.stop();

  const hashes = Object.keys(JSON.parse(readFileSync(join(dataFolder, 'sessions.json'), 'utf8')));
  const written = [log, ...readFolder(userData)].flatMap((text) => text.match(tokenShape) ?? []);
  expect(hashes).toHaveLength(1);
  expect(hashes.filter((hash) => written.some((word) => hash === sha256(word)))).toEqual([]);
});

/** The console keeps only a token's hash, which tells the token wherever it may have been written. */
const tokenShape = /(?<![\w-])[\w-]{43}(?![\w-])/g;
const sha256 = (text: string) => createHash('sha256').update(text).digest('hex');

function readFolder(path: string): string[] {
  return readdirSync(path, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => readFileSync(join(entry.parentPath, entry.name), 'latin1'));
}
