import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { projectFolder } from './steps.mjs';

// An author stays signed in only at an address that lasts.
const usualPort = 47930;

/** Without a console service to talk to, the editor gets one that runs beside it. */
export async function offerLocalConsole() {
  if (process.env.KELVRA_CONSOLE_API) return;
  const { build } = await import('esbuild');
  const outfile = join(projectFolder, 'dist-host', 'console.mjs');
  await build({
    entryPoints: [join(projectFolder, 'platform/console/startConsoleService.ts')],
    outfile,
    bundle: true,
    platform: 'node',
    format: 'esm',
    logLevel: 'warning',
  });
  const { startConsoleService } = await import(pathToFileURL(outfile).href);
  const dataFolder = join(projectFolder, '.kelvra-console');
  const { address } = await startConsoleService({ dataFolder, port: usualPort }).catch(() =>
    startConsoleService({ dataFolder }),
  );
  process.env.KELVRA_CONSOLE_API = address;
  console.log(
    `KELVRA_CONSOLE_API is not set: a local console runs at ${new URL(address).origin}. Create an account in the editor to begin.`,
  );
}
