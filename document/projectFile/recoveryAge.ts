/** How long ago a time was, both in milliseconds since the epoch: "12 minutes ago". */
export function formatRecoveryAge(savedAt: number, now = Date.now()): string {
  const elapsed = (now - savedAt) / 60_000;
  if (elapsed <= 0.5) return 'less than a minute ago';
  const minutes = Math.round(elapsed);
  if (minutes === 1) return 'a minute ago';
  if (minutes < 60) return `${minutes} minutes ago`;
  const hours = Math.round(minutes / 60);
  return hours === 1 ? 'an hour ago' : `${hours} hours ago`;
}
