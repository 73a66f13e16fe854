/** Template tag for long texts: line breaks of the source become blanks, values stay as written. */
export function prose(strings: TemplateStringsArray, ...values: readonly unknown[]): string {
  const raw = strings.map((text) => text.replace(/\s*\n\s*/g, ' '));
  return String.raw({ raw }, ...values).trim();
}
