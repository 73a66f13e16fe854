import { isMac } from '../../ui/keyNames';
import { type ShortcutDefinition, ShortcutRegistry } from './ShortcutRegistry';

/** The one registry of the page. */
export const shortcutRegistry = new ShortcutRegistry();

/** A shortcut whose main modifier is Command on macOS and Control elsewhere. */
export function platformShortcut(
  key: string,
  handler: () => void,
  description: string,
  { shift, alt }: Pick<ShortcutDefinition, 'shift' | 'alt'> = {},
): ShortcutDefinition {
  return { key, ctrl: !isMac(), meta: isMac(), shift, alt, description, handler };
}
