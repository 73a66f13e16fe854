/*
 * Shows Select, Menu and Tooltip with one list of options and one list of actions, which between
 * them cover the variants of an entry: notes, icons, shortcuts, tones, disabled entries and
 * dividers. The first two lists keep their choice in Live, while the disabled one has a fixed
 * value. The menus ignore what is picked, so no action here changes anything.
 */
import { Ellipsis, Image, Smile, Wand2 } from 'lucide-react';
import { Button } from '../controls/Button';
import { IconButton } from '../controls/IconButton';
import { Menu } from '../controls/Menu';
import type { MenuItem } from '../controls/menuItem';
import { Select, type SelectOption } from '../controls/Select';
import { Tooltip } from '../controls/Tooltip';
import { icon } from '../icons/icon';
import { Live, Samples } from './Samples';

/**
 * Each call of icon makes a new component, so these are made once, outside render; made inside,
 * React would see another type at every render and mount the glyph anew. The first three are drawn
 * at 14 px, and MoreIcon takes the default of 16.
 */
const FaceIcon = icon(Smile, 14);
const PictureIcon = icon(Image, 14);
const EffectIcon = icon(Wand2, 14);
const MoreIcon = icon(Ellipsis);

/**
 * A value given to a Select should be one of these, as 'multiply' and 'normal' are below. The
 * disabled entry also carries a note that tells why.
 */
const blendModes: readonly SelectOption[] = [
  { value: 'normal', label: 'Normal' },
  { value: 'multiply', label: 'Multiply', note: 'darkens' },
  { value: 'screen', label: 'Screen', note: 'lightens' },
  { value: 'overlay', label: 'Overlay' },
  { value: 'dodge', label: 'Colour dodge', disabled: true, note: 'newer SDK' },
  { value: 'face', label: 'Follow the face', icon: <FaceIcon /> },
];

/**
 * Only entries with a value stand for an action; the section, separator and footer have a kind
 * instead and merely arrange or explain the list.
 */
const layerActions: readonly MenuItem[] = [
  { value: 'rename', label: 'Rename', shortcut: 'F2' },
  { value: 'duplicate', label: 'Duplicate', shortcut: 'Ctrl+D' },
  { kind: 'section', label: 'Add below' },
  { value: 'picture', label: 'Picture', icon: <PictureIcon />, note: 'PNG, JPEG' },
  { value: 'effect', label: 'Effect', icon: <EffectIcon />, disabled: true },
  { kind: 'separator' },
  { value: 'hide', label: 'Hide from the stack', tone: 'quiet' },
  { value: 'delete', label: 'Delete layer', tone: 'danger', shortcut: 'Del' },
  { kind: 'footer', label: 'Changes apply to every part of the layer.' },
];

export function PopupSamples() {
  // The second menu is wrapped in a tooltip, so one icon button serves as the trigger of both.
  return (
    <Samples title="Lists, menus and tooltips">
      <Live initial="multiply">
        {(value, set) => (
          <Select aria-label="Blend mode" value={value} onChange={set} options={blendModes} />
        )}
      </Live>
      <Live initial="">
        {(value, set) => (
          <Select aria-label="Empty" value={value} onChange={set} options={blendModes} />
        )}
      </Live>
      <Select
        aria-label="Disabled"
        value="normal"
        onChange={() => {}}
        options={blendModes}
        disabled
      />
      <Menu items={layerActions} onSelect={() => {}} label="Layer" align="start">
        <Button>Layer actions</Button>
      </Menu>
      <Tooltip text="More for this layer">
        <Menu items={layerActions} onSelect={() => {}} label="More">
          <IconButton label="More">
            <MoreIcon />
          </IconButton>
        </Menu>
      </Tooltip>
      <Tooltip text="Blurs what lies behind the person; costs about a millisecond a frame.">
        <Button variant="quiet">Hover or focus me</Button>
      </Tooltip>
    </Samples>
  );
}
