/*
 * Hands clips to the host, which either returns a range as frames or only measures a sample. Both
 * ways build the same request, so a measurement is made with the settings that the extraction will
 * use.
 */
import type { HostApi } from '../../bridge/channels';
import { hostBridge } from '../../bridge/hostBridge';
import type { VideoSequenceRequest } from '../../bridge/hostRecords';
import type { ClipSource, FrameCompression } from './clipSource';

export interface SequenceOptions {
  readonly fps: number;
  /** The frames' height; null keeps the clip's own. */
  readonly lines: number | null;
  readonly startSeconds: number;
  readonly endSeconds: number;
  readonly maxFrames: number;
  readonly compression: FrameCompression;
}

/** The host when it can turn clips into frames. */
export function getSequenceEncoder(): HostApi | null {
  // An older or smaller host may lack this call, so the method itself is looked for, not just the
  // bridge.
  const host = hostBridge();
  return host?.extractVideoSequence ? host : null;
}

export const hasNativeSequenceEncoder = (): boolean => getSequenceEncoder() !== null;

export function buildSequenceRequest(
  { path, bytes, fileName }: ClipSource,
  { compression, lines, ...range }: SequenceOptions,
): VideoSequenceRequest {
  // A known path goes in place of the bytes, which are then not sent. With null lines the field is
  // left out altogether.
  return {
    ...(path === undefined ? { video: bytes } : { sourcePath: path }),
    fileName,
    ...range,
    ...(lines !== null && { lines }),
    mode: compression,
  };
}

export async function measureFrameViaHost(
  source: ClipSource,
  options: SequenceOptions,
): Promise<number> {
  const host = getSequenceEncoder();
  // Here 0 means that no size is known, also when the host answers without one;
  // extractFramesViaHost throws if there is no encoder.
  if (!host) return 0;
  const request = { ...buildSequenceRequest(source, options), sampleOnly: true };
  const answer = await host.extractVideoSequence(request);
  if (!answer.success) throw new Error(answer.error || 'Could not measure a frame.');
  return answer.sampleBytes ?? 0;
}

export async function extractFramesViaHost(
  source: ClipSource,
  options: SequenceOptions,
): Promise<readonly Uint8Array[]> {
  const host = getSequenceEncoder();
  if (!host) throw new Error('The native sequence encoder is not available.');
  const answer = await host.extractVideoSequence(buildSequenceRequest(source, options));
  if (!answer.success) throw new Error(answer.error || 'The sequence could not be extracted.');
  return answer.frames;
}
