import { useEffect, useState } from 'react';

interface Loaded<Part> {
  /** Absent while it loads. */
  readonly part?: Part;
  readonly error?: Error;
}

/** Only successes are kept: whoever mounts after a failure tries again. */
const loadedParts = new Map<string, unknown>();

/**
 * A module of "src/panels" that loads once it is needed. The name must stay the same for as long as the
 * caller is mounted.
 */
export function useOnDemand<Part>(
  name: string,
  load: () => Promise<Part>,
  isNeeded = true,
): Loaded<Part> {
  const [loaded, setLoaded] = useState<Loaded<Part>>(() => ({
    part: loadedParts.get(name) as Part | undefined,
  }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: the name says what is loaded
  useEffect(() => {
    if (!isNeeded || loaded.part) return;
    let isWanted = true;
    load().then(
      (part) => {
        loadedParts.set(name, part);
        if (isWanted) setLoaded({ part });
      },
      (error: Error) => {
        console.error(`[shell] ${name} failed to load`, error);
        if (isWanted) setLoaded({ error });
      },
    );
    return () => {
      isWanted = false;
    };
  }, [name, isNeeded]);

  return loaded;
}
