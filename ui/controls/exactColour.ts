import { useRef } from 'react';

interface ExactColourOptions<Stored> {
  /** The colour as it is stored, finer than its code; none while nothing is stored. */
  readonly stored: Stored | undefined;
  /** "#rrggbb", as the field shows it. */
  readonly code: string;
  readonly parse: (code: string) => Stored;
  readonly onChange: (stored: Stored) => void;
}

/**
 * What a colour field reports, for colours that are stored as numbers. Looking at a colour must not
 * round it, and cancelling, which gives the first code back, must restore it as it was.
 */
export function useExactColour<Stored>(options: ExactColourOptions<Stored>) {
  const { stored, code, parse, onChange } = options;
  const known = useRef(new Map<string, Stored>());
  return (next: string) => {
    const [shown, wanted] = [code.toLowerCase(), next.toLowerCase()];
    if (wanted === shown) return;
    if (stored !== undefined && !known.current.has(shown)) known.current.set(shown, stored);
    onChange(known.current.get(wanted) ?? parse(next));
  };
}
