/*
 * Downloads an installer to a ".part" file, compares its digest with the published one and then
 * renames it. fetchInto hashes the chunks on their way to the disk, so the file need not be read
 * again. A module-wide flag admits one download at a time, since two could write to the same
 * partial file.
 */
import { createHash } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { mkdir, rename, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { extname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import type { InstallerDownload, UpdateDownloadProgress } from '../../bridge/hostRecords';
import { networkFailure } from '../networkFailure';

type ReportProgress = (progress: UpdateDownloadProgress) => void;

let downloading = false;

/** Fetches an installer and gives its path. Only a file with the published digest ever gets there. */
export async function downloadUpdate(
  download: InstallerDownload | undefined,
  report: ReportProgress,
  folder = join(tmpdir(), 'kelvra-studio-updates'),
): Promise<string> {
  if (!download?.url || !download.sha256) throw new Error('No installer to download.');
  // Thrown before the try, so that a refused second call does not clear the flag of the first.
  if (downloading) throw new Error('An update is already being downloaded.');
  downloading = true;
  const installer = join(folder, `kelvra-studio-update${installerExtension(download.url)}`);
  const partial = `${installer}.part`;
  try {
    await mkdir(folder, { recursive: true });
    const digest = await fetchInto(partial, download, report);
    // Lower case comes first, so "SHA256:AB12" is compared as "ab12".
    if (digest !== download.sha256.toLowerCase().replace(/^sha256:/, '')) {
      throw new Error('Downloaded installer failed its checksum check and was discarded.');
    }
    await rename(partial, installer);
    return installer;
  } catch (error) {
    // A failed removal is ignored, so that the error which ended the download is the one reported.
    await rm(partial, { force: true }).catch(() => {});
    throw new Error(networkFailure(error, 'Download failed.'));
  } finally {
    downloading = false;
  }
}

async function fetchInto(
  path: string,
  { url, bytes }: InstallerDownload,
  report: ReportProgress,
): Promise<string> {
  // A compressed transfer would make the announced length useless.
  const response = await fetch(url, { headers: { 'accept-encoding': 'identity' } });
  if (!response.ok || !response.body) {
    // An unread body could hold the connection open.
    await response.body?.cancel();
    throw new Error(`Download failed (HTTP ${response.status}).`);
  }
  // A missing length parses to NaN and gives way to the published size, then to 0, which means
  // unknown.
  const total = Number.parseInt(response.headers.get('content-length') ?? '', 10) || bytes || 0;
  const hash = createHash('sha256');
  let received = 0;
  await pipeline(
    response.body,
    async function* (chunks: AsyncIterable<Uint8Array>) {
      for await (const chunk of chunks) {
        hash.update(chunk);
        received += chunk.length;
        // Capped because the published size may be too small: 120 bytes received of 100 gives 1.
        // An unknown total keeps the fraction at 0.
        report({ received, total, fraction: total ? Math.min(1, received / total) : 0 });
        yield chunk;
      }
    },
    createWriteStream(path),
  );
  return hash.digest('hex');
}

export function installerExtension(url: string, platform = process.platform): string {
  // Looks at the path alone, so "App.dmg?v=2" gives ".dmg". An address that can't be parsed gets
  // the platform's default.
  const path = URL.canParse(url) ? new URL(url).pathname : '';
  return extname(path) || (platform === 'win32' ? '.exe' : '.dmg');
}
