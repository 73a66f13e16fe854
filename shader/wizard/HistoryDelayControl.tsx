import { Minus, Plus } from 'lucide-react';
import { IconButton } from '../../ui/controls/IconButton';
import { Select } from '../../ui/controls/Select';
import { Slider } from '../../ui/controls/Slider';
import { icon } from '../../ui/icons/icon';
import { SettingRow } from '../../ui/modal/SettingRow';
import {
  clampHistoryDelay,
  framesText,
  historyDelayMax,
  historyDelayMin,
  historyPrefillOptions,
  prefillPhrase,
} from '../draft/history';
import type { HistoryPrefill } from '../draft/shaderDraft';
import styles from './HistoryDelayControl.module.css';

interface HistoryDelayControlProps {
  readonly delay: number;
  readonly prefill: HistoryPrefill;
  readonly onDelayChange: (delay: number) => void;
  readonly onPrefillChange: (prefill: HistoryPrefill) => void;
  readonly serializedText: string;
}

const MinusIcon = icon(Minus, 14);
const PlusIcon = icon(Plus, 14);
const inWords = (delayFrames: number) => framesText({ delayFrames });

export function HistoryDelayControl(props: HistoryDelayControlProps) {
  const { delay, prefill, onDelayChange, onPrefillChange, serializedText } = props;
  const setDelay = (frames: number) => onDelayChange(clampHistoryDelay(frames));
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
      <SettingRow label="Before it fills">
        <Select
          aria-label="What the readers give before the buffer fills"
          options={historyPrefillOptions}
          value={prefill}
          onChange={(next) => onPrefillChange(next as HistoryPrefill)}
        />
      </SettingRow>
      <p>
        Until the buffer fills there is no history — <code>historyReady()</code> is false and both
        readers give {prefillPhrase(prefill)}, so a shader can hold off instead of reading
        uninitialised memory.
      </p>
      <p className={styles.stored}>{serializedText}</p>
      <p aria-live="polite" className={styles.spoken}>
        {inWords(delay)} back, {prefillPhrase(prefill)} before it fills.
      </p>
    </div>
  );
}
