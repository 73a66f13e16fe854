/*
 * Recognises FBX files and has the host turn them into GLB, as the page itself does no converting.
 * A conversion first asks whether the converter is there, and fails with the help text if not.
 * Whatever goes wrong after that is logged and thrown again under one common prefix.
 */
import { messageOf } from '../../base/messageOf';
import { hostBridge } from '../../bridge/hostBridge';

export interface ConvertedModel {
  readonly data: Uint8Array;
  readonly format: 'glb';
  readonly originalName: string;
  readonly size: number;
}

/** Binary files name their maker at the start, text files the format. */
export function hasFbxHeader(bytes: Uint8Array): boolean {
  // Fewer than 20 bytes do no harm, and bytes that aren't text become replacement characters
  // instead of an error.
  const head = new TextDecoder().decode(bytes.subarray(0, 20));
  return head.includes('Kaydara') || head.includes('FBX');
}

export async function isFbxConverterAvailable(): Promise<boolean> {
  try {
    // Without a host this compares undefined with true, so the answer is false, just as when the
    // call fails.
    return (await hostBridge()?.fbxCheckAvailable()) === true;
  } catch (error) {
    console.error('Failed to check FBX converter availability:', error);
    return false;
  }
}

export const fbxConverterHelpText = () => `FBX2glTF Binary Missing

Kelvra Studio converts FBX models with the fbx2gltf executable. There are two ways to provide it:

1. Keep it in the program's own "bin/" folder, named like "bin/fbx2gltf-*". If it is missing there, download version v0.13.1 from the converter's release page.

2. Install it for the whole system:
   • Download the file for your platform: "FBX2glTF-darwin-x64" (or "-arm64"), "FBX2glTF-windows-x64.exe" or "FBX2glTF-linux-x86_64".
   • Make it executable and put it on the command path as "fbx2gltf".
   • On macOS, also clear its quarantine attribute: xattr -d com.apple.quarantine fbx2gltf

Verify: fbx2gltf --version`;

export async function convertFbxViaMain(
  bytes: Uint8Array,
  fileName: string,
): Promise<ConvertedModel> {
  const host = hostBridge();
  if (!host || !(await isFbxConverterAvailable())) {
    throw new Error(`fbx2gltf is not available.\n\n${fbxConverterHelpText()}`);
  }
  try {
    console.log(`[FBX Converter] Converting: ${fileName}`);
    const answer = await host.fbxConvertToGLB(bytes, fileName);
    // Thrown inside the try, so that a refusal by the host gets the same log entry and prefix as a
    // call that breaks off.
    if (!answer.success) throw new Error(answer.error || 'Conversion failed');
    const { data, size } = answer;
    console.log(`[FBX Converter] Converted ${fileName} to GLB (${data.byteLength} bytes)`);
    // The size is the host's own figure, not taken from the data here.
    return { data, format: 'glb', originalName: fileName, size };
  } catch (error) {
    console.error('[FBX Converter] Conversion failed:', error);
    // The host may have said so already.
    throw new Error(
      `FBX conversion failed: ${messageOf(error).replace(/^FBX conversion failed: /, '')}`,
    );
  }
}
