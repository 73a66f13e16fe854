export const isMac = (): boolean => navigator.platform.toUpperCase().includes('MAC');

const pcNames: Readonly<Record<string, string>> = { '⌘': 'Ctrl', '⌥': 'Alt', '⌫': 'Del' };

/** Texts name keys as a Mac does, such as "⌘S"; elsewhere that reads "Ctrl+S". */
export function keyNames(text: string): string {
  if (isMac()) return text;
  return text.replace(/([⌘⌥⌫])([^\s)]?)/g, (_, sign: string, key: string) =>
    key ? `${pcNames[sign]}+${key}` : `${pcNames[sign]}`,
  );
}
