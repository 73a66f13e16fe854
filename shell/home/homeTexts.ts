/*
 * Words the greeting and summary of the home screen; callers pass the current time in, so results
 * can be tested with fixed dates.
 */
import { pluralize } from '../../base/pluralize';
import { formatRelativeTime } from '../../ui/relativeTime';

/** For use inside a sentence: "yesterday". */
export function relativeTimeLower(time: number, now: number): string {
  const text = formatRelativeTime(time, now);
  return text.charAt(0).toLowerCase() + text.slice(1);
}

export function homeGreeting(now: number): string {
  // Hours are those of the machine's time zone: 11:59 is still morning, 12:00 afternoon and 18:00
  // evening.
  const hour = new Date(now).getHours();
  if (hour < 12) return 'Good morning';
  return hour < 18 ? 'Good afternoon' : 'Good evening';
}

/** The line under the greeting. */
export function homeSummaryLine(
  projectCount: number,
  lastOpened: number | undefined,
  now: number,
): string {
  if (projectCount === 0) return 'Nothing open yet — start a filter or open one from disk.';
  const projects = pluralize(projectCount, 'project');
  // Without a last opening, the count stands alone.
  if (lastOpened === undefined) return projects;
  return `${projects} · last opened ${relativeTimeLower(lastOpened, now)}`;
}
