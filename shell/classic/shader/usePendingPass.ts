import { useEffect, useEffectEvent } from 'react';
import { flushSync } from 'react-dom';
import type { ChainPass } from '../../../document/filterManifest';
import { setCustomPass } from '../../../document/manifest/chainPasses';
import { registerSessionPart } from '../../../document/session/sessionParts';

/** Has the program save, keep and ask about a pass that its author has not applied yet. */
export function usePendingPass(
  pending: ChainPass | undefined,
  asItMayRun: (pass: ChainPass) => ChainPass,
  apply: (pass: ChainPass) => void,
): void {
  const find = useEffectEvent(() => pending);
  const findRunnable = useEffectEvent(() => pending && asItMayRun(pending));
  const applyPending = useEffectEvent(() => pending && apply(asItMayRun(pending)));
  useEffect(
    () =>
      registerSessionPart({
        revision: () => find(),
        addTo(contents) {
          const pass = findRunnable();
          return pass
            ? { ...contents, manifest: setCustomPass(contents.manifest, pass) }
            : contents;
        },
        isUnsaved: () => find() !== undefined,
        // Drawn at once, so that whoever asks next finds it applied.
        storeDraft: () => flushSync(() => applyPending()),
      }),
    [],
  );
}
