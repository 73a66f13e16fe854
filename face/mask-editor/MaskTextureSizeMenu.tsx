/*
 * Offers the texture sizes as a menu, shows the document's present size on its button and writes
 * the chosen one back to the store.
 */
import { Button } from '../../ui/controls/Button';
import { Menu } from '../../ui/controls/Menu';
import { MASK_RESOLUTIONS } from '../mask/maskDocument';
import { useMaskEditor } from '../mask/maskEditor';
import { MaskMenuIcon } from './maskIcons';

/**
 * Keyed by side length; a size without an entry gets no note.
 */
const notes: Readonly<Record<number, string>> = { 512: 'smallest', 2048: 'sharpest' };

/**
 * Menu values are strings, so 512 goes in as "512" and is turned back with Number when chosen.
 */
const items = MASK_RESOLUTIONS.map((side) => ({
  value: String(side),
  label: `${side}²`,
  note: notes[side],
}));

export function MaskTextureSizeMenu() {
  const resolution = useMaskEditor(({ doc }) => doc.resolution);
  // Until the editor is ready the button that opens the menu is disabled.
  const isReady = useMaskEditor((editor) => editor.isReady);
  return (
    <Menu
      label="Change the texture size"
      align="start"
      width={200}
      items={items}
      onSelect={(side) => useMaskEditor.getState().setResolution(Number(side))}
    >
      <Button disabled={!isReady} title="Change the texture size">
        {resolution}² <MaskMenuIcon />
      </Button>
    </Menu>
  );
}
