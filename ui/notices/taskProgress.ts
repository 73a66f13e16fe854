import { create } from 'zustand';
import { nextPaint } from '../nextPaint';

/** Where the page's one long task stands. */
export interface ProgressStage {
  readonly title: string;
  readonly label: string;
  /** The fraction done, 0 to 1. */
  readonly pct: number;
}

export interface TaskProgressStore {
  readonly stage: ProgressStage | null;
  set(stage: ProgressStage | null): void;
}

export const useTaskProgressStore = create<TaskProgressStore>()((set) => ({
  stage: null,
  set: (stage) => set({ stage }),
}));

export interface ProgressTask {
  /** Shows the step, and resolves once it is on screen: the step may then block the page. */
  stage(label: string, fraction: number): Promise<void>;
  /** Hides the overlay; to be called on every way out of the task. */
  done(): void;
}

export function beginProgressTask(title: string): ProgressTask {
  const { set } = useTaskProgressStore.getState();
  return {
    stage: (label, fraction) => {
      set({ title, label, pct: fraction });
      return nextPaint();
    },
    done: () => set(null),
  };
}
