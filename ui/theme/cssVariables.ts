import { useMemo, useSyncExternalStore } from 'react';

const darkScheme = '(prefers-color-scheme: dark)';

/** Theme tokens for canvases and 3D scenes, which can't read them by themselves. Black when unset. */
function readCssVariables<Name extends string>(
  names: readonly Name[],
): Readonly<Record<Name, string>> {
  const style = getComputedStyle(document.documentElement);
  const entries = names.map((name) => [name, style.getPropertyValue(name).trim() || '#000000']);
  return Object.fromEntries(entries);
}

/** The same, followed as the theme changes. `names` must be the same list at every call. */
export function useCssVariables<Name extends string>(
  names: readonly Name[],
): Readonly<Record<Name, string>> {
  const read = () => Object.values(readCssVariables(names)).join('\n');
  const values = useSyncExternalStore(watchTheme, read);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the values are what is read
  return useMemo(() => readCssVariables(names), [names, values]);
}

function watchTheme(changed: () => void): () => void {
  const observer = new MutationObserver(changed);
  observer.observe(document.documentElement, { attributeFilter: ['data-theme'] });
  const scheme = matchMedia(darkScheme);
  scheme.addEventListener('change', changed);
  return () => {
    observer.disconnect();
    scheme.removeEventListener('change', changed);
  };
}
