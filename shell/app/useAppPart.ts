import { useEffect, useState } from 'react';
import { type AppParts, loadAppPart } from './appParts';

/** A part that the app root hosts; absent while it loads. The program goes on without a failed one. */
export function useAppPart<Name extends keyof AppParts>(
  name: Name,
  isNeeded = true,
): AppParts[Name] | undefined {
  const [part, setPart] = useState<AppParts[Name]>();
  useEffect(() => {
    if (!isNeeded) return;
    loadAppPart(name).then(setPart, (error) => {
      console.error(`[app] ${name} failed to load`, error);
    });
  }, [name, isNeeded]);
  return part;
}
