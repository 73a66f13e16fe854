/*
 * Poses the model from a slider by writing scores to the blendshape clip store and never to the
 * manifest, so a try leaves nothing to undo. An effect's cleanup ends the pose.
 */
import { useEffect, useState } from 'react';
import { useBlendshapeClipStore } from '../../scene/panels/blendshapes/blendshapeClipStore';
import { SliderRow } from '../fields/SliderRow';

interface TryShapeProps {
  readonly shape: string;
  readonly sources: readonly string[];
}

/** Poses the shown model, without a trace in the filter; it goes back to rest when this closes. */
export function TryShape({ shape, sources }: TryShapeProps) {
  const [amount, setAmount] = useState(0);
  const isPosed = amount > 0;
  // Depends on `isPosed` and not on `amount`: going from 0.2 to 0.5 leaves the effect alone, while
  // a return to 0 or an unmount runs `endTry`.
  useEffect(() => (isPosed ? endTry : undefined), [isPosed]);
  return (
    <SliderRow
      label="Try it"
      name={`Try ${shape}`}
      hint="Poses the model as if the face were making this expression."
      max={1}
      value={amount}
      format={(value) => (value === 0 ? 'rest' : value.toFixed(2))}
      onChange={(value) => {
        setAmount(value);
        // The shape and its sources get the same score: `Jaw_Open` bound to `jawOpen`, at 1, gives
        // { Jaw_Open: 1, jawOpen: 1 }.
        const scores = [shape, ...sources].map((name) => [name, value]);
        useBlendshapeClipStore.getState().setScores(Object.fromEntries(scores));
      }}
    />
  );
}

function endTry(): void {
  // With a clip loaded, it seeks to the time the clip already stands at instead of emptying the
  // scores.
  const { clip, currentTime, seek, setScores } = useBlendshapeClipStore.getState();
  if (clip) seek(currentTime);
  else setScores({});
}
