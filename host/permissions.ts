import { session } from 'electron';
import { isOwnPage } from './pageAddress';

/** Camera, microphone and clipboard; everything else a page might ask for is refused. */
const granted = new Set(['media', 'clipboard-read', 'clipboard-sanitized-write']);

export function limitPermissions(): void {
  const { defaultSession } = session;
  defaultSession.setPermissionRequestHandler((page, permission, answer) =>
    answer(granted.has(permission) && isOwnPage(page.getURL())),
  );
  defaultSession.setPermissionCheckHandler((page, permission) =>
    Boolean(page && granted.has(permission) && isOwnPage(page.getURL())),
  );
}
