import { spawn } from 'node:child_process';
import { fileURLToPath } from 'node:url';

export const projectFolder = fileURLToPath(new URL('..', import.meta.url));

/**
 * Runs a program in the project's folder and gives its output; failing carries the output along.
 * @param {string} program
 * @param {string[]} options
 * @param {{ limitMs?: number, env?: Record<string, string> }} [settings]
 * @returns {Promise<string>}
 */
export function run(program, options, { limitMs, env } = {}) {
  return new Promise((resolve, reject) => {
    const child = spawn(program, options, {
      cwd: projectFolder,
      env: { ...process.env, ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
      timeout: limitMs,
      // Windows starts npm's command files only through its command line; all options are our own.
      shell: process.platform === 'win32' && !program.includes('\\'),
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
 * Runs a command that an installed package brings along.
 * @param {string} command
 * @param {string[]} options
 */
export function runTool(command, ...options) {
  return run('npx', ['--no-install', command, ...options]);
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
