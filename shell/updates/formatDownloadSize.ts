const megabyte = 1024 * 1024;

/** Empty when the size is not known. */
export function formatDownloadSize(bytes?: number): string {
  if (!bytes) return '';
  if (bytes >= megabyte) return `${(bytes / megabyte).toFixed(1)} MB`;
  return `${Math.max(Math.round(bytes / 1024), 1)} KB`;
}
