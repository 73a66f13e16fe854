import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { resolveFfmpegPath } from '../../host/video/resolveFfmpegPath';
import { isCutShort } from './isCutShort';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
afterAll(() => rmSync(folder, { recursive: true }));

test.each(['mp4', 'mov', 'webm', 'gif'])(
  'half a clip is told from a whole one: %s',
  async (kind) => {
    const path = join(folder, `clip.${kind}`);
    const source = ['-f', 'lavfi', '-i', 'testsrc=size=96x54:rate=12:duration=1'];
    // As for the web, with what the file holds noted at its start.
    const options = ['mp4', 'mov'].includes(kind) ? ['-movflags', '+faststart'] : [];
    execFileSync(resolveFfmpegPath(), ['-loglevel', 'error', ...source, ...options, path]);
    const bytes = readFileSync(path);
    expect(await isCutShort(new Blob([bytes]))).toBe(false);
    expect(await isCutShort(new Blob([bytes, new Uint8Array(20)]))).toBe(false);
    expect(await isCutShort(new Blob([bytes.subarray(0, bytes.length / 2)]))).toBe(true);
  },
);

test('a recording that notes no length counts as whole', async () => {
  for (const path of [
    'host/export/fixtures/recorded.webm',
    'import/media/fixtures/portrait.webm',
  ]) {
    expect(await isCutShort(new Blob([readFileSync(path)])), path).toBe(false);
  }
});
