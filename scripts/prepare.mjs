import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { callOpenEditor } from './openEditor.mjs';
import { prepareFbxConverter } from './prepareFbxConverter.mjs';
import { packageKey } from './settings.mjs';
import { projectFolder, run, step } from './steps.mjs';
import { findProgram, systemPrograms } from './systemPrograms.mjs';

/** Installs whatever the machine lacks: packages, Chromium and FFmpeg. */
export async function prepareMachine() {
  requireNode();
  // First of all, as a wrong setting shows here.
  const missing = Object.keys(systemPrograms).filter((program) => !findProgram(program));
  if (!arePackagesCurrent()) {
    if (await callOpenEditor()) {
      throw new Error('Close it first: packages that it works with have to be installed anew.');
    }
    await step('Installing packages', () =>
      run('npm', ['ci', '--ignore-scripts', '--include=dev', '--no-audit', '--no-fund'], {
        // Asked politely, it takes half a minute to undo what the next installation removes anyway.
        endBy: 'SIGKILL',
      }),
    );
  }
  prepareFbxConverter();
  packageKey();
  for (const program of missing) await installProgram(program);
}

/** The build tools fail on an older one, with messages that name no reason. */
function requireNode() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  throw new Error(
    `Node ${process.versions.node} is too old. Install Node 20.19 or a later 20, or 22.12 or newer.`,
  );
}

/** @typedef {{ version?: string, optional?: boolean, devOptional?: boolean, link?: boolean }} LockedPackage */

/** Compares what npm last installed with the versions that the project names. */
function arePackagesCurrent() {
  const installed = readLock(join('node_modules', '.package-lock.json'));
  return Object.entries(readLock('package-lock.json')).every(([path, wanted]) => {
    const isOptional = wanted.optional || wanted.devOptional;
    const found = installed[path];
    return path === '' || (found ? found.version === wanted.version : isOptional);
  });
}

/**
 * @param {string} name
 * @returns {Record<string, LockedPackage>}
 */
function readLock(name) {
  const path = join(projectFolder, name);
  return existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')).packages : {};
}

/** @param {string} program */
async function installProgram(program) {
  const { debian, help } = systemPrograms[program] ?? { debian: program, help: '' };
  const mayInstall = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  if (!mayInstall) throw new Error(`${program} is missing. ${help}`);
  const env = { DEBIAN_FRONTEND: 'noninteractive' };
  await step(`Installing ${program}`, async () => {
    try {
      await run('apt-get', ['update', '-q'], { env });
      await run('apt-get', ['install', '-qy', '--no-install-recommends', debian], {
        env,
        // Broken off, it would refuse every later installation.
        endBy: 'waiting',
      });
      if (!findProgram(program)) throw new Error(`${debian} brought no such program.`);
    } catch (error) {
      throw new Error(`${program} could not be installed. ${help}`, { cause: error });
    }
  });
}
