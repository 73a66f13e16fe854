/*
 * Turns an FBX file into a .glb and notes its origin; either way of failing ends in an
 * ImportRefusal.
 */
import { messageOf } from '../../base/messageOf';
import { convertFbxViaMain, hasFbxHeader } from '../media/fbx';
import { type GivenFile, ImportRefusal } from './importedFile';

export async function convertFbx({ fileName, data }: GivenFile): Promise<GivenFile> {
  // Checked ahead of the conversion, so that a file with a wrong extension gets advice of its own.
  if (!hasFbxHeader(data)) {
    throw new ImportRefusal(
      `"${fileName}" is not a valid FBX file`,
      'The file does not carry an FBX header. Re-export it, or check that the extension matches the contents.',
    );
  }
  try {
    const model = await convertFbxViaMain(data, fileName);
    // Hat.FBX goes on as Hat.glb, and only the origin still knows the old name.
    return {
      fileName: fileName.replace(/\.fbx$/i, '.glb'),
      data: model.data,
      origin: {
        fileSize: model.size,
        mimeType: 'model/gltf-binary',
        convertedFrom: 'fbx',
        originalFileName: fileName,
      },
    };
  } catch (error) {
    console.error('Failed to convert FBX:', error);
    throw new ImportRefusal(`Failed to import FBX "${fileName}"`, messageOf(error));
  }
}
