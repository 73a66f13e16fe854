import { type AppParts, loadAppPart } from './appParts';
import { useOnDemand } from './panel/useOnDemand';

/** A part that loads beside the shell, once it is needed; the rest works on without it. */
export const useAppPart = <Name extends keyof AppParts>(name: Name, isNeeded?: boolean) =>
  useOnDemand(name, () => loadAppPart(name), isNeeded).part;
