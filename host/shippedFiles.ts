/*
 * Answers the page's own URL scheme with files from the build folder. The scheme has to be
 * declared before serveShippedFiles attaches the handler. Each request then passes through
 * shippedFilePath, which turns the URL path into a disk path or null, and requestedRange, which
 * works out the bytes wanted. The answer is 404, 416, 206 or 200, and those that concern an
 * existing file carry a content type and a content policy.
 */
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { extname, join, normalize, sep } from 'node:path';
import { Readable } from 'node:stream';
import { protocol } from 'electron';
import { consoleOrigin } from './consoleAddress';
import { buildFolder, sharedFolders } from './ownBuild';
import { pageScheme } from './pageAddress';

/** Beyond its own origin the page only shows library thumbnails; the rest it asks of the host. */
const contentSecurityPolicy = [
  "default-src 'none'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self' 'unsafe-inline'",
  `img-src 'self' blob: data: https: ${consoleOrigin}`,
  "media-src 'self' blob: data: mediastream:",
  "font-src 'self' blob: data:",
  "connect-src 'self' blob: data:",
  "worker-src 'self' blob:",
  "base-uri 'none'",
  "form-action 'none'",
  "frame-ancestors 'none'",
].join('; ');

/** A worker follows the policy of its own file. The face trackers build functions from text. */
const trackerPolicy = [
  "default-src 'none'",
  "script-src 'self' 'wasm-unsafe-eval' 'unsafe-eval'",
  "connect-src 'self'",
].join('; ');
/**
 * Joined with the platform's separator, because it is compared with the end of a disk path.
 */
const trackerScript = join('dist-engine', 'tracking.js');

const contentTypes: Partial<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.wav': 'audio/wav',
  '.mp3': 'audio/mpeg',
  '.wasm': 'application/wasm',
  '.glb': 'model/gltf-binary',
};

/** Must run before the platform is ready. */
export function declarePageScheme(): void {
  const privileges = { standard: true, secure: true, supportFetchAPI: true, stream: true };
  protocol.registerSchemesAsPrivileged([{ scheme: pageScheme, privileges }]);
}

export function serveShippedFiles(): void {
  protocol.handle(pageScheme, answerFileRequest);
}

export async function answerFileRequest(request: Request): Promise<Response> {
  const path = shippedFilePath(new URL(request.url).pathname);
  // A failed stat counts as a missing file, and a folder gets the same 404.
  const file = path ? await stat(path).catch(() => null) : null;
  if (!path || !file?.isFile()) return new Response(null, { status: 404 });
  const headers = {
    'Content-Type': contentTypes[extname(path).toLowerCase()] ?? 'application/octet-stream',
    'Content-Security-Policy': path.endsWith(`${sep}${trackerScript}`)
      ? trackerPolicy
      : contentSecurityPolicy,
    'X-Content-Type-Options': 'nosniff',
    'Accept-Ranges': 'bytes',
    'Cache-Control': 'no-cache',
  };
  const range = requestedRange(request.headers.get('range'), file.size);
  const { start, end } = range ?? { start: 0, end: file.size - 1 };
  // An empty file has end -1, below start 0, yet is no bad range: it is answered with length 0.
  if (start > end && file.size > 0) {
    return new Response(null, {
      status: 416,
      headers: { ...headers, 'Content-Range': `bytes */${file.size}` },
    });
  }
  // A read stream refuses an end of -1, so an empty file gets no stream. HEAD gets the headers
  // alone.
  const isEmpty = file.size === 0 || request.method === 'HEAD';
  const body = isEmpty ? null : Readable.toWeb(createReadStream(path, { start, end }));
  return new Response(body as ReadableStream | null, {
    status: range ? 206 : 200,
    headers: {
      ...headers,
      'Content-Length': `${end - start + 1}`,
      ...(range ? { 'Content-Range': `bytes ${start}-${end}/${file.size}` } : {}),
    },
  });
}

/** Gives null for whatever lies outside the shipped folders. */
export function shippedFilePath(pathname: string): string | null {
  let path: string;
  try {
    // Decoding comes first, so that escaped slashes and dots are resolved along with plain ones.
    path = normalize(decodeURIComponent(pathname));
  } catch {
    return null;
  }
  const parts = path.split(sep).filter(Boolean);
  // A path without a leading slash can keep its ".." after normalizing. A colon could name a drive
  // or an alternate stream on Windows.
  if (path.includes('\0') || parts.includes('..') || parts.some((part) => part.includes(':'))) {
    return null;
  }
  const isShared = sharedFolders.has(parts[0] ?? '');
  // Asks for the build folder at each request, so links made by keepOwnBuild are used from then
  // on.
  return join(buildFolder(), ...(isShared ? parts : ['dist', ...parts]));
}

/** Players jump within a clip by asking for a part of it. */
function requestedRange(header: string | null, size: number) {
  // A header of another form, such as the list "bytes=0-1,4-5", leaves both parts empty; the whole
  // file is then sent.
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!from && !to) return null;
  // Counts from the end: "-2" of 10 bytes gives 8 to 9, and "-50" gives 0 to 9.
  if (!from) return { start: Math.max(0, size - Number(to)), end: size - 1 };
  // The end is cut to the file, so "2-99" of 10 bytes gives 2 to 9. The start is not, which lets
  // the caller notice "10-" and answer 416.
  return { start: Number(from), end: Math.min(to ? Number(to) : size - 1, size - 1) };
}
