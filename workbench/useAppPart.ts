import { useEffect, useState } from 'react';
import { type AppParts, loadAppPart } from './appParts';

interface LoadedPart<Part> {
  /** Absent while it loads. */
  readonly part?: Part;
  readonly error?: Error;
}

/** A part that loads beside the shell, once it is needed; the rest works on without it. */
export function useLoadedPart<Name extends keyof AppParts>(
  name: Name,
  isNeeded = true,
): LoadedPart<AppParts[Name]> {
  const [loaded, setLoaded] = useState<LoadedPart<AppParts[Name]>>({});
  useEffect(() => {
    if (!isNeeded) return;
    loadAppPart(name).then(
      (part) => setLoaded({ part }),
      (error: Error) => {
        console.error(`[shell] ${name} failed to load`, error);
        setLoaded({ error });
      },
    );
  }, [name, isNeeded]);
  return loaded;
}

/** The same for those who have nothing to say about a failure. */
export const useAppPart = <Name extends keyof AppParts>(name: Name, isNeeded?: boolean) =>
  useLoadedPart(name, isNeeded).part;
