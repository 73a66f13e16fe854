import { pluralize } from '../../../base/pluralize';
import type { ExportIssue, ExportValidationResult } from '../../../document/exportIssue';

/** Where filters run. The export check speaks for the first one only. */
export const targetRuntimes = {
  native: { label: 'iOS · Android' },
  web: {
    label: 'Web',
    why: 'Web is a separate runtime — the SDK’s web/ package, with its own compatibility check. Studio does not run it, so nothing here claims a Web result.',
  },
} as const;

/** What the first part of an issue's code stands for. */
export const issueFamilyWords: Readonly<Record<string, string>> = {
  manifest: 'manifest fields the SDK requires',
  chain: 'the filter chain',
  asset: 'asset entries',
  ref: 'files the package does not hold',
  sequence: 'sequence frames',
  enum: 'a value the SDK silently replaces',
  trigger: 'triggers that never fire',
  format: 'formats the SDK cannot decode',
  pass: 'pass inputs',
  text: 'characters the font renderer cannot draw',
};

/** Whether a filter runs as it was authored. */
export interface TargetsVerdict {
  readonly verdict: 'runs' | 'notes' | 'broken' | 'pending' | 'unreadable';
  readonly summary: string;
  readonly detail: readonly string[];
  readonly families: readonly string[];
  readonly blockers: number;
  readonly warnings: number;
}

const noFindings = { detail: [], families: [], blockers: 0, warnings: 0 } as const;

export const pendingVerdict: TargetsVerdict = {
  ...noFindings,
  verdict: 'pending',
  summary: 'Measuring…',
};

export function unreadableVerdict(message: string): TargetsVerdict {
  return { ...noFindings, verdict: 'unreadable', summary: 'Not measured', detail: [message] };
}

export function targetsVerdict(result: ExportValidationResult): TargetsVerdict {
  const { issues } = result;
  const { label } = targetRuntimes.native;
  if (issues.length === 0) return { ...noFindings, verdict: 'runs', summary: label };
  const findings = {
    detail: issues.map(({ message }) => message),
    families: issueFamilies(issues),
    blockers: result.blockers.length,
    warnings: result.warnings.length,
  };
  return findings.blockers > 0
    ? { ...findings, verdict: 'broken', summary: 'Not as authored' }
    : { ...findings, verdict: 'notes', summary: `${label} · notes` };
}

export function issueFamily(code: string): string {
  const prefix = code.split('.', 1)[0] ?? code;
  return Object.hasOwn(issueFamilyWords, prefix) ? (issueFamilyWords[prefix] ?? prefix) : prefix;
}

export function issueFamilies(issues: readonly Pick<ExportIssue, 'code'>[]): string[] {
  return [...new Set(issues.map(({ code }) => issueFamily(code)))];
}

/** The verdict in full, a paragraph for each thing there is to say. */
export function describeTargets(targets: TargetsVerdict): string {
  return [openingSentence(targets), targetRuntimes.web.why, ...targets.detail].join('\n\n');
}

function openingSentence({ verdict, families, blockers, warnings }: TargetsVerdict): string {
  const { label } = targetRuntimes.native;
  const kinds = families.join(', ');
  switch (verdict) {
    case 'runs':
      return `Runs on ${label} — the export check found nothing.`;
    case 'notes':
      return `Runs on ${label}, with ${pluralize(warnings, 'note')}: ${kinds}.`;
    case 'broken':
      return `On ${label} this does not do what the manifest says — ${pluralize(blockers, 'problem')}: ${kinds}.`;
    case 'pending':
      return 'Opening the package to measure it.';
    case 'unreadable':
      return 'The package could not be opened, so nothing about it is claimed.';
  }
}
