/*
 * Tracks which first steps an author has taken and keeps them as stored JSON. The saved steps are
 * read once, when the module loads, and `describe` derives the list, the next step and
 * completeness from them. Marking a step saves the enlarged set and derives everything again, so
 * the derived fields always match `done`.
 */
import { create } from 'zustand';
import { readStoredJson, writeStoredJson } from '../ui/storedJson';

/**
 * The key order is the order of the steps and so decides what `next` names. The keys are also what
 * is saved: renaming one forgets that step for authors who had done it.
 */
const stepLabels = {
  connectedPhone: 'Connect your phone',
  openedTemplate: 'Open a template',
  addedOwnAsset: 'Add your own image as a layer',
  exported: 'Export a .kelvra package',
} as const;

export type ChecklistStepId = keyof typeof stepLabels;

type ReachedSteps = Readonly<Partial<Record<ChecklistStepId, true>>>;

export interface ChecklistStep {
  readonly id: ChecklistStepId;
  readonly label: string;
  readonly done: boolean;
}

export interface FirstFilterChecklist {
  readonly done: ReachedSteps;
  readonly steps: readonly ChecklistStep[];
  readonly complete: boolean;
  /** The first step not yet done. */
  readonly next: ChecklistStep | undefined;
  reached(step: ChecklistStepId): void;
}

const storageKey = 'kelvra-studio-first-filter';
const stepIds = Object.keys(stepLabels) as ChecklistStepId[];

function describe(done: ReachedSteps) {
  const steps = stepIds.map((id) => ({ id, label: stepLabels[id], done: done[id] === true }));
  const next = steps.find((step) => !step.done);
  return { done, steps, next, complete: !next };
}

function loadReachedSteps(): ReachedSteps {
  const stored = readStoredJson(storageKey);
  return typeof stored === 'object' && !Array.isArray(stored) ? (stored as ReachedSteps) : {};
}

/** What a new author tries on the way to a first filter. */
export const useFirstFilterChecklist = create<FirstFilterChecklist>()((set, get) => ({
  ...describe(loadReachedSteps()),
  reached: (step) => {
    // A step marked again neither writes to storage nor wakes subscribers.
    if (get().done[step]) return;
    const done = { ...get().done, [step]: true as const };
    writeStoredJson(storageKey, done);
    set(describe(done));
  },
}));

export const markChecklistStep = (step: ChecklistStepId): void =>
  useFirstFilterChecklist.getState().reached(step);
