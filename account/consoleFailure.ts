import type { ConsoleApiEnvelope } from '../bridge/hostRecords';

/** Why a call to the console failed, in words for the author. */
export function consoleFailure({ error }: ConsoleApiEnvelope, fallback: string): string {
  if (!error?.message) return fallback;
  return error.code === 'NETWORK'
    ? `The Kelvra console can’t be reached (${error.message}).`
    : error.message;
}
