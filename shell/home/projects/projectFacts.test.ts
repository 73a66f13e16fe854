/*
 * Checks the way from a project to the verdict on its targets: projectFacts measures and tests a
 * whole project, targetsVerdict sums up a list of issues, and describeTargets puts that into
 * paragraphs. The first test goes through real checks, the second feeds in issues made by hand.
 */
import { expect, test } from 'vitest';
import type { ExportIssue } from '../../../document/exportIssue';
import { defaultManifest } from '../../../document/manifest/defaultManifest';
import { projectFacts } from './projectFacts';
import { describeTargets, issueFamilies, targetsVerdict } from './targetsVerdict';

test('measures what a project would export, and checks it', () => {
  const data = new Uint8Array(5000);
  const picture = { id: 'a', type: 'texture', name: 'a.png', metadata: {}, data } as const;
  const named = { ...defaultManifest, name: 'Named' };
  const whole = projectFacts(
    { ...named, assets: { a: { type: 'texture', file: 'assets/a.png' } } },
    [{ ...picture, originalPath: 'assets/a.png', manifestKey: 'a' }],
  );
  expect(whole).toMatchObject({ entryCount: 2, targets: { blockers: 0 } });
  expect(whole.bytes).toBeGreaterThan(5000);

  // The manifest still names assets/a.png, but no asset is handed over, so the verdict must turn
  // to broken.
  const broken = projectFacts(
    { ...named, assets: { a: { type: 'texture', file: 'assets/a.png' } } },
    [],
  );
  expect(broken.targets).toMatchObject({ verdict: 'broken', summary: 'Not as authored' });
  expect(broken.targets.families).toContain('files the package does not hold');
});

/**
 * Message and locator are filler; the tests turn on severity and code.
 */
const issue = (severity: ExportIssue['severity'], code: string): ExportIssue => ({
  severity,
  code,
  message: `About ${code}`,
  locator: { target: 'manifest', pointer: '' },
});

test('explains a verdict: the problems count, the notes are listed too', () => {
  const blockers = [issue('blocker', 'manifest.name.missing')];
  const warnings = [issue('warning', 'format.font.woff2'), issue('warning', 'format.image.webp')];
  const issues = [...blockers, ...warnings];
  // Paragraphs are split at blank lines. After the two opening ones comes one per issue, 1 blocker
  // and 2 warnings, hence 3 details. The heading counts just the blocker as a problem, yet names
  // the families of all three, with both format warnings sharing one.
  const [first, web, ...details] = describeTargets(
    targetsVerdict({ ok: false, blockers, warnings, issues }),
  ).split('\n\n');
  expect(first).toBe(
    'On iOS · Android this does not do what the manifest says — 1 problem: manifest fields the SDK requires, formats the SDK cannot decode.',
  );
  expect(web).toMatch(/^Web is a separate runtime/);
  expect(details).toHaveLength(3);

  const notes = targetsVerdict({ ok: true, blockers: [], warnings, issues: warnings });
  expect(notes.summary).toBe('iOS · Android · notes');
  expect(describeTargets(notes)).toContain('with 2 notes: formats');
  // Plain objects inherit a property called constructor. The lookup of families must not find that
  // one, but fall back to the first part of the code.
  expect(issueFamilies([issue('warning', 'constructor.x')])).toEqual(['constructor']);
});
