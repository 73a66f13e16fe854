import { isTextField } from '../../ui/textField';

/** Each modifier must be held (true), must be up (false), or is not looked at (absent). */
export interface ShortcutDefinition {
  /** As the keyboard reports it; letter case does not matter. */
  readonly key: string;
  readonly ctrl?: boolean;
  readonly meta?: boolean;
  readonly shift?: boolean;
  readonly alt?: boolean;
  readonly description: string;
  readonly handler: () => void;
}

const modifiers = [
  ['ctrl', 'ctrlKey'],
  ['meta', 'metaKey'],
  ['shift', 'shiftKey'],
  ['alt', 'altKey'],
] as const;

/** Runs the first registered shortcut that a key press matches, except while the author types. */
export class ShortcutRegistry {
  readonly shortcuts = new Map<string, ShortcutDefinition>();
  private listener: ((event: KeyboardEvent) => void) | null = null;

  /** An id that is registered again keeps its place in the order. */
  register(id: string, definition: ShortcutDefinition): void {
    this.shortcuts.set(id, definition);
  }

  unregister(id: string): void {
    this.shortcuts.delete(id);
  }

  start(): void {
    if (this.listener) return;
    this.listener = (event) => this.handleKey(event);
    window.addEventListener('keydown', this.listener);
  }

  stop(): void {
    if (!this.listener) return;
    window.removeEventListener('keydown', this.listener);
    this.listener = null;
  }

  matchesShortcut(event: KeyboardEvent, definition: ShortcutDefinition): boolean {
    return (
      event.key.toLowerCase() === definition.key.toLowerCase() &&
      modifiers.every(([name, held]) => (definition[name] ?? event[held]) === event[held])
    );
  }

  getAll(): { readonly id: string; readonly definition: ShortcutDefinition }[] {
    return Array.from(this.shortcuts, ([id, definition]) => ({ id, definition }));
  }

  clear(): void {
    this.shortcuts.clear();
  }

  private handleKey(event: KeyboardEvent): void {
    if (isTextField(event.target)) return;
    for (const definition of this.shortcuts.values()) {
      if (!this.matchesShortcut(event, definition)) continue;
      event.preventDefault();
      event.stopImmediatePropagation();
      definition.handler();
      return;
    }
  }
}
