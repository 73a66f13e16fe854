/**
 * Only a count of exactly 1 takes the singular: "0 files", "1 file".
 */
export const pluralize = (count: number, word: string, plural = `${word}s`): string =>
  `${count} ${count === 1 ? word : plural}`;
