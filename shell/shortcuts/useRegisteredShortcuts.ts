import { useEffect } from 'react';
import { shortcutRegistry } from './pageShortcuts';
import type { ShortcutDefinition } from './ShortcutRegistry';

export type ShortcutTable = Readonly<Record<string, ShortcutDefinition>>;

/** Holds the shortcuts in the page's registry while mounted; the table must be stable. */
export function useRegisteredShortcuts(table: ShortcutTable): void {
  useEffect(() => {
    for (const [id, definition] of Object.entries(table)) shortcutRegistry.register(id, definition);
    shortcutRegistry.start();
    return () => {
      for (const id of Object.keys(table)) shortcutRegistry.unregister(id);
    };
  }, [table]);
}
