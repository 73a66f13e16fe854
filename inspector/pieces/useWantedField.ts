import { useEffect, useRef } from 'react';
import type { ManifestPointer } from '../../document/filterManifest';
import { useShellUi } from '../../workbench/shellUi';

/**
 * For the field of a setting: it takes the focus when the author comes for that setting. What has more
 * fields below it goes to the top.
 */
export function useWantedField<Element extends HTMLElement>(
  setting: ManifestPointer,
  { atTop = false } = {},
) {
  const field = useRef<Element>(null);
  const selection = useShellUi((shell) => shell.selection);
  useEffect(() => {
    if (selection?.detail !== setting) return;
    // Shown also when the mouse led here: the author looks elsewhere.
    field.current?.focus({ focusVisible: true });
    if (atTop) field.current?.scrollIntoView({ block: 'start' });
    // Only once: the field may go and come back while its author is elsewhere.
    useShellUi.getState().select({ ...selection, detail: undefined });
  }, [selection, setting, atTop]);
  return field;
}
