/*
 * Binds single keys on the window to mask tools for as long as the calling component is mounted.
 */
import { useEffect } from 'react';
import { modalStack } from '../../ui/modal/modalStack';
import { isTextField } from '../../ui/textField';
import type { MaskTool } from '../mask/maskBrush';
import { useMaskEditor } from '../mask/maskEditor';

const toolKeys: Readonly<Record<string, MaskTool>> = { b: 'brush', e: 'eraser', v: 'select' };

/** Tools by single keys, except while the author types or a question is open. */
export function useMaskKeys(): void {
  useEffect(() => {
    const choose = (event: KeyboardEvent) => {
      // Lower-casing lets B choose the brush under Shift or Caps Lock too, as Shift isn't among
      // the modifiers refused below.
      const tool = toolKeys[event.key.toLowerCase()];
      const isPlain = !event.ctrlKey && !event.metaKey && !event.altKey;
      if (!tool || !isPlain || isTextField(event.target) || modalStack.length > 1) return;
      // Read at each press, so the listener needs no renewal.
      useMaskEditor.getState().setTool(tool);
    };
    window.addEventListener('keydown', choose);
    return () => window.removeEventListener('keydown', choose);
  }, []);
}
