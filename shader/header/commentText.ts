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
