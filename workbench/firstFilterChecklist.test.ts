/*
 * Runs the checklist store on a map that stands in for `localStorage`, seeded with one finished
 * step, then marks the others and checks both the state and the saved JSON.
 */
import { expect, test, vi } from 'vitest';

test('the checklist remembers steps and knows the next one', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  stored.set('kelvra-studio-first-filter', '{"connectedPhone":true}');
  // The store reads the saved steps while its module is evaluated, so the stub and the seed must
  // be in place before this import.
  const { markChecklistStep, useFirstFilterChecklist } = await import('./firstFilterChecklist');
  expect(useFirstFilterChecklist.getState().next?.id).toBe('openedTemplate');
  for (const step of ['exported', 'openedTemplate', 'addedOwnAsset'] as const) {
    markChecklistStep(step);
  }
  expect(useFirstFilterChecklist.getState()).toMatchObject({ complete: true, next: undefined });
  expect(JSON.parse(stored.get('kelvra-studio-first-filter')!)).toHaveProperty('exported', true);
});
