/*
 * Works out everything the Run button displays from one set of inputs, without reading a store or
 * the clock. It first counts the places that could show the filter, then decides whether they are
 * behind the project, and hands both to the wording of label, title and tone. The target's name
 * and kind are worked out separately and don't depend on how the last run went.
 */
import { pluralize } from '../../base/pluralize';
import type { DeviceRecord } from '../../bridge/hostRecords';
import { isBrowser } from '../livePreview';
import type { RunOutcome } from '../runToAllDestinations';

export interface LastRun {
  /** Time of day. */
  readonly at: string;
  readonly outcomes: readonly RunOutcome[];
}

export interface RunInputs {
  readonly devices: readonly DeviceRecord[];
  readonly followBrowsers: boolean;
  readonly isServing: boolean;
  readonly isEngineRunning: boolean;
  readonly isWindowOpen: boolean;
  readonly hasProject: boolean;
  /** Of the project's last change and of the last run, in milliseconds; 0 for none. */
  readonly modified: number;
  readonly lastRunAt: number;
  readonly isRunning: boolean;
  readonly lastRun: LastRun | null;
}

type RunTone = 'normal' | 'stale' | 'failed';

/** What the Run button and its menu say. */
export interface RunState {
  readonly label: string;
  readonly title: string;
  readonly tone: RunTone;
  readonly canRun: boolean;
  readonly target: string;
  readonly targetKind: 'browser' | 'phone' | 'waiting' | 'off';
}

export function runState(inputs: RunInputs): RunState {
  const { devices, isEngineRunning, isWindowOpen, hasProject, lastRunAt } = inputs;
  // The engine preview and the window count as one place each: two devices and an open window make
  // 3.
  const count = devices.length + Number(isEngineRunning) + Number(isWindowOpen);
  const hasPlace = count > 0;
  // Staleness needs an earlier run. With `lastRunAt` at 0 the filter is unsent rather than
  // outdated, and the button says Run instead of Refresh.
  return {
    ...describeRun(inputs, count, hasPlace && lastRunAt > 0 && hasNews(inputs)),
    canRun: hasPlace && hasProject && !inputs.isRunning,
    target: nameTarget(inputs),
    targetKind: targetKind(inputs),
  };
}

/** Phones get the filter when they connect, but a browser that doesn't follow waits for a run. */
function hasNews({ modified, lastRunAt, devices, followBrowsers }: RunInputs): boolean {
  // A connection time that can't be parsed becomes NaN, and the comparison is then false, so such
  // a browser isn't waiting.
  const isWaiting = (device: DeviceRecord) =>
    isBrowser(device) && Date.parse(device.connectedAt) > lastRunAt;
  return modified > lastRunAt || (!followBrowsers && devices.some(isWaiting));
}

function describeRun(
  { isRunning, lastRun, lastRunAt }: RunInputs,
  count: number,
  isStale: boolean,
): Pick<RunState, 'label' | 'title' | 'tone'> {
  const failures = lastRun?.outcomes.filter(({ ok }) => !ok) ?? [];
  // The first test matters for a run without outcomes, where 0 failures out of 0 would otherwise
  // count as a total failure.
  const hasAllFailed = failures.length > 0 && failures.length === lastRun?.outcomes.length;
  // One failure out of two is `stale`, two out of two are `failed`.
  const tone = hasAllFailed ? 'failed' : failures.length > 0 || isStale ? 'stale' : 'normal';
  // While a run is under way only the label changes; title and tone still describe the state
  // before it.
  const show = (label: string, title: string) => ({
    label: isRunning ? 'Sending' : label,
    title,
    tone: tone as RunTone,
  });
  const isNew = lastRunAt === 0;
  if (count === 0) {
    return show(
      failures.length > 0 ? 'Retry' : 'Run',
      'Nothing to run on — start the Studio preview or connect a device',
    );
  }
  // Comes before the check for a first run: a run that failed everywhere leaves `lastRunAt` at 0,
  // yet should offer Retry with its reasons.
  if (failures.length > 0) {
    const list = failures.map(({ destination, detail }) => `${destination} — ${detail}`);
    const what = hasAllFailed ? 'reached nothing' : 'missed some places';
    return show('Retry', `Last run ${what}: ${list.join(' · ')}`);
  }
  if (isNew) return show('Run', 'Send the filter');
  if (isStale) {
    return show('Refresh', `Send the current filter to ${pluralize(count, 'destination')}`);
  }
  return show('Up to date', 'Everything is showing the current filter');
}

/**
 * Devices take precedence over the engine and the window. Three devices give the first one's name
 * followed by “+2”.
 */
function nameTarget({ devices, isEngineRunning, isWindowOpen, isServing }: RunInputs): string {
  const [first] = devices;
  if (first) {
    return devices.length > 1 ? `${first.deviceName} +${devices.length - 1}` : first.deviceName;
  }
  if (isEngineRunning) return isWindowOpen ? 'Studio + window' : 'Studio preview';
  if (isWindowOpen) return 'Preview window';
  return isServing ? 'Waiting for device…' : 'Live Preview off';
}

function targetKind({ devices, isServing }: RunInputs): RunState['targetKind'] {
  // A single phone among browsers makes the whole group `phone`.
  if (devices.length > 0) return devices.every(isBrowser) ? 'browser' : 'phone';
  return isServing ? 'waiting' : 'off';
}
