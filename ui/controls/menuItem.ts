import type { ReactNode } from 'react';

export type MenuItemTone = 'default' | 'quiet' | 'danger';

export interface MenuItem {
  readonly kind?: 'item' | 'section' | 'separator' | 'footer';
  /** Reported when the item is chosen. */
  readonly value?: string;
  readonly label?: string;
  readonly icon?: ReactNode;
  readonly shortcut?: string;
  /** Stands at the end when there is no shortcut. */
  readonly note?: string;
  readonly tone?: MenuItemTone;
  readonly disabled?: boolean;
}

/** Whether the entry can be chosen; the others only give the menu its structure. */
export function isMenuActionItem(item: MenuItem): boolean {
  return item.kind === undefined || item.kind === 'item';
}

export interface MenuRow {
  readonly item: MenuItem;
  /** Place among the action items; absent for other rows. */
  readonly actionIndex?: number;
}

export interface MenuChunk {
  readonly heading?: string;
  readonly rows: readonly MenuRow[];
}

/** The menu cut into groups: a section starts one with a heading, a separator one without. */
export function menuChunks(items: readonly MenuItem[]): MenuChunk[] {
  const chunks: { heading?: string; rows: MenuRow[] }[] = [];
  let actionIndex = 0;
  for (const item of items) {
    if (item.kind === 'section') {
      chunks.push({ heading: item.label, rows: [] });
      continue;
    }
    if (item.kind === 'separator' || chunks.length === 0) chunks.push({ rows: [] });
    const row = isMenuActionItem(item) ? { item, actionIndex: actionIndex++ } : { item };
    chunks.at(-1)?.rows.push(row);
  }
  return chunks;
}
