import { asObject, stringOr } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { gameDefaults } from '../manifest/defaultManifest';
import { indexPackageFiles, locateGameScript } from './packageFiles';

/** The path of the script that a game runs; one that names none runs the usual one. */
export function gameScriptPath({ game }: FilterManifest): string {
  const { script } = asObject(game);
  return stringOr(script).trim() ? (script as string) : gameDefaults.script!;
}

/** The one script that runs when the filter is a game. */
export function findGameScript<File extends { readonly path: string }>(
  manifest: FilterManifest,
  scripts: readonly File[],
): File | undefined {
  const files = indexPackageFiles(scripts.map(({ path }) => path));
  const running = locateGameScript(files, gameScriptPath(manifest));
  // Of two files at one path, the package holds the later one.
  return scripts.findLast(({ path }) => path === running);
}
