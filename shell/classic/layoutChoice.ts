/*
 * Keeps the choice between docking and floating layout, in a store for this session and in local
 * storage for the next.
 */
import { create } from 'zustand';

const storageKey = 'kelvra-studio-use-dock';

function readChoice(): boolean {
  try {
    // With nothing stored the dock is used; a stored value other than `'1'` means the floating
    // layout.
    return (localStorage.getItem(storageKey) ?? '1') === '1';
  } catch {
    return true;
  }
}

const useLayoutChoice = create(() => ({ usesDock: readChoice() }));

/** The docking layout is on, not the floating one. */
export const useDockUsed = () => useLayoutChoice(({ usesDock }) => usesDock);

export function setDockUsed(usesDock: boolean): void {
  // Set before the storage is tried, so the layout changes even when storing throws.
  useLayoutChoice.setState({ usesDock });
  try {
    localStorage.setItem(storageKey, usesDock ? '1' : '0');
  } catch {}
}
