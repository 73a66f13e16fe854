import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll } from 'vitest';
import { type ConsoleService, startConsoleService } from '../platform/console/startConsoleService';
import { type LaunchOptions, launchStudio, type Studio } from './launch';

/**
 * What an author sits at while a test file runs: a folder for files and a console service to sign in
 * to. `launch` starts the program there; it ends with its test, the rest with the file.
 */
export function setUpDesk() {
  const folder = mkdtempSync(join(tmpdir(), 'kelvra-e2e-'));
  let service: ConsoleService;
  let studio: Studio | undefined;

  beforeAll(async () => {
    service = await startConsoleService({ dataFolder: join(folder, 'console') });
  });
  afterEach(() => studio?.close());
  afterAll(async () => {
    await service.stop();
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  });

  return {
    folder,
    async launch({ env, ...options }: LaunchOptions = {}): Promise<Studio> {
      studio = await launchStudio({
        ...options,
        env: { KELVRA_CONSOLE_API: service.address, ...env },
      });
      return studio;
    },
    /** The program as it was last launched. */
    get studio(): Studio {
      if (!studio) throw new Error('Nothing was launched at this desk.');
      return studio;
    },
  };
}
