import { useEffect } from 'react';
import type { StageTool } from './stageTools';

const toolKeys = new Map<string, StageTool>([
  ['v', 'select'],
  ['m', 'move'],
  ['r', 'rotate'],
  ['s', 'resize'],
]);

/** Full-window editors and the home screen switch the keys off; dialogs and menus have their own. */
const keyHolders = '[data-shortcuts="off"], [data-kelvra-overlay]';

/** One letter picks a tool, unless the author types or something else has the keys. */
export function useToolKeys(setTool: (tool: StageTool) => void): void {
  useEffect(() => {
    const handleKey = (event: KeyboardEvent) => {
      const tool = toolKeys.get(event.key.toLowerCase());
      if (!tool || event.metaKey || event.ctrlKey || event.altKey) return;
      if (isEditable(event.target) || document.querySelector(keyHolders)) return;
      event.preventDefault();
      setTool(tool);
    };
    window.addEventListener('keydown', handleKey);
    return () => window.removeEventListener('keydown', handleKey);
  }, [setTool]);
}

function isEditable(target: EventTarget | null): boolean {
  return (
    target instanceof HTMLElement &&
    (target.isContentEditable || target.matches('input, textarea, select'))
  );
}
