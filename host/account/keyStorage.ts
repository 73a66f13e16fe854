import { safeStorage } from 'electron';

/** Whether small secrets can be encrypted with a key that only this user's system holds. */
export function hasKeyStorage(): boolean {
  return safeStorage.isEncryptionAvailable() && !usesFixedPassword();
}

/** On Linux without a keyring the shell falls back to a password that everybody knows. */
function usesFixedPassword(): boolean {
  return process.platform === 'linux' && safeStorage.getSelectedStorageBackend?.() === 'basic_text';
}
