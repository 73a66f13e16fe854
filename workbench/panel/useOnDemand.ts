import { useEffect, useState } from 'react';

interface Loaded<Part> {
  readonly part?: Part;
  readonly error?: unknown;
}

/** Only successes are kept: whoever mounts after a failure tries again. */
const loadedParts = new Map<string, unknown>();

/**
 * A part of the page that loads when it is first needed; absent while it is on its way. The name must
 * stay the same for as long as the caller is mounted. A part that can't be loaded throws here.
 */
export function useOnDemand<Part>(name: string, load: () => Promise<Part>): Part | undefined {
  const [{ part, error }, setLoaded] = useState<Loaded<Part>>(() => ({
    part: loadedParts.get(name) as Part | undefined,
  }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: the name says what is loaded
  useEffect(() => {
    if (loadedParts.has(name)) return;
    let isWanted = true;
    load().then(
      (part) => {
        loadedParts.set(name, part);
        if (isWanted) setLoaded({ part });
      },
      (error) => isWanted && setLoaded({ error }),
    );
    return () => {
      isWanted = false;
    };
  }, [name]);

  if (error) throw error;
  return part;
}
