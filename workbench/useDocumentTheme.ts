import { useLayoutEffect } from 'react';
import { useShellUi } from './shellUi';

/** Puts the shell's theme on the whole page, so that pop-ups and dialogs outside it follow. */
export function useDocumentTheme(): void {
  const theme = useShellUi((shell) => shell.theme);
  useLayoutEffect(() => {
    const { dataset } = document.documentElement;
    const before = dataset.theme;
    dataset.theme = theme;
    return () => {
      if (before === undefined) delete dataset.theme;
      else dataset.theme = before;
    };
  }, [theme]);
}
