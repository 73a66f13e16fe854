/**
 * A test run that starts this program with "--scripted" and a message channel may answer dialogs in
 * advance and ask for a quit. Everything that reaches the person or the system is reported to it.
 */
export type DesktopAction =
  | 'showOpenDialog'
  | 'showSaveDialog'
  | 'showMessageBox'
  | 'confirm'
  | 'openExternal'
  | 'openPath'
  | 'showItemInFolder';

export type ScriptMessage =
  | { readonly kind: 'answer'; readonly action: DesktopAction; readonly result: unknown }
  | { readonly kind: 'quit' }
  | { readonly kind: 'menu'; readonly label: string };

export interface ScriptReport {
  readonly action: DesktopAction;
  readonly details: unknown;
}

export const canScript = process.argv.includes('--scripted');

const answers: { action: DesktopAction; result: unknown }[] = [];
const listeners = new Map<string, (message: ScriptMessage) => void>();

if (canScript) {
  process.on('message', (message: ScriptMessage) => {
    if (message.kind === 'answer') answers.push(message);
    else listeners.get(message.kind)?.(message);
  });
}

export function onScript(kind: ScriptMessage['kind'], listener: (m: ScriptMessage) => void): void {
  listeners.set(kind, listener);
}

/** Reports an action; gives the answer queued for it, if there is one. */
export function scriptedAnswer(
  action: DesktopAction,
  details: unknown,
): { result: unknown } | null {
  if (!canScript) return null;
  process.send?.({ action, details: JSON.parse(JSON.stringify(details)) } satisfies ScriptReport);
  const index = answers.findIndex((answer) => answer.action === action);
  return index < 0 ? null : (answers.splice(index, 1)[0] ?? null);
}
