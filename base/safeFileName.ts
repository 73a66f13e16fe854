/** Shorter than what any platform takes, since the file is first written under a longer name. */
const longestStemBytes = 120;
const reservedOnWindows = /^(con|prn|aux|nul|com\d|lpt\d)$/i;

/** A file name without its ending that every platform takes; most names stay as they are. */
export function safeFileName(name: string, fallback = 'untitled'): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
  const safe = name.replace(/[/\\<>:"|?*\u0000-\u001f]/g, '_');
  const stem = /^\.*$/.test(safe) ? fallback : shortened(safe);
  return reservedOnWindows.test(stem.replace(/\..*$/s, '').trim()) ? `_${stem}` : stem;
}

function shortened(name: string): string {
  const encoder = new TextEncoder();
  let short = name.slice(0, longestStemBytes);
  while (encoder.encode(short).length > longestStemBytes) short = [...short].slice(0, -1).join('');
  return short;
}
