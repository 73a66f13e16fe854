import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-e2e-'));
afterAll(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));

/** The program by itself, with all that it writes. */
function start(env: Readonly<Record<string, string>> = {}, userData = `${folder}/user`) {
  const options = ['--headless', '--remote-debugging-port=0', `--user-data-dir=${userData}`];
  const host = spawn(process.execPath, ['dist-host/standin/main.js', ...options], {
    env: { ...process.env, KELVRA_USE_DIST: '1', ...env },
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
  });
  let log = '';
  for (const output of [host.stdout, host.stderr]) {
    output?.setEncoding('utf8').on('data', (text: string) => {
      log += text;
    });
  }
  // Once the channel is given up, the program itself reports no "close".
  const closed = [host.stdout, host.stderr].map((output) => output && once(output, 'close'));
  const ended = once(host, 'exit').then(async ([code]) => {
    await Promise.all(closed);
    return code as number;
  });
  return { host, ended, log: () => log };
}

test('a browser that can’t start is named with its last words, and the program ends', async () => {
  const browser = join(folder, 'browser');
  const log = ['[7:7:ERROR:a.cc(1)] No display', '[7:8:ERROR:b.cc(2)] No bus'];
  const script = `#!/bin/sh\n${log.map((line) => `echo '${line}' >&2`).join('\n')}\nexit 1\n`;
  writeFileSync(browser, script, { mode: 0o755 });
  for (const [path, message] of [
    [browser, `The browser ${browser} could not be started: No display\n`],
    [`${browser}-2`, `KELVRA_CHROMIUM names no file: ${browser}-2\n`],
  ] as const) {
    const { ended, log } = start({ KELVRA_CHROMIUM: path });
    expect([await ended, log()]).toEqual([1, message]);
  }
});

test('a data folder that can’t be written to is not taken for an editor that runs', async () => {
  // Even root can make no file there.
  const { ended, log } = start({}, '/proc');
  expect(await ended).toBe(1);
  expect(log()).toContain('The data folder /proc can’t be written to: ');
});

test.each<[string, number[], (host: ChildProcess) => void]>([
  [
    'a signal that comes twice',
    [130, 143],
    (host) => {
      host.kill('SIGINT');
      host.kill('SIGTERM');
    },
  ],
  ['the end of the program that started it', [0], (host) => host.disconnect()],
])('%s lets the program tidy up', async (_case, codes, end) => {
  const { host, ended, log } = start();
  await expect.poll(log).toContain('DevTools listening');
  end(host);
  expect(await ended).toBeOneOf(codes);
  expect(existsSync(join(folder, 'user', 'running.json'))).toBe(false);
  expect(log()).not.toContain('could not be loaded');
});
