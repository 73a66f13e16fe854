import { pluralize } from '../base/pluralize';

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const dayMs = 24 * hourMs;
const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** How long ago something was, in words; both times are milliseconds since the epoch. */
export function formatRelativeTime(time: number | undefined, now: number): string {
  if (time === undefined || !Number.isFinite(time) || time <= 0) return 'Unknown';
  const elapsed = now - time;
  if (elapsed < 0) return shortDate(time, now);
  if (elapsed < minuteMs) return 'Just now';
  if (elapsed < hourMs) return countAgo(Math.floor(elapsed / minuteMs), 'minute');
  const days = calendarDayDifference(time, now);
  if (days === 0) return countAgo(Math.floor(elapsed / hourMs), 'hour');
  if (days === 1) return 'Yesterday';
  if (days < 7) return `${days} days ago`;
  return days < 14 ? 'Last week' : shortDate(time, now);
}

/** "4 Mar", with the year when it isn't this one. */
function shortDate(time: number, now: number): string {
  const date = new Date(time);
  const day = `${date.getDate()} ${months[date.getMonth()]}`;
  const year = date.getFullYear();
  return year === new Date(now).getFullYear() ? day : `${day} ${year}`;
}

/** Midnights between two times. A day may last 23 or 25 hours. */
function calendarDayDifference(time: number, now: number): number {
  return Math.round(
    (new Date(now).setHours(0, 0, 0, 0) - new Date(time).setHours(0, 0, 0, 0)) / dayMs,
  );
}

function countAgo(count: number, unit: string): string {
  return `${pluralize(count, unit)} ago`;
}
