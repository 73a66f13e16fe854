/*
 * Turns the program's permission handler into the list of browser permissions to grant a page
 * before it loads. The handler is kept when set and called later by grantedPermissions, so it must
 * be set before a page is loaded to have a say.
 */
import type * as Electron from 'electron';

type RequestHandler = Parameters<Electron.Session['setPermissionRequestHandler']>[0];
type CheckHandler = Parameters<Electron.Session['setPermissionCheckHandler']>[0];

let requestHandler: RequestHandler = null;

/** The browser asks once, in advance: it knows no way to ask its host later. */
const permissions: readonly [name: string, browserNames: readonly string[]][] = [
  ['media', ['videoCapture', 'audioCapture']],
  ['clipboard-read', ['clipboardReadWrite']],
  ['clipboard-sanitized-write', ['clipboardSanitizedWrite']],
  ['geolocation', ['geolocation']],
  ['notifications', ['notifications']],
];

export const session = {
  defaultSession: {
    setPermissionRequestHandler(handler: RequestHandler): void {
      requestHandler = handler;
    },
    /** The grants given in advance already answer every check. */
    setPermissionCheckHandler(_handler: CheckHandler): void {},
  },
};

export function grantedPermissions(page: Electron.WebContents): string[] {
  const ask = (name: string): boolean => {
    // Stands where no handler is set, and also unless the handler answers false before it returns.
    let isGranted = true;
    const answer = (granted: boolean) => {
      isGranted = granted;
    };
    const details = { requestingUrl: page.getURL(), isMainFrame: true };
    requestHandler?.(page, name as 'media', answer, details as Electron.PermissionRequest);
    return isGranted;
  };
  // One refusal drops every browser name of its row: without "media", both videoCapture and
  // audioCapture are left out.
  return permissions.filter(([name]) => ask(name)).flatMap(([, browserNames]) => browserNames);
}
