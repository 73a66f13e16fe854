import { type DependencyList, useEffect, useMemo } from 'react';

/** Something that holds memory of the graphics card for as long as it is in use. */
export function useDisposable<Held extends { dispose(): void } | null>(
  make: () => Held,
  dependencies: DependencyList,
): Held {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names them
  const held = useMemo(make, dependencies);
  useEffect(() => () => held?.dispose(), [held]);
  return held;
}
