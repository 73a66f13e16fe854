/**
 * Gives lights their display names and formats number lists with two decimals; ids without a fixed
 * name are numbered by their place in the list.
 */
const names: ReadonlyMap<string, string> = new Map([
  ['key', 'Key'],
  ['fill', 'Fill'],
]);

/**
 * The index counts from 0 and the label from 1, so an unknown id at index 2 becomes "Light 3" and
 * is renumbered when a light before it goes.
 */
export const lightLabelForId = (id: string, index: number): string =>
  names.get(id) ?? `Light ${index + 1}`;

export const lightLabel = ({ id }: { readonly id: string }, index: number): string =>
  lightLabelForId(id, index);

export const formatNumberList = (numbers: readonly number[]): string =>
  numbers.map((number) => number.toFixed(2)).join(', ');
