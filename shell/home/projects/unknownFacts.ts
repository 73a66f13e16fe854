import type { ProjectFacts } from './projectFacts';
import { pendingVerdict, unreadableVerdict } from './targetsVerdict';

const nothingKnown = { bytes: 0, size: '—', layerCount: 0, entryCount: 0 } as const;

export function pendingProjectFacts(): ProjectFacts {
  return {
    ...nothingKnown,
    contents: { kinds: [], words: [], label: 'Measuring…' },
    targets: pendingVerdict,
  };
}

export function unmeasuredFacts(message: string): ProjectFacts {
  return {
    ...nothingKnown,
    contents: { kinds: [], words: [], label: 'Not measured' },
    targets: unreadableVerdict(message),
  };
}
