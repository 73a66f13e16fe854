const kibibyte = 1024;
const mebibyte = kibibyte * kibibyte;

/** The size of a project's files in a word, such as "1.5 MB". */
export function formatProjectSize(bytes: number): string {
  if (bytes <= 0) return '0 KB';
  if (bytes >= mebibyte) return `${(bytes / mebibyte).toFixed(1)} MB`;
  return `${Math.max(1, Math.round(bytes / kibibyte))} KB`;
}
