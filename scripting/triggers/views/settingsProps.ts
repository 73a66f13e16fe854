import type { TriggerSettings } from '../faceSignalTrigger';

/** What the groups of a trigger's settings get. */
export interface TriggerSettingsProps {
  readonly shown: TriggerSettings;
  /** Gets what the author changed. */
  readonly report: (patch: Partial<TriggerSettings>) => void;
}
