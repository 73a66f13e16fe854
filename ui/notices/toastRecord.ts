export type ToastSeverity = 'info' | 'success' | 'error';

/** A short notice in the corner of the window. */
export interface Toast {
  readonly id: number;
  readonly severity: ToastSeverity;
  readonly title: string;
  readonly detail?: string;
  /** How often an equal notice was raised while this one was showing. */
  readonly count: number;
  /** Milliseconds since the epoch of the last raise. */
  readonly createdAt: number;
}
