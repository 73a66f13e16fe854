import { spawn } from 'node:child_process';
import { rm } from 'node:fs/promises';
import { constants } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const projectFolder = fileURLToPath(new URL('..', import.meta.url));

const endingSignals = /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP', 'SIGQUIT']);

/** Apart from ours, Ctrl+C in a terminal doesn't reach a program's group: it hears of it from us, once. */
export const ownGroup = { detached: process.platform !== 'win32' };

const firstParent = process.ppid;

/** npm passes a signal on to its shell only, which dies of it without a word to us. */
const hasLostNpm = () =>
  process.env.npm_lifecycle_event !== undefined && process.ppid !== firstParent;

/**
 * Has a signal to us end the program that we run, and us only after it: left behind, it would be in the
 * way of the next start.
 * @param {import('node:child_process').ChildProcess} child
 * @param {() => void} end
 */
export function endAfter(child, end) {
  let isEnding = false;
  /** @param {NodeJS.Signals} signal */
  const onSignal = (signal) => {
    if (isEnding) return;
    isEnding = true;
    child.once('close', () => process.exit(128 + constants.signals[signal]));
    end();
  };
  for (const signal of endingSignals) process.on(signal, onSignal);
  const watch = setInterval(() => hasLostNpm() && onSignal('SIGTERM'), 500);
  child.once('close', () => {
    clearInterval(watch);
    for (const signal of endingSignals) process.off(signal, onSignal);
  });
}

/**
 * Runs a program in the project's folder and gives its output; failing carries the output along.
 * @param {string} program
 * @param {string[]} options
 * @param {{ limitMs?: number, env?: Record<string, string>, endBy?: NodeJS.Signals | 'waiting' }} [settings]
 *   `endBy` is what a signal to us does to the program.
 * @returns {Promise<string>}
 */
export function run(program, options, { limitMs, env, endBy = 'SIGINT' } = {}) {
  return new Promise((resolve, reject) => {
    const child = spawn(program, options, {
      cwd: projectFolder,
      env: { ...process.env, ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
      ...ownGroup,
      timeout: limitMs,
      // Windows starts npm's command files only through its command line; all options are our own.
      shell: process.platform === 'win32' && !program.includes('\\'),
    });
    endAfter(child, () => {
      console.log(endBy === 'waiting' ? '\nThis has to be finished first.' : '');
      if (endBy !== 'waiting') killGroup(child, endBy);
    });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) {
      stream.setEncoding('utf8').on('data', (text) => {
        output += text;
      });
    }
    child.once('error', reject);
    child.once('close', (code) => {
      if (code === 0) resolve(output);
      else reject(new Error(output.trim() || `${program} ended with code ${code}.`));
    });
  });
}

/**
 * @param {import('node:child_process').ChildProcess} child
 * @param {NodeJS.Signals} signal
 */
function killGroup(child, signal) {
  if (ownGroup.detached && child.pid) process.kill(-child.pid, signal);
  else child.kill(signal);
}

/**
 * Runs a command that an installed package brings along.
 * @param {string} command
 * @param {string[]} options
 */
export function runTool(command, ...options) {
  return run('npx', ['--no-install', command, ...options]);
}

/**
 * To be called before files are written there: an open editor has links to the ones it began with, and
 * would find the new content in them.
 * @param {string} folder
 */
export function removeBuild(folder) {
  return rm(join(projectFolder, folder), { recursive: true, force: true });
}

/**
 * Does one step and prints one line about it.
 * @template Result
 * @param {string} name
 * @param {() => Promise<Result>} work
 * @param {(result: Result) => string} [describe]
 */
export async function step(name, work, describe = () => 'done') {
  const start = performance.now();
  process.stdout.write(`${name} … `);
  try {
    const result = await work();
    const seconds = ((performance.now() - start) / 1000).toFixed(1);
    console.log(`${describe(result)} (${seconds} s)`);
    return result;
  } catch (error) {
    console.log('failed');
    throw error;
  }
}
