import { useState } from 'react';

export interface RecentColours {
  /** Newest first. */
  readonly recents: readonly string[];
  readonly remember: (colour: string) => void;
}

const mostColours = 8;

/** The colours that the author settled on while the panel is open. */
export function useRecentColours(): RecentColours {
  const [recents, setRecents] = useState<readonly string[]>([]);
  const remember = (colour: string) =>
    setRecents((known) => [...new Set([colour, ...known])].slice(0, mostColours));
  return { recents, remember };
}
