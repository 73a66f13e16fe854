/** Names go into line comments, where a line break would turn the rest into code. */
export function onOneLine(text: string): string {
  return text.replace(/[\n\r\v\f\u0085\u2028\u2029]+/g, ' ');
}
