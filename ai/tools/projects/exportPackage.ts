/*
 * Turns the open project into an encrypted package and writes it to the downloads folder. The
 * package is checked before encryption, then decrypted and imported again as a trial, and only
 * bytes that pass both reach the disk. Each stage returns its own error, so the assistant can tell
 * a project that wouldn't load from a failed write.
 */
import type { JsonObject } from '../../../base/json';
import { messageOf } from '../../../base/messageOf';
import { fileBaseName } from '../../../base/paths';
import { safeFileName } from '../../../base/safeFileName';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { hostBridge } from '../../../bridge/hostBridge';
import { withPackageType } from '../../../document/package/packageType';
import type { ProjectRecord } from '../../../document/projectRecord';
import { markChecklistStep } from '../../../workbench/firstFilterChecklist';
import { openProject } from '../openFilter';
import { textIn } from '../toolArguments';

const extension = '.kelvra';

export async function exportPackage(args: JsonObject): Promise<AiToolResult> {
  const project = openProject();
  if (!project) return { error: 'No project is open to export.' };
  const { encryptKelvraPackage, decryptKelvraPackage } = await import(
    '../../../document/package/kelvraCodec'
  );
  const { buildCheckedPackage, importKelvraPackage } = await import(
    '../../../document/package/packageBuildModule'
  );
  let bytes: Uint8Array;
  let type: string;
  try {
    const { manifest, assets } = project;
    const { ok, blockers, contents } = buildCheckedPackage(withPackageType(manifest), assets);
    if (!ok) {
      // Three reasons at most, to keep the answer short.
      const reasons = blockers.slice(0, 3).map(({ message }) => message);
      return { error: `The package would not load: ${reasons.join(' | ')}` };
    }
    // Taken from the built contents, because withPackageType stands between them and the project's
    // own manifest.
    type = String(contents.manifest.type);
    bytes = await encryptKelvraPackage(contents);
  } catch (error) {
    return { error: `Could not build the package: ${messageOf(error)}` };
  }
  try {
    // The imported project is dropped; what counts is that neither step throws.
    importKelvraPackage(await decryptKelvraPackage(bytes));
  } catch (error) {
    return { error: `The exported package failed its own validation: ${messageOf(error)}` };
  }
  return writeToDownloads(fileNameFor(project, args.fileName), bytes, type);
}

/**
 * A mere name: the file can't land anywhere but in the folder for downloads. On Windows, the part after
 * a colon would be a hidden stream of another file.
 */
function fileNameFor({ name }: ProjectRecord, wanted: unknown): string {
  // An unusable argument gives way to the project's name, and an empty name to "filter".
  const given = textIn(wanted) ?? (name || 'filter');
  // Comes before the folders are cut off, so the extension is there for the slices below: "a/b"
  // becomes "a/b.kelvra", then "b.kelvra".
  const full = given.toLowerCase().endsWith(extension) ? given : given + extension;
  const base = fileBaseName(full);
  // Only the part before the extension is cleaned; the extension keeps the case it was given in.
  return safeFileName(base.slice(0, -extension.length)) + base.slice(-extension.length);
}

async function writeToDownloads(
  fileName: string,
  data: Uint8Array,
  type: string,
): Promise<AiToolResult> {
  const bytes = data.length;
  const host = hostBridge();
  // Without a host the export still counts as ok, but written: false tells that no file exists.
  if (!host?.getPath || !host.writeFile) {
    return {
      ok: true,
      built: true,
      type,
      bytes,
      written: false,
      note: 'Package built and validated, but file writing is unavailable in this environment.',
    };
  }
  try {
    const path = `${await host.getPath('downloads')}/${fileName}`;
    // The host can also report failure by a falsy result. The checklist step is marked only after
    // the write has succeeded.
    if (!(await host.writeFile(path, data))) return { error: `Writing ${path} failed.` };
    markChecklistStep('exported');
    return { ok: true, path, type, bytes, validated: true };
  } catch (error) {
    return { error: `Could not write the file: ${messageOf(error)}` };
  }
}
