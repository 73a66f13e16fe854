/*
 * Adds a Lua script to a project that has none and turns the filter into a game if it was not one.
 * The same asset goes first into the project and then into the manifest, so both refer to one id.
 * A notice tells the author what happened, or why nothing did.
 */
import { addManifestAssetEntry } from '../../document/manifest/assetEntries';
import { isGame, withManifestType } from '../../document/manifest/gameType';
import type { ProjectAsset } from '../../document/projectRecord';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { fillLuaTemplate } from '../../scripting/lua/fillLuaTemplate';
import { luaTemplates } from '../../scripting/lua/luaTemplates';
import { toast } from '../../ui/notices/toast';
import { newAssetId } from '../assets/importedFile';

/** Gives the filter its one script, which only a game runs. */
export function addScript(): void {
  const { project, addAsset } = useProjectStore.getState();
  if (!project) return;
  // Refused before anything changes, so an existing script stays as it is.
  if (project.assets.some(({ type }) => type === 'script')) {
    toast.error(
      'This filter already has a script',
      'A package has one Lua entry point; edit it in the Code panel.',
    );
    return;
  }
  // Relies on the list of templates keeping one with the id `empty`.
  const template = luaTemplates.find(({ id }) => id === 'empty')!;
  const script = newMainScript(fillLuaTemplate(template));
  // Read before the edit: afterwards the filter is a game in either case, and the notice could not
  // tell whether its type changed.
  const wasGame = isGame(project.manifest);
  addAsset(script);
  editManifest((manifest) => {
    const withScript = addManifestAssetEntry(manifest, script);
    return wasGame ? withScript : withManifestType(withScript, 'game');
  });
  toast.success(
    'Added a script',
    wasGame
      ? 'Open the Code panel to write it.'
      : 'This filter is now a game, so the script runs on load. Open the Code panel to write it.',
  );
}

/** The first script of a filter. */
export function newMainScript(text: string): ProjectAsset {
  // The size below counts UTF-8 bytes, not characters: “é” counts as two.
  const data = new TextEncoder().encode(text);
  return {
    id: newAssetId(),
    type: 'script',
    name: 'main.lua',
    originalPath: 'scripts/main.lua',
    data,
    metadata: { fileSize: data.byteLength },
  };
}
