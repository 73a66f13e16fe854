/*
 * Lists the callbacks and the functions of each `kelvra` namespace straight from the runtime's
 * tables, so a function added to luaRuntimeApi appears here with no change to the markup.
 */
import { luaRuntimeApi, luaRuntimeCallbacks } from '../lua/luaRuntime';
import styles from './CodePanel.module.css';
import { PanelNote } from './PanelSection';

/**
 * Keeps no state; the scripts section mounts it only while its toggle is on.
 */
export function LuaApiListing() {
  return (
    <div className={styles.card}>
      <PanelNote>
        Everything a script can call. Coordinates are 0..1 with the origin at the top-left, and{' '}
        <code>onUpdate(dt)</code> is the only clock — there is no timer and no coroutine.
      </PanelNote>
      <dl className={styles.api}>
        <dt>callbacks</dt>
        <dd>{luaRuntimeCallbacks.join('  ')}</dd>
        {Object.entries(luaRuntimeApi).map(([namespace, functions]) => (
          <div key={namespace}>
            <dt>kelvra.{namespace}</dt>
            <dd>{functions.join('  ')}</dd>
          </div>
        ))}
      </dl>
    </div>
  );
}
