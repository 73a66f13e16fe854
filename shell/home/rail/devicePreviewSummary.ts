import type { StatusTone } from '../../../ui/controls/StatusPill';
import type { AppParts } from '../../../workbench/appParts';
import { useAppPart } from '../../../workbench/useAppPart';
import { useReadableStore } from '../../editor/useReadableStore';

export interface DevicePreviewSummary {
  readonly name: string;
  readonly state: string;
  readonly tone: StatusTone;
}

type PreviewState = Pick<LivePreviewState, 'devices' | 'status' | 'error'>;

const nothingRuns: PreviewState = { devices: [], status: null, error: null };

/** Where a filter would show besides this window. */
function summariseDevicePreview({ devices, status, error }: PreviewState) {
  return error
    ? summary('Device preview', 'Not reachable', 'error')
    : (connected(devices) ??
        summary(
          'In Studio camera',
          status?.isRunning ? 'Waiting for a device' : 'No device connected',
          'neutral',
        ));
}

function connected(devices: PreviewState['devices']): DevicePreviewSummary | undefined {
  const [first, second] = devices;
  if (!first) return undefined;
  return summary(second ? `${devices.length} devices` : first.deviceName, 'Connected', 'good');
}

function summary(name: string, state: string, tone: StatusTone): DevicePreviewSummary {
  return { name, state, tone };
}

type LivePreviewState = ReturnType<AppParts['LivePreview']['useLivePreview']['getState']>;

/** The preview on devices as it is now; nothing runs while that part is still loading. */
export function useDevicePreviewState(): PreviewState {
  const livePreview = useAppPart('LivePreview');
  return useReadableStore<LivePreviewState, PreviewState>(
    livePreview?.useLivePreview,
    (state) => state,
    nothingRuns,
  );
}

export const useDevicePreviewSummary = (): DevicePreviewSummary =>
  summariseDevicePreview(useDevicePreviewState());
