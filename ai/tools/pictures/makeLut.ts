/*
 * Makes a colour grade from the assistant's arguments and adds it to the open project as a lookup
 * pass. The grade is rendered to a PNG, imported as an asset, and then joined to the manifest as a
 * pass with a readable layer name and a note. Rendering takes time, so the opening is remembered
 * first and compared afterwards, before anything is imported.
 */
import { clampUnit } from '../../../base/colour';
import { finiteOr, type JsonObject, stringOr } from '../../../base/json';
import { withoutExtension } from '../../../base/paths';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { currentOpening } from '../../../document/session/openProject';
import { humanizeId } from '../../../document/stack/humanizeId';
import { editManifest } from '../../../document/store/editManifest';
import { continueUndoStep, useProjectStore } from '../../../document/store/projectStore';
import { addLutPass } from '../../../import/add-layer/lutPass';
import { lutFileFilters } from '../../../import/assets/fileFilters';
import { pickAndImportAsset } from '../../../import/assets/pickAndImportAsset';
import { lutPassDefaults } from '../../../shader/colour/lutPassShader';
import { writeAiNote } from '../aiNotes';
import { noProjectYet, openProject, otherProject } from '../openFilter';
import { textIn } from '../toolArguments';
import { describeLutLook, lutGradeParams } from './colourGrade';
import { renderLutAtlas } from './lutAtlas';
import { slugOf } from './slug';

export async function makeLut(args: JsonObject): Promise<AiToolResult> {
  if (!openProject()) return noProjectYet;
  const opening = currentOpening();
  const params = lutGradeParams(args);
  // Any failure to draw or encode becomes undefined, so the assistant gets an error result and not
  // a rejected promise.
  const data = await renderLutAtlas(params).catch(() => undefined);
  if (!data) return { error: 'Could not generate the LUT image in this environment.' };
  // If another project was opened during the rendering, the import would land in the wrong one.
  if (currentOpening() !== opening) return otherProject;

  const title = textIn(args.name) ?? textIn(args.look) ?? 'grade';
  const slug = slugOf(title, 'grade');
  // The time in base 36 keeps repeated grades of the same title apart by file name.
  const fileName = `ai_lut_${slug}_${Date.now().toString(36)}.png`;
  const imported = await pickAndImportAsset(lutFileFilters, 'lut', false, { fileName, data });
  if (!imported) {
    return { error: 'The LUT image was generated but Studio rejected it as an atlas.' };
  }
  const { asset, key, manifest } = imported;
  // The amount is in hundredths and full strength is the default: 40 gives 0.4, and 250 is held at
  // 1.
  const intensity = clampUnit(finiteOr(args.amount, 100) / 100);
  const name = withoutExtension(asset.name);
  const added = addLutPass(manifest, { key, name, size: lutPassDefaults, intensity });
  // Must come between the import and the edit, so that the new pass joins the undo step of the
  // import.
  continueUndoStep();
  // The pass was added to the manifest that the import returned. Starting from an older one would
  // drop the entry of the new asset.
  editManifest(() => added.manifest);
  // The file's name means nothing to the author.
  useProjectStore.getState().renameLayer(`pass:${added.id}`, textIn(args.name) ?? humanizeId(slug));
  writeAiNote(`LUT (${slug})`, textIn(args.summary) ?? describeLutLook(params));
  return {
    ok: true,
    added: asset.name,
    id: added.id,
    look: stringOr(args.look, undefined),
    intensity,
    note: 'Colour LUT added as a chain pass — one cheap texture lookup, identical on every device. It grades the camera picture, not 3D models. Adjust the amount in layer settings.',
  };
}
