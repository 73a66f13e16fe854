import { flushSync } from 'react-dom';
import { isTextField } from './textField';

/** The field that its author has typed in and not left yet. */
let typed: { readonly field: Element; readonly at: number } | null = null;

/** For a field that reports what was typed only once it is left. */
export const reportsLate = { 'data-reports-late': '' } as const;

/** Whether a field holds text that nobody else has yet. */
export const isTextHeld = (): boolean =>
  typed?.field.isConnected === true && typed.field.matches('[data-reports-late]');

/** Whether the author has typed in a field that isn't left yet, and this lies outside it. */
export const isBesideTypedField = (target: EventTarget | null): boolean =>
  typed !== null && !typed.field.contains(target as Node | null);

/**
 * Many fields report what was typed only when they are left. This has the one that is being typed in
 * report now, as when its window loses the focus; it keeps the focus. `restedMs` spares an author who
 * has typed that recently: half a name is no name yet.
 */
export function handOverTypedText(restedMs = 0): void {
  if (!typed || Date.now() - typed.at < restedMs) return;
  const { field } = typed;
  typed = null;
  // Drawn at once, so that whoever reads the project next finds all that follows from it.
  flushSync(() => field.dispatchEvent(new FocusEvent('focusout', { bubbles: true })));
}

/**
 * Whether a field's blur means that its author is done with it. Otherwise only its window lost the
 * focus, or the text was asked for: what is half typed must stay.
 */
export const isLeft = ({ target }: Pick<FocusEvent, 'target'>): boolean =>
  document.activeElement !== target;

globalThis.addEventListener?.(
  'input',
  ({ target }) => {
    typed = target && isTextField(target) ? { field: target, at: Date.now() } : null;
  },
  true,
);
globalThis.addEventListener?.(
  'focusout',
  () => {
    typed = null;
  },
  true,
);
