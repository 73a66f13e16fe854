const kilobyte = 1024;
const megabyte = kilobyte ** 2;
const gigabyte = kilobyte ** 3;

/** How panels and dialogs write a size: "340 KB", "1.5 MB", "—" when it is not known. */
export function formatBytes(bytes: number): string {
  if (!Number.isFinite(bytes)) return '—';
  return `${bytes < 0 ? '-' : ''}${formatSize(Math.abs(bytes))}`;
}

function formatSize(bytes: number): string {
  if (bytes < kilobyte) return `${Math.round(bytes)} B`;
  if (bytes < megabyte) return `${Math.round(bytes / kilobyte)} KB`;
  if (bytes < gigabyte) return `${roundTo(bytes / megabyte, 1).toFixed(1)} MB`;
  return `${roundTo(bytes / gigabyte, 2).toFixed(2)} GB`;
}

export function formatByteDelta(bytes: number): string {
  return `${bytes > 0 ? '+' : ''}${formatBytes(bytes)}`;
}

/** The classic editor's way: one decimal in every unit, none when it says nothing. */
export function formatSizeShort(bytes: number): string {
  const units = ['B', 'KB', 'MB', 'GB'];
  let size = bytes;
  while (size >= kilobyte && units.length > 1) {
    size /= kilobyte;
    units.shift();
  }
  return `${roundTo(size, 1)} ${units[0]}`;
}

function roundTo(value: number, decimals: number): number {
  return Math.round(value * 10 ** decimals) / 10 ** decimals;
}
