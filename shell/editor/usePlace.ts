import { useEffect, useState } from 'react';
import { loadPlace, type Places } from './places';

interface PlaceState<Place> {
  /** Absent while it loads, and while nobody has written it. */
  readonly place?: Place;
  readonly error?: Error;
}

/** A part of the editor that loads beside the shell; the rest works on without it. */
export function usePlace<Name extends keyof Places>(name: Name): PlaceState<Places[Name]> {
  const [state, setState] = useState<PlaceState<Places[Name]>>({});
  useEffect(() => {
    loadPlace(name).then(
      (place) => setState({ place }),
      (error: Error) => {
        console.error(`[shell] ${name} failed to load`, error);
        setState({ error });
      },
    );
  }, [name]);
  return state;
}
