/*
 * Draws a simple shape as a PNG and imports it as a texture under a name that isn't taken yet. The
 * drawing is awaited, so the project is read again afterwards and the call stops if another one
 * has been opened. The answer gives the manifest key, by which scripts and shaders refer to the
 * picture.
 */
import { freeName } from '../../../base/freeName';
import { type JsonObject, nonEmptyStringOr } from '../../../base/json';
import { withoutExtension } from '../../../base/paths';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { currentOpening } from '../../../document/session/openProject';
import { imageFileFilters } from '../../../import/assets/fileFilters';
import { pickAndImportAsset } from '../../../import/assets/pickAndImportAsset';
import { writeAiNote } from '../aiNotes';
import { noProjectYet, openProject, otherProject } from '../openFilter';
import { textIn } from '../toolArguments';
import { drawShapeTexture } from './shapeTexture';
import { slugOf } from './slug';

export async function makeTexture(args: JsonObject): Promise<AiToolResult> {
  if (!openProject()) return noProjectYet;
  const opening = currentOpening();
  const data = await drawShapeTexture(args).catch(() => undefined);
  if (!data) return { error: 'Could not generate the texture image in this environment.' };
  // Read after the wait, so that the names below include assets added in the meantime.
  const project = openProject();
  if (!project || currentOpening() !== opening) return otherProject;
  // Both manifest keys and asset names without their extension count as taken. They are lowered,
  // so "Star.png" also blocks "star".
  const taken = new Set(
    [
      ...Object.keys(project.manifest.assets ?? {}),
      ...project.assets.map(({ name }) => withoutExtension(name)),
    ].map((name) => name.toLowerCase()),
  );
  // A call without a name starts from "shape", and freeName looks for a variant that the set
  // doesn't hold.
  const id = freeName(slugOf(textIn(args.name) ?? '', 'shape'), (name) => taken.has(name));
  const file = { fileName: `${id}.png`, data };
  const imported = await pickAndImportAsset(imageFileFilters, 'texture', false, file);
  if (!imported) {
    return { error: 'The texture image was generated but Studio could not add it.' };
  }
  const { asset, key } = imported;
  const shape = nonEmptyStringOr(args.shape, 'circle');
  writeAiNote(`texture (${id})`, textIn(args.summary) ?? `${shape} texture for sprites/games`);
  return {
    ok: true,
    added: asset.name,
    textureId: key,
    shape,
    note: `Texture "${key}" created (a ${shape}). Reference it by the id "${key}" in write_game (sprite.create/setAsset) or as a shader input. It is not drawn into the filter on its own.`,
  };
}
