/**
 * A WebM recorded by the browser does not say how long a frame lasts, and FFmpeg then guesses up to
 * 1000 frames a second from its time stamps. This adds the missing `DefaultDuration`.
 */

const id = {
  segment: 0x18538067,
  info: 0x1549a966,
  timestampScale: 0x2ad7b1,
  tracks: 0x1654ae6b,
  track: 0xae,
  trackNumber: 0xd7,
  trackType: 0x83,
  defaultDuration: 0x23e383,
  cluster: 0x1f43b675,
  clusterTime: 0xe7,
  blockGroup: 0xa0,
  block: 0xa1,
  simpleBlock: 0xa3,
};

const containers = new Set([id.segment, id.info, id.tracks, id.track, id.cluster, id.blockGroup]);
/** A live recording leaves the length of these open. */
const endless = new Set([id.segment, id.cluster]);
const videoTrackType = 1;

interface WebmElement {
  readonly id: number;
  readonly start: number;
  readonly body: number;
  /** Infinity for a live recording's segment and clusters. */
  readonly size: number;
}

interface VideoTrack {
  readonly tracks: WebmElement;
  readonly track: WebmElement;
  readonly frameTimes: readonly number[];
}

/** The recording in pieces to write one after another, none of them a copy of its frames. */
export function withFrameDuration(webm: Uint8Array): readonly Uint8Array[] {
  const video = findVideoTrack(webm);
  const rate = video && frameRate(video.frameTimes);
  if (!rate) return [webm];
  const { tracks, track } = video;
  const trackEnd = track.body + track.size;
  const duration = element(id.defaultDuration, bigEndian(Math.round(1e9 / rate), 4));
  const trackHeader = header(id.track, track.size + duration.length);
  const growth = duration.length + trackHeader.length - (track.body - track.start);
  return [
    webm.subarray(0, tracks.start),
    header(id.tracks, tracks.size + growth),
    webm.subarray(tracks.body, track.start),
    trackHeader,
    webm.subarray(track.body, trackEnd),
    duration,
    webm.subarray(trackEnd),
  ];
}

/** The first video track, unless it needs no help or the file is no live recording. */
function findVideoTrack(webm: Uint8Array): VideoTrack | undefined {
  let tracks: WebmElement | undefined;
  let track: WebmElement | undefined;
  let trackNumber = 0;
  let video: { track: WebmElement; number: number } | undefined;
  let clusterTime = 0;
  let tickMs = 1;
  const frameTimes: number[] = [];
  for (const part of elements(webm)) {
    const value = () => unsigned(webm, part.body, part.size);
    switch (part.id) {
      case id.segment:
        if (part.size !== Infinity) return undefined;
        break;
      case id.defaultDuration:
        return undefined;
      case id.timestampScale:
        tickMs = value() / 1e6;
        break;
      case id.tracks:
        tracks = part;
        break;
      case id.track:
        track = part;
        break;
      case id.trackNumber:
        trackNumber = value();
        break;
      case id.trackType:
        if (track && value() === videoTrackType) video ??= { track, number: trackNumber };
        break;
      case id.clusterTime:
        clusterTime = value();
        break;
      case id.block:
      case id.simpleBlock:
        // A block starts with its track's number, marked by the top bit, and its time in the cluster.
        if (video && webm[part.body] === (video.number | 0x80)) {
          const inCluster = (unsigned(webm, part.body + 1, 2) << 16) >> 16;
          frameTimes.push((clusterTime + inCluster) * tickMs);
        }
    }
  }
  return tracks && video && { tracks, track: video.track, frameTimes };
}

/** Whole frames a second, from the usual gap: a stall in the recording must not slow the rest. */
function frameRate(milliseconds: readonly number[]): number | undefined {
  const gaps = milliseconds.slice(1).map((time, index) => time - milliseconds[index]!);
  const usual = gaps.toSorted((a, b) => a - b)[gaps.length >> 1];
  if (!usual || usual < 0) return undefined;
  const steady = gaps.filter((gap) => gap > usual / 2 && gap < usual * 1.5);
  const mean = steady.reduce((sum, gap) => sum + gap, 0) / steady.length;
  return Math.max(1, Math.round(1000 / mean));
}

/** Every element in file order, containers before what they hold; stops where the file is cut off. */
function* elements(webm: Uint8Array): Generator<WebmElement> {
  let start = 0;
  while (start < webm.length) {
    const sizeAt = start + markedLength(webm[start]);
    const body = sizeAt + markedLength(webm[sizeAt]);
    const elementId = unsigned(webm, start, sizeAt - start);
    const size = elementSize(webm, sizeAt, body - sizeAt);
    if (!endless.has(elementId) && !(body + size <= webm.length)) return;
    yield { id: elementId, start, body, size };
    start = containers.has(elementId) ? body : body + size;
  }
}

/** Leading zero bits of a number's first byte tell how many bytes follow it. */
function markedLength(firstByte = 0): number {
  return Math.clz32(firstByte) - 23;
}

function elementSize(webm: Uint8Array, at: number, length: number): number {
  const valueBits = 7 * length;
  const high = (webm[at]! & (0xff >> length)) * 256 ** (length - 1);
  const size = high + unsigned(webm, at + 1, length - 1);
  return size === 2 ** valueBits - 1 ? Infinity : size;
}

function unsigned(bytes: Uint8Array, start: number, length: number): number {
  let value = 0;
  for (let at = start; at < start + length; at++) value = value * 256 + bytes[at]!;
  return value;
}

function bigEndian(value: number, length: number): Uint8Array {
  return Uint8Array.from({ length }, (_, index) => Math.floor(value / 256 ** (length - 1 - index)));
}

function header(elementId: number, size: number): Uint8Array {
  const idLength = Math.ceil((32 - Math.clz32(elementId)) / 8);
  return Uint8Array.of(...bigEndian(elementId, idLength), ...bigEndian(size + 2 ** 28, 4));
}

function element(elementId: number, body: Uint8Array): Uint8Array {
  return Uint8Array.of(...header(elementId, body.length), ...body);
}
