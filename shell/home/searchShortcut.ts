import { type RefObject, useEffect } from 'react';
import { modalStack } from '../../ui/modal/modalStack';

/** Cmd or Ctrl with K goes to the search field that is showing, if there is one. */
export function useSearchShortcut(searchRef: RefObject<HTMLInputElement | null>): void {
  useEffect(() => {
    const goToSearch = (event: KeyboardEvent) => {
      const field = searchRef.current;
      if (event.key.toLowerCase() !== 'k' || !(event.metaKey || event.ctrlKey)) return;
      if (!field || modalStack.length > 0) return;
      event.preventDefault();
      field.focus();
      field.select();
    };
    window.addEventListener('keydown', goToSearch);
    return () => window.removeEventListener('keydown', goToSearch);
  }, [searchRef]);
}
