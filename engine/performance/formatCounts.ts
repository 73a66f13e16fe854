export const formatMegabytes = (bytes: number) => `${(bytes / 1_048_576).toFixed(1)} MB`;

/** A whole number with the digit groups of the author's language. */
export const formatCount = (value: number) => Math.round(value).toLocaleString();

/** "1 model", "3 models". */
export function countOf(count: number, one: string, many = `${one}s`): string {
  return `${count} ${count === 1 ? one : many}`;
}
