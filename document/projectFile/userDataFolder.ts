import { hostBridge } from '../../bridge/hostBridge';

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
