/*
 * Answers the page's two FBX requests: whether a converter can be used, and the conversion of a
 * file's bytes to GLB, whose failure is an ordinary answer rather than a rejection.
 */
import type { FbxConversionResult } from '../../bridge/hostRecords';
import { asBytes } from '../bytes';
import { failureMessage } from '../failureMessage';
import { handle } from '../ipc';
import { checkFbxConverterAvailable } from './checkFbxConverterAvailable';
import { convertFbxToGlb } from './convertFbxToGlb';

export function registerFbxHandlers(): void {
  handle('fbx:checkAvailable', checkFbxConverterAvailable);
  // `asBytes` runs before `convert` is entered, so an error from it goes through `handle`, not
  // into `success: false`.
  handle('fbx:convertToGLB', (_event, bytes, fileName) => convert(asBytes(bytes), fileName));
}

async function convert(bytes: Uint8Array, fileName: string): Promise<FbxConversionResult> {
  try {
    return { success: true, ...(await convertFbxToGlb(bytes, fileName)) };
  } catch (error) {
    return { success: false, error: failureMessage(error) };
  }
}
