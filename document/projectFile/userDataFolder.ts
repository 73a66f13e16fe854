import type { HostApi } from '../../bridge/channels';

/** The host bridge; nothing in a plain browser. */
export function hostBridge(): HostApi | undefined {
  return typeof window === 'undefined' ? undefined : window.hostApi;
}

/** The per-user data folder, or nothing when the host can't say. */
export async function getUserDataFolder(): Promise<string | undefined> {
  try {
    return (await hostBridge()?.getPath('userData')) || undefined;
  } catch {
    return undefined;
  }
}

export function joinUserDataPath(folder: string, fileName: string): string {
  return `${folder}/${fileName}`;
}
