/*
 * Finds the asset of the script that findGameScript picks from the manifest. Without a pick it
 * takes the first script, and gives undefined if there is none.
 */
import { textFilesOf } from '../../document/parameters/textFiles';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import { findGameScript } from '../../document/rules/gameScript';

/** The script that the game runs, else the first. */
export function findRunningScript({ manifest, assets }: ProjectRecord): ProjectAsset | undefined {
  const running = findGameScript(manifest, textFilesOf(assets, 'script'));
  return assets.find(({ id, type }) => (running ? id === running.id : type === 'script'));
}
