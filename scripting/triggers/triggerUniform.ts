/** The name of a float that exists for a trigger to write. */
export const u_trigger = 'u_trigger';

export function uniqueUniformName(base: string, taken: readonly string[]): string {
  if (!taken.includes(base)) return base;
  for (let number = 2; number < 100; number += 1) {
    if (!taken.includes(`${base}${number}`)) return `${base}${number}`;
  }
  return `${base}_${Date.now()}`;
}

/** Whether a text holds the name as a whole word, in a comment or not. */
export function containsIdentifier(text: string, name: string): boolean {
  const literal = name.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
  return name !== '' && new RegExp(`\\b${literal}\\b`).test(text);
}
