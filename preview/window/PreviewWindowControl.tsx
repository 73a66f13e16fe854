/*
 * Renders the button that opens and closes the floating preview window, in a plain form and in a
 * shell form with a menu of other places. The window's state comes from one hook, and the shell
 * form adds devices, server status and following from the live-preview store to choose its label,
 * icon and menu items. While the window is open, either form also shows a pin button.
 */
import { pluralize } from '../../base/pluralize';
import { hostBridge } from '../../bridge/hostBridge';
import { Button } from '../../ui/controls/Button';
import { classNames } from '../../ui/controls/classNames';
import { IconButton } from '../../ui/controls/IconButton';
import { Menu } from '../../ui/controls/Menu';
import { Tooltip } from '../../ui/controls/Tooltip';
import { BrowserIcon, OpenIcon, PinIcon, WindowIcon } from '../deviceIcons';
import { isBrowser, useLivePreview } from '../livePreview';
import { otherPlaces, placeActions } from './otherPlaces';
import styles from './PreviewWindowControl.module.css';
import { usePinnedWindow } from './usePinnedWindow';
import { usePreviewWindow } from './usePreviewWindow';

interface PreviewWindowControlProps {
  readonly variant?: 'classic' | 'shell';
}

/** Opens the filter in a window that floats above other programs, and leads to phones and browsers. */
export function PreviewWindowControl({ variant = 'classic' }: PreviewWindowControlProps) {
  // Without a host that can open windows there is nothing to control. The hooks live in the child
  // components, so returning early here doesn't change their order.
  if (!hostBridge()?.previewOpen) return null;
  return variant === 'shell' ? <ShellControl /> : <ClassicControl />;
}

function ShellControl() {
  const { isOpen, toggle } = usePreviewWindow();
  // Each selector returns a stored value as it is; one that built an object of all three would
  // give a new reference on each call.
  const devices = useLivePreview((live) => live.devices);
  const status = useLivePreview((live) => live.status);
  const followBrowsers = useLivePreview((live) => live.followBrowsers);
  const phoneCount = devices.filter((device) => !isBrowser(device)).length;
  // Following counts only while a browser is connected: three devices of which two are phones
  // leave one browser. With phones alone the button keeps saying Preview.
  const isFollowing = followBrowsers && devices.length > phoneCount;

  // The main button toggles the floating window even while it reads Live. The menu's `window` item
  // is handled here because it needs this component's `toggle`; other values are looked up in
  // `placeActions`, and one without an entry does nothing.
  return (
    <div className={styles.control}>
      <div className={styles.joined}>
        <Tooltip text={explain(isFollowing, isOpen)}>
          <Button
            variant={isOpen || isFollowing || phoneCount > 0 ? 'primary' : 'secondary'}
            icon={isFollowing ? <BrowserIcon /> : <WindowIcon />}
            onClick={toggle}
          >
            {isFollowing ? 'Live' : 'Preview'}
            {phoneCount > 0 && <LiveDot count={phoneCount} />}
          </Button>
        </Tooltip>
        <Menu
          label="Other places to play this filter"
          width={248}
          items={otherPlaces({ devices, followBrowsers, status, isWindowOpen: isOpen })}
          onSelect={(place) => (place === 'window' ? toggle() : placeActions[place]?.())}
        >
          <IconButton label="Other places to play this filter" className={styles.more}>
            <OpenIcon />
          </IconButton>
        </Menu>
      </div>
      {isOpen && <PinButton />}
    </div>
  );
}

/**
 * Following is checked first, so its text is shown even if the window is open too.
 */
function explain(isFollowing: boolean, isOpen: boolean): string {
  if (isFollowing) {
    return 'A browser is following your edits. Click for the floating window, or use the menu to stop.';
  }
  return isOpen
    ? 'Close the floating preview window'
    : 'Run this filter through the engine in a window that floats above other apps';
}

/**
 * Expects a count of at least 1, which the caller checks. One device shows a bare dot and three
 * show “3”; the label gives the number in words for either case.
 */
function LiveDot({ count }: { readonly count: number }) {
  const title = `${pluralize(count, 'device')} connected — mirroring live`;
  return (
    <span
      role="img"
      aria-label={title}
      title={title}
      className={classNames(styles.dot, count > 1 && styles.counted)}
    >
      {count > 1 && count}
    </span>
  );
}

/**
 * Names what a click will do, not the present state.
 */
const pinText = (isPinned: boolean) =>
  isPinned
    ? 'Unpin — let other windows cover the preview'
    : 'Keep the preview above all other windows';

/**
 * Mounted only while the window is open, so the pin's state is followed for just that long.
 */
function PinButton() {
  const { isPinned, togglePin } = usePinnedWindow();
  return (
    <Tooltip text={pinText(isPinned)}>
      <IconButton
        label={isPinned ? 'Unpin the preview window' : 'Pin the preview above other windows'}
        selected={isPinned}
        onClick={togglePin}
      >
        <PinIcon />
      </IconButton>
    </Tooltip>
  );
}

/**
 * Leaves out the menu and the live-preview store: here the button depends on nothing but whether
 * the window is open.
 */
function ClassicControl() {
  const { isOpen, toggle } = usePreviewWindow();
  return (
    <div className={styles.control}>
      <Button
        variant={isOpen ? 'primary' : 'secondary'}
        icon={<WindowIcon />}
        title={
          isOpen ? 'Close the floating preview window' : 'Open the preview in a floating window'
        }
        onClick={toggle}
      >
        Preview
      </Button>
      {isOpen && <PinButton />}
    </div>
  );
}
