import { messageOf } from './messageOf';

/** What the codes of the file system mean to an author. */
const meanings: Readonly<Record<string, string>> = {
  ENOENT: 'There is no such file or folder',
  ENOTDIR: 'There is no such file or folder',
  EACCES: 'You may not open or change it',
  EPERM: 'You may not open or change it',
  EROFS: 'This disk is read-only',
  ENOSPC: 'The disk is full',
  EBUSY: 'Another program is using it',
  EISDIR: 'This is a folder',
};

/** Such as "ENOENT: no such file or directory, open '/home/ann/hat.kelvraproj'". */
const systemMessage = /^(E[A-Z]+): .*?'([^']+)'/;

/** Why a file could not be read or written, in words where the system gives a code. */
export function fileFailure(error: unknown): string {
  const message = messageOf(error);
  const [, code = '', path] = systemMessage.exec(message) ?? [];
  return meanings[code] ? `${meanings[code]}: ${path}` : message;
}
