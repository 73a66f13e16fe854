/*
 * Checks the wording of the home screen at its edges: the minutes around noon and six o'clock, an
 * empty project list, and names with stray spaces or none.
 */
import { expect, test } from 'vitest';
import { homeGreeting, homeSummaryLine } from './homeTexts';
import { nameInitials } from './rail/nameInitials';

test.each([
  [11, 59, 'Good morning'],
  [12, 0, 'Good afternoon'],
  [17, 59, 'Good afternoon'],
  [18, 0, 'Good evening'],
])('at %i:%i it says "%s"', (hour, minute, greeting) => {
  expect(homeGreeting(new Date(2024, 4, 20, hour, minute).getTime())).toBe(greeting);
});

test('sums up the recent projects', () => {
  const now = new Date(2024, 4, 20, 12).getTime();
  // Months count from 0, so 4 is May. Midnight on the 17th to noon on the 20th is three and a half
  // days, worded as 3.
  const threeDaysAgo = new Date(2024, 4, 17).getTime();
  expect(homeSummaryLine(1, threeDaysAgo, now)).toBe('1 project · last opened 3 days ago');
  expect(homeSummaryLine(0, threeDaysAgo, now)).toMatch(/^Nothing open yet/);
});

test.each([
  ['Ann Maria Example', 'AE'],
  [' you ', 'Y'],
  ['', '?'],
])('"%s" has the initials %s', (name, initials) => {
  expect(nameInitials(name)).toBe(initials);
});
