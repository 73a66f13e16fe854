/*
 * Tells the author what the chosen signal costs at runtime and offers one-click ways to avoid that
 * cost. No signal shows nothing, a derived signal gets a plain note, and every other name is
 * treated as a blendshape with a warning. The buttons send a patch of the signal alone.
 */
import { Gauge } from 'lucide-react';
import { Button } from '../../../ui/controls/Button';
import { icon } from '../../../ui/icons/icon';
import type { TriggerBinding, TriggerGesture, TriggerSettings } from '../faceSignalTrigger';
import { blendshapeToDerivedSignal, isDerivedSignal } from '../signals';
import { InfoNote, WarningNote } from './Notes';

const GaugeIcon = icon(Gauge, 13);

interface SignalCostNoticeProps {
  readonly signal: string;
  readonly binding: TriggerBinding;
  readonly gesture: TriggerGesture;
  readonly onPatch: (patch: Partial<TriggerSettings>) => void;
}

/** What a signal costs on the device, with a cheaper way where there is one. */
export function SignalCostNotice({ signal, binding, gesture, onPatch }: SignalCostNoticeProps) {
  if (signal === '') return null;
  if (isDerivedSignal(signal)) {
    return (
      <InfoNote>
        {signal} is derived by the runtime from the face mesh, which is always present — no
        blendshape inference, no extra cost.
      </InfoNote>
    );
  }
  // Only some blendshapes have a derived counterpart; for the others the lookup gives undefined
  // and the first offer is left out.
  const proxy = blendshapeToDerivedSignal.get(signal);
  // The two offers are independent, so a signal with a counterpart can show both under a wink.
  // Clearing is offered only for event bindings other than raw, because a raw or continuous
  // trigger has nothing but its signal to go by.
  return (
    <WarningNote icon={GaugeIcon}>
      <span>
        {signal} is a blendshape, so it switches the blendshape model on: ~2 ms/frame, about 6% of
        the frame budget on a mid Adreno. Derived signals (blinkLeft, blinkRight, faceScale,
        headYaw/Pitch/Roll, faceLost, faceFound) cost nothing.
      </span>
      {proxy && (
        <>
          <span>
            {proxy} is the same 0..1 eyelid value from landmarks instead — same polarity, same
            thresholds, no inference. Wink and long blink are free with it.
          </span>
          <Button onClick={() => onPatch({ signal: proxy })}>Use {proxy} instead</Button>
        </>
      )}
      {binding === 'event' && gesture !== 'raw' && (
        <>
          <span>
            This is a {gesture} event, and the evaluator reads the eyes itself — signal is only its
            fallback. Clearing it keeps the gesture working and drops the 2 ms.
          </span>
          <Button onClick={() => onPatch({ signal: '' })}>Clear the signal</Button>
        </>
      )}
    </WarningNote>
  );
}
