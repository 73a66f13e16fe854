/*
 * Tells whether an FBX converter can be used. The shipped file is tried first and needs only to
 * exist, without being run; failing that, the system's converter has to answer a version request.
 */
import { execFile } from 'node:child_process';
import { stat } from 'node:fs/promises';
import { promisify } from 'node:util';
import { failureMessage } from '../failureMessage';
import { resolveFbx2gltfPath, systemConverter } from './converterPath';

export async function checkFbxConverterAvailable(): Promise<boolean> {
  const shipped = resolveFbx2gltfPath();
  console.log(`[FBX Converter] Checking bundled binary: ${shipped}`);
  try {
    // A missing path makes `stat` reject; the throw sends a folder of that name the same way, on
    // to the system's converter.
    if (!(await stat(shipped)).isFile()) throw new Error(`${shipped} is not a file`);
    console.log('[FBX Converter] Bundled binary found');
    return true;
  } catch (error) {
    console.log(`[FBX Converter] Bundled binary not found: ${failureMessage(error)}`);
  }
  console.log('[FBX Converter] Checking system binary...');
  try {
    await promisify(execFile)(systemConverter, ['--version'], { windowsHide: true });
    console.log('[FBX Converter] System binary found');
    return true;
  } catch (error) {
    console.log(`[FBX Converter] System binary not found: ${failureMessage(error)}`);
    return false;
  }
}
