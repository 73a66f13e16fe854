/*
 * Lets the author set how many frames back a shader looks, by slider or by single steps. The delay
 * lives in the parent: slider and buttons both end in setDelay, which clamps the number and passes
 * a new settings object to onChange, and the next render shows the result. The same wording is
 * used for the slider, the visible text and a live region that has screen readers announce the
 * change.
 */
import { Minus, Plus } from 'lucide-react';
import { IconButton } from '../../ui/controls/IconButton';
import { Slider } from '../../ui/controls/Slider';
import { icon } from '../../ui/icons/icon';
import { SettingRow } from '../../ui/modal/SettingRow';
import {
  clampHistoryDelay,
  framesText,
  historyDelayMax,
  historyDelayMin,
  historySerializedText,
} from '../draft/history';
import type { HistorySettings } from '../draft/shaderDraft';
import styles from './HistoryDelayControl.module.css';

interface HistoryDelayControlProps {
  readonly history: HistorySettings;
  readonly onChange: (history: HistorySettings) => void;
}

const MinusIcon = icon(Minus, 14);
const PlusIcon = icon(Plus, 14);
/**
 * Adapts framesText, which takes a settings object, to the bare number that the slider hands to
 * its format function.
 */
const inWords = (delayFrames: number) => framesText({ delayFrames });

export function HistoryDelayControl({ history, onChange }: HistoryDelayControlProps) {
  const delay = history.delayFrames;
  // The buttons pass delay - 1 and delay + 1 without looking at the limits, so the clamp here is
  // what keeps a step at either end within range. The object is built from delayFrames alone; a
  // further field in HistorySettings would have to be carried over here.
  const setDelay = (frames: number) => onChange({ delayFrames: clampHistoryDelay(frames) });
  return (
    <div className={styles.control}>
      <SettingRow label="How far back">
        <Slider
          className={styles.slider}
          aria-label="How many frames back"
          min={historyDelayMin}
          max={historyDelayMax}
          step={1}
          value={delay}
          format={inWords}
          onChange={setDelay}
        />
        <span className={styles.frames}>{inWords(delay)}</span>
        <IconButton label="One frame closer" onClick={() => setDelay(delay - 1)}>
          <MinusIcon />
        </IconButton>
        <IconButton label="One frame further back" onClick={() => setDelay(delay + 1)}>
          <PlusIcon />
        </IconButton>
      </SettingRow>
      <p>
        Until the buffer fills there is no history — <code>historyReady()</code> is false and both
        readers give the current frame, so a shader can hold off instead of reading uninitialised
        memory.
      </p>
      <p className={styles.stored}>{historySerializedText(history)}</p>
      <p aria-live="polite" className={styles.spoken}>
        {inWords(delay)} back, the current frame before it fills.
      </p>
    </div>
  );
}
