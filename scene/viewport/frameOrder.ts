/** What comes first in a frame has the lower number. All are below 0: from 1 on, nothing is drawn by itself. */
export const frameOrder = { head: -4, models: -3, weights: -2 } as const;
