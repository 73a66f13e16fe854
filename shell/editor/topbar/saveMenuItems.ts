/*
 * Defines the save menu's entries and the actions they stand for; value is optional in the type
 * because the separator has none.
 */
import type { MenuItem } from '../../../ui/controls/menuItem';

export type SaveMenuAction = 'save' | 'save-copy' | 'save-template' | 'revert';

export const saveMenuItems: readonly (MenuItem & { readonly value?: SaveMenuAction })[] = [
  { value: 'save', label: 'Save', shortcut: '⌘S' },
  { value: 'save-copy', label: 'Save a copy' },
  { value: 'save-template', label: 'Save as a template' },
  { kind: 'separator' },
  { value: 'revert', label: 'Revert to last save', tone: 'quiet' },
];
