import { create } from 'zustand';
import type { DeviceRecord, LivePreviewStatus } from '../bridge/hostRecords';
import { readPreference, writePreference } from '../engine/previewPreferences';

export interface DeviceSendResult {
  readonly ok: boolean;
  readonly detail: string;
}

export interface LastSendResult extends DeviceSendResult {
  /** Time of day, as the author writes it. */
  readonly at: string;
}

export interface LivePreviewState {
  /** Null until the server has answered once. */
  readonly status: LivePreviewStatus | null;
  readonly devices: readonly DeviceRecord[];
  readonly sending: boolean;
  readonly lastResult: LastSendResult | null;
  readonly error: string | null;
  /** Browsers get every edit, as phones always do. */
  readonly followBrowsers: boolean;
  setError(error: string | null): void;
  setFollowBrowsers(isOn: boolean): void;
}

const followBrowsersKey = 'kelvra-follow-browsers';

/** The phones and browsers that show the open filter. */
export const useLivePreview = create<LivePreviewState>()((set) => ({
  status: null,
  devices: [],
  sending: false,
  lastResult: null,
  error: null,
  followBrowsers: readPreference(followBrowsersKey, ['0', '1']) === '1',
  setError: (error) => set({ error }),
  setFollowBrowsers: (followBrowsers) => {
    writePreference(followBrowsersKey, followBrowsers ? '1' : '0');
    set({ followBrowsers });
  },
}));

export const isBrowser = ({ kind }: Pick<DeviceRecord, 'kind'>): boolean => kind === 'browser';

/** "Chrome 140"; a browser that doesn't tell its version is known by the extension alone. */
export function platformOf(device: DeviceRecord): string {
  if (!isBrowser(device)) return `iOS ${device.osVersion}`;
  return hasVersion(device) ? `Chrome ${device.osVersion}` : 'extension';
}

const hasVersion = ({ osVersion }: DeviceRecord) => osVersion !== '' && osVersion !== 'Unknown';

export const timeOfDay = (): string => new Date().toLocaleTimeString();
