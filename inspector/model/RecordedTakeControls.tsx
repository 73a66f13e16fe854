/*
 * Gives a recorded face take a position slider, a play button and a way to discard it. The take,
 * its position and whether it plays live in a shared store, so these controls show changes that
 * other users of the store make. While mounted, the component also joins the clock that moves the
 * take on.
 */
import { useEffect } from 'react';
import { useBlendshapeClipStore } from '../../scene/panels/blendshapes/blendshapeClipStore';
import { takeClock } from '../../scene/panels/blendshapes/takeClock';
import { Button } from '../../ui/controls/Button';
import { SliderRow } from '../fields/SliderRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import styles from './model.module.css';

/** Plays the face take that a phone has sent; shown only while there is one. */
export function RecordedTakeControls() {
  const clip = useBlendshapeClipStore((take) => take.clip);
  const isPlaying = useBlendshapeClipStore((take) => take.playing);
  // Subscribing to the time makes the slider follow playback, at the cost of a render whenever the
  // time changes.
  const currentTime = useBlendshapeClipStore((take) => take.currentTime);
  // The 3D scene, which moves the take on as well, may not have been opened yet.
  useEffect(() => takeClock.join(), []);
  // This has to stay below the hooks, which must run on every render. The clock is therefore
  // joined even while there is no take.
  if (!clip) return null;
  // The actions are picked from the store without subscribing, as only the values read above need
  // to cause a render.
  const { setClip, setPlaying, seek } = useBlendshapeClipStore.getState();
  return (
    <InspectorSection title="Recorded take" keys="companion">
      <SliderRow
        label="Position"
        name="Position in the take"
        hint={`${clip.frames.length} frames · ${clip.names.length} expressions.`}
        max={clip.duration}
        value={currentTime}
        format={(seconds) => `${seconds.toFixed(2)}s`}
        onChange={(seconds) => {
          // Pausing comes before the seek so that playback does not carry the position away while
          // the user drags.
          setPlaying(false);
          seek(seconds);
        }}
      />
      <div className={styles.actions}>
        <Button variant="quiet" onClick={() => setPlaying(!isPlaying)}>
          {isPlaying ? 'Pause' : 'Play'}
        </Button>
        <Button variant="quiet" onClick={() => setClip(null)}>
          Discard
        </Button>
      </div>
      <NoteText>
        Every shape on the model follows the take at once, through the bindings above — which is how
        it will look on a face rather than one expression at a time.
      </NoteText>
    </InspectorSection>
  );
}
