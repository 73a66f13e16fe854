/*
 * Checks with real processes how a signal travels through `run`. Both tests start a second Node
 * process whose inline module imports steps.mjs by its file URL, wait for its first output and
 * then send signals. What is left afterwards, such as exit code, processes and files, tells
 * whether the order of ending was kept. Windows is skipped, as the tests need `sh` and POSIX
 * signals.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, onTestFinished, test, vi } from 'vitest';

const steps = pathToFileURL(join(import.meta.dirname, 'steps.mjs')).href;

test.skipIf(process.platform === 'win32').each([
  ['SIGKILL', ['begun']],
  ['waiting', ['begun', 'done']],
])('a signal ends us once what we run has ended (%s)', async (endBy, files) => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvra-steps-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const program = `
    import { run } from '${steps}';
    const here = (work) => run('sh', ['-c', 'cd ${folder}; ' + work], { endBy: '${endBy}' });
    const work = here('echo $$ > begun; sleep 0.5; touch done');
    console.log('It runs.');
    await work;
    await here('touch next');`;
  const us = spawn(process.execPath, ['--input-type=module', '-e', program]);
  const ended = once(us, 'exit');
  await once(us.stdout, 'data');
  const begun = join(folder, 'begun');
  // The shell creates the file before it writes its pid. Empty text gives 0, which is falsy, so
  // the wait goes on until the number is there.
  const child = await vi.waitUntil(() => existsSync(begun) && Number(readFileSync(begun, 'utf8')), {
    timeout: 20_000,
  });
  // Either signal may be handled first, hence 130 (128 + 2) or 143 (128 + 15); the other one is
  // ignored.
  us.kill('SIGINT');
  us.kill('SIGTERM');
  expect((await ended)[0]).toBeOneOf([130, 143]);
  // Signal 0 only asks whether the process exists.
  expect(() => process.kill(child, 0)).toThrow('ESRCH');
  // No `next` may appear: the exit comes in the `close` event, before the awaiting module can go
  // on.
  expect(readdirSync(folder).sort()).toEqual(files);
});

test.skipIf(process.platform === 'win32')('npm takes us along when it is ended', async () => {
  const program = `
    import { run } from '${steps}';
    console.log('It runs.');
    await run('sleep', ['60']);`;
  // As npm does it; only its shell hears of the signal.
  const command = '"$0" --input-type=module -e "$1"; true';
  // The variable makes the module watch for a changed parent. The closing `true` keeps the shell
  // from replacing itself with Node, which would then get the signal directly.
  const shell = spawn('sh', ['-c', command, process.execPath, program], {
    env: { ...process.env, npm_lifecycle_event: 'start' },
  });
  await once(shell.stdout, 'data');
  shell.kill();
  // Its output stays open for as long as we live.
  await once(shell, 'close');
});
