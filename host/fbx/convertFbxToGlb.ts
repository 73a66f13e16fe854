/*
 * Turns FBX bytes into a GLB by running an external converter in a temporary folder made for that
 * one conversion. The input is written there under its own file name, and the result is read into
 * memory before the folder goes. Failures are logged in full, then replaced with a short message
 * chosen by how the process ended.
 */
import { execFile } from 'node:child_process';
import { readFile, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, parse } from 'node:path';
import { promisify } from 'node:util';
import { endWithProgram } from '../endWithProgram';
import { failureMessage } from '../failureMessage';
import { inTemporaryFolder } from '../temporaryFolder';
import { usableConverter } from './converterPath';

export interface GlbFile {
  readonly data: Uint8Array;
  readonly size: number;
}

/**
 * `code` is text such as ENOENT for a system error, but the numeric exit status when the converter
 * ran and failed.
 */
type ConversionError = NodeJS.ErrnoException & { readonly killed?: boolean };

const limits = {
  maxBuffer: 50 * 1024 * 1024,
  timeout: 60_000,
  // A converter that hangs may not answer a polite request to stop.
  killSignal: 'SIGKILL',
  windowsHide: true,
} as const;

export async function convertFbxToGlb(
  bytes: Uint8Array,
  fileName: string,
  timeout: number = limits.timeout,
): Promise<GlbFile> {
  const convert = async (folder: string) => {
    try {
      return await convertIn(folder, bytes, fileName, timeout);
    } catch (error) {
      console.error('[FBX Converter] Conversion failed:', error);
      throw new Error(explain(error as ConversionError));
    }
  };
  return inTemporaryFolder(join(tmpdir(), 'kelvra-fbx-'), convert, (error) =>
    console.warn('[FBX Converter] Failed to cleanup temp directory:', error),
  );
}

async function convertIn(
  folder: string,
  bytes: Uint8Array,
  fileName: string,
  timeout: number,
): Promise<GlbFile> {
  // Backslashes become slashes first, so Windows folders are cut off on other systems too:
  // `..\..\model.fbx` gives `model.fbx` and the stem `model`.
  const { base, name: stem } = parse(fileName.replaceAll('\\', '/'));
  const input = join(folder, base);
  const output = join(folder, stem);
  await writeFile(input, bytes);

  const converter = await usableConverter();
  const options = ['--input', input, '--output', output, '--binary'];
  console.log('[FBX Converter] Executing:', converter, ...options);
  // No shell is involved, so quotes or `$(...)` in a file name remain plain text.
  const run = promisify(execFile)(converter, options, { ...limits, timeout });
  // Released on success and failure alike, so a finished converter isn't kept on the list for
  // program exit.
  const release = endWithProgram(() => run.child.kill('SIGKILL'));
  const { stdout, stderr } = await run.finally(release);
  console.log('[FBX Converter] Output:', stdout);
  if (stderr) console.warn('[FBX Converter] Warnings:', stderr);

  // The converter adds `.glb` to the output path itself. If it wrote nothing, this read fails with
  // ENOENT.
  const data = await readFile(`${output}.glb`);
  console.log(`[FBX Converter] Converted ${base} to GLB (${data.length} bytes)`);
  return { data, size: data.length };
}

/** Instead of the command line and its paths; the log has them. */
const unreadable = 'The converter can’t read this file. It may be damaged; export it again.';

/** A missing GLB is "not found" as well, and too much output also gets the converter killed. */
function explain(error: ConversionError): string {
  // The system call tells a converter that couldn't be started from a GLB that couldn't be opened;
  // both carry ENOENT.
  if (error.code === 'ENOENT' && error.syscall?.startsWith('spawn')) {
    return 'fbx2gltf binary not found. Please ensure it is installed.';
  }
  if (error.killed && error.code !== 'ERR_CHILD_PROCESS_STDIO_MAXBUFFER') {
    return 'FBX conversion timed out. The file may be too large or complex.';
  }
  const isRefused = typeof error.code === 'number' || error.code === 'ENOENT';
  return `FBX conversion failed: ${isRefused ? unreadable : failureMessage(error)}`;
}
