import { create } from 'zustand';

/**
 * The row of the Beauty layer goes when its last setting does, and an older filter's row gets another
 * id with the first. While the author is at those very controls, they stay.
 */
export const useBeautySelection = create<{ readonly isKept: boolean }>()(() => ({ isKept: false }));

const beautyIds: ReadonlySet<string | undefined> = new Set(['meta:beauty', 'block:beauty']);

export const isKeptBeauty = (rowId: string | undefined): boolean =>
  beautyIds.has(rowId) && useBeautySelection.getState().isKept;
