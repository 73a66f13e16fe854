const longestText = 73;

/** A text as `//` lines of at most 76 characters; its line feeds separate paragraphs. */
export function commentLines(text: string): string[] {
  return text.split('\n').flatMap((paragraph) => {
    const words = paragraph.split(/\s+/).filter(Boolean);
    if (words.length === 0) return ['//'];
    const lines: string[] = [];
    let line = '';
    for (const word of words) {
      if (line && line.length + 1 + word.length > longestText) {
        lines.push(`// ${line}`);
        line = word;
      } else line = line ? `${line} ${word}` : word;
    }
    return [...lines, `// ${line}`];
  });
}

/** Names go into line comments, where a line break would turn the rest into code. */
export function onOneLine(text: string): string {
  return text.replace(/[\n\r\v\f\u0085\u2028\u2029]+/g, ' ');
}
