export interface BroadcastFailure {
  readonly deviceName: string;
  readonly reason: string;
  /** The device is a browser. It catches up by itself, so its miss alone is no failure. */
  readonly incidental: boolean;
}

export interface BroadcastResult {
  /** Names of the devices whose open socket took the message; none of them confirms it. */
  readonly delivered: readonly string[];
  readonly failed: readonly BroadcastFailure[];
  readonly connected: number;
}

/** Who received a message and who did not, in a sentence for the author. */
export function describeBroadcastResult({ delivered, failed, connected }: BroadcastResult): string {
  if (connected === 0) return 'No devices are connected — nothing received the message.';
  const missed = failed.map(({ deviceName, reason }) => `${deviceName} (${reason})`).join(', ');
  if (delivered.length === 0) {
    return `None of the ${connected} connected device(s) received the message: ${missed}`;
  }
  const report = `Delivered to ${delivered.length}/${connected} device(s): ${delivered.join(', ')}.`;
  return failed.length === 0 ? report : `${report} Missed: ${missed}.`;
}
