/** Template tag for long texts: line breaks and indents of the source become single blanks. */
export function prose(strings: TemplateStringsArray, ...values: readonly unknown[]): string {
  return String.raw({ raw: strings }, ...values)
    .replace(/\s+/g, ' ')
    .trim();
}

/** Up to and including the first full stop that a blank follows, else the whole text. */
export function firstSentence(text: string): string {
  const end = text.indexOf('. ');
  return end < 0 ? text : text.slice(0, end + 1);
}
