/** `npm test`: installs what is missing, checks types and style, builds, and runs every test. */
import { buildProgram } from './build.mjs';
import { prepareMachine } from './prepare.mjs';
import { runTool, step } from './steps.mjs';

/** @param {string} project */
const tests = (project) => () => runTool('vitest', 'run', '--project', project);

/** @param {string} output */
const testCount = (output) => {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: takes the colours out of the report
  const plain = output.replace(/\u001b\[\d*m/g, '');
  return /Tests\s+(.*)/.exec(plain)?.[1]?.trim() ?? 'done';
};

/** @type {[name: string, work: () => Promise<unknown>, describe?: (result: any) => string][]} */
const checks = [
  ['Checking types', () => runTool('tsc', '--noEmit', '-p', '.')],
  ['Checking style', () => runTool('biome', 'check', '.')],
  ['Building the program', buildProgram],
  ['Testing modules', tests('node'), testCount],
  ['Testing in the browser', tests('browser'), testCount],
  ['Testing the whole program', tests('e2e'), testCount],
];

try {
  await prepareMachine();
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
}

const failed = [];
for (const [name, work, describe] of checks) {
  try {
    await step(name, work, describe);
  } catch (error) {
    failed.push(name);
    console.error(error instanceof Error ? error.message : error);
  }
}
console.log(failed.length ? `Failed: ${failed.join(', ')}.` : 'Everything passed.');
process.exit(failed.length ? 1 : 0);
