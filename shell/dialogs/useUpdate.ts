/*
 * Drives the update dialog through check, download and install over the updates bridge. Each step
 * needs what the one before left in the state: the download takes its source from the checked
 * record, and the install takes the path that the download gave. Failures of all three end up as
 * text in `error`. Without a bridge, a check reports that updates need the installed app, and the
 * other two steps do nothing.
 */
import { useEffect, useRef, useState } from 'react';
import type { Unsubscribe } from '../../bridge/channels';
import type { UpdateRecord } from '../../bridge/hostRecords';
import { getUpdatesBridge } from '../updates/getUpdatesBridge';

/**
 * `phase` belongs to the check and `transfer` to the later steps, so a failed download leaves the
 * checked record on view.
 */
interface UpdateState {
  readonly phase: 'checking' | 'result' | 'error';
  readonly info?: UpdateRecord;
  readonly error?: string;
  readonly transfer: 'idle' | 'downloading' | 'installing';
  /** Of the download, 0 to 1. */
  readonly fraction: number;
  /** Path of the downloaded and verified installer. */
  readonly installer?: string;
}

const notInstalled = 'Updates are only available in the installed Studio app.';

/** The steps of an update by hand: check, download, install. */
export function useUpdate(seed?: UpdateRecord) {
  const [state, setState] = useState<UpdateState>({
    phase: seed ? 'result' : 'checking',
    info: seed,
    transfer: 'idle',
    fraction: 0,
  });
  // Merges into the newest state, so progress events arriving during a download don't undo other
  // changes.
  const change = (changes: Partial<UpdateState>) => setState((now) => ({ ...now, ...changes }));
  const progress = useRef<Unsubscribe>(undefined);

  const check = async () => {
    change({ phase: 'checking', error: undefined });
    // A rejected call takes the shape of a failed result. Without a bridge the result is
    // undefined, which selects the `notInstalled` text below.
    const result = await getUpdatesBridge()
      ?.check()
      .catch((error: Error) => ({ ok: false as const, error: error.message }));
    if (result?.ok) change({ phase: 'result', info: result.data });
    else change({ phase: 'error', error: result?.error ?? notInstalled });
  };

  const download = async () => {
    const bridge = getUpdatesBridge();
    const installer = state.info?.download;
    if (!bridge || !installer) return;
    change({ transfer: 'downloading', fraction: 0, error: undefined });
    // Subscribed before the download starts, so that its first events count; kept in the ref so
    // that closing the dialog can unsubscribe too.
    progress.current = bridge.onProgress(({ fraction }) => change({ fraction }));
    try {
      change({ installer: await bridge.download(installer) });
    } catch (error) {
      change({ error: (error as Error).message || 'Download failed.' });
    } finally {
      progress.current?.();
      // Back to idle after success and failure alike; a finished download is recognized by
      // `installer`.
      change({ transfer: 'idle' });
    }
  };

  const install = async () => {
    const bridge = getUpdatesBridge();
    if (!bridge || !state.installer) return;
    change({ transfer: 'installing', error: undefined });
    const result = await bridge
      .install(state.installer)
      .catch((error: Error) => ({ ok: false, error: error.message }));
    // On success `transfer` stays at 'installing', as the installer has taken over.
    if (result.ok) return;
    change({ transfer: 'idle', error: result.error || 'Could not launch the installer.' });
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: the seed is what the dialog opens with
  useEffect(() => {
    if (!seed) check();
    // Reads the ref at unmount, so it ends the subscription of a download started long after this
    // effect ran.
    return () => progress.current?.();
  }, []);

  return { ...state, check, download, install };
}
