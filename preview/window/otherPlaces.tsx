/*
 * Builds the menu of places where the filter can play and holds the actions behind its items. The
 * list is put together from the window's state, the server's status and the connected devices, and
 * each item carries a `value`. When an item is chosen, that value is the key that leads to its
 * action, so the two must be kept in step.
 */
import type { DeviceRecord } from '../../bridge/hostRecords';
import type { MenuItem } from '../../ui/controls/menuItem';
import { useShellUi } from '../../workbench/shellUi';
import { BrowserIcon, FollowedIcon, PhoneIcon, SettingsIcon, WindowIcon } from '../deviceIcons';
import { isBrowser, type LivePreviewState, useLivePreview } from '../livePreview';
import { runToAllDestinations } from '../runToAllDestinations';

type Places = Pick<LivePreviewState, 'devices' | 'followBrowsers' | 'status'> & {
  readonly isWindowOpen: boolean;
};

/** The menu of everywhere else that the filter can play. */
export function otherPlaces({ devices, followBrowsers, status, isWindowOpen }: Places): MenuItem[] {
  // A missing status counts as a stopped server.
  const isServing = status?.isRunning === true;
  const phones = devices.filter((device) => !isBrowser(device));
  // Browsers are listed only while the server runs, phones whenever they are connected. The phones
  // share the value `send`, so choosing one starts a run to every place, not to that phone alone.
  return [
    {
      value: 'window',
      label: isWindowOpen ? 'Close the floating window' : 'Floating window',
      note: isWindowOpen ? 'Open' : undefined,
      icon: <WindowIcon />,
    },
    ...(isServing ? browserItems(devices.filter(isBrowser), followBrowsers) : []),
    ...(phones.length > 0 ? [{ kind: 'section', label: 'Devices' } as const] : []),
    ...phones.map(({ deviceName, osVersion }) => ({
      value: 'send',
      label: deviceName,
      note: osVersion,
      icon: <PhoneIcon />,
    })),
    ...(devices.length === 0
      ? ([
          { kind: 'separator' },
          {
            kind: 'footer',
            label: isServing
              ? 'No phone or browser connected yet.'
              : 'The live-preview server is not running.',
          },
        ] as const)
      : []),
    { kind: 'separator' },
    { value: 'setup', label: 'Devices & setup…', icon: <SettingsIcon /> },
  ];
}

/**
 * With no browser connected, the section offers the setup help instead of an empty list.
 */
function browserItems(browsers: readonly DeviceRecord[], isFollowing: boolean): MenuItem[] {
  const heading = { kind: 'section', label: 'Browsers' } as const;
  if (browsers.length === 0) {
    return [
      heading,
      {
        value: 'browser-setup',
        label: 'Preview in a browser…',
        note: 'Chrome',
        icon: <BrowserIcon />,
      },
      {
        kind: 'footer',
        label: 'Install the Kelvra Studio Preview extension to test your filter in a browser.',
      },
    ];
  }
  // Following is one switch for all browsers, so they share a value and show the same note: with
  // two connected, choosing either changes both.
  return [
    heading,
    ...browsers.map(({ deviceName }) => ({
      value: 'follow',
      label: deviceName,
      note: isFollowing ? 'Live' : 'Tap to follow',
      icon: isFollowing ? <FollowedIcon /> : <BrowserIcon />,
    })),
  ];
}

/** What choosing an item does, but for the window's own. */
export const placeActions: Readonly<Record<string, () => unknown>> = {
  setup: () => useShellUi.getState().setLivePreviewSetupOpen(true),
  'browser-setup': () => useShellUi.getState().setBrowserPreviewHelpOpen(true),
  follow: () => {
    // Read when the item is chosen, so the switch flips the current value and not the one from
    // when the menu was drawn.
    const { followBrowsers, setFollowBrowsers } = useLivePreview.getState();
    setFollowBrowsers(!followBrowsers);
  },
  send: runToAllDestinations,
};
