/*
 * Asks the console service whether a newer version exists and turns the reply into a result that
 * is either ok with data or an error text. checkForUpdate makes the request, readReply judges the
 * answer, and refused shapes the failures of both.
 */
import type { UpdateCheckResult, UpdateRecord } from '../../bridge/hostRecords';
import { answerLimitMs } from '../consoleAddress';
import { networkFailure } from '../networkFailure';

export interface RunningProgram {
  readonly version: string;
  readonly platform: NodeJS.Platform;
  readonly consoleBaseUrl: string;
}

interface UpdateReply {
  readonly success?: unknown;
  readonly data?: UpdateRecord | null;
  readonly error?: { readonly message?: string } | null;
}

const platformWords: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'macos',
  win32: 'windows',
};

/** Asks the console service for a newer version; every failure comes back in the result. */
export async function checkForUpdate(
  { version, platform, consoleBaseUrl }: RunningProgram,
  channel = 'stable',
): Promise<UpdateCheckResult> {
  const platformWord = platformWords[platform];
  // Linux, for one, has no word here and is refused before a request is made.
  if (!platformWord) return refused(`Updates are not available for this platform (${platform}).`);
  const query = new URLSearchParams({ currentVersion: version, platform: platformWord, channel });
  try {
    const response = await fetch(`${consoleBaseUrl}/customer/studio/update-check?${query}`, {
      signal: AbortSignal.timeout(answerLimitMs),
    });
    // The body is awaited inside the try, so a connection that breaks or times out halfway is also
    // reported as a result.
    return readReply(response, await response.text(), version);
  } catch (error) {
    return refused(networkFailure(error, 'Network error'));
  }
}

function readReply({ ok, status }: Response, body: string, version: string): UpdateCheckResult {
  // The body "null" is valid JSON, hence the optional chaining below.
  let reply: UpdateReply | null;
  try {
    reply = JSON.parse(body);
  } catch {
    return refused(`Unexpected response from update server (HTTP ${status}).`);
  }
  const data = reply?.data;
  if (!ok || reply?.success !== true || !data) {
    return refused(reply?.error?.message || `Update check failed (HTTP ${status}).`);
  }
  if (data.updateAvailable && !data.download?.url) {
    return refused('An update is published but no installer is available yet.');
  }
  // The running version fills in when the service leaves its own field empty.
  return { ok: true, data: { ...data, currentVersion: data.currentVersion || version } };
}

function refused(error: string): UpdateCheckResult {
  return { ok: false, error };
}
