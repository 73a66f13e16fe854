/** The last two parts of a file path, which tell projects apart where the whole doesn't fit. */
export function shortenPath(path: string): string {
  const segments = path.split(/[\\/]/).filter(Boolean);
  return segments.length > 2 ? `…/${segments.slice(-2).join('/')}` : path;
}
