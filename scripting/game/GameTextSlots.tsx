/*
 * Binds the texts that a game writes to parameters that text layers show. The choices are not kept
 * anywhere: they are collected on each render by searching the text layers for parameter
 * references. Each slot then offers those names, and a choice goes to the project store as one
 * field of the game's UI settings.
 */
import { asList, asObject, type JsonObject, stringOr } from '../../base/json';
import type { GameUiSlot } from '../../document/parameters/gameUiSlots';
import { paramRefsIn } from '../../document/parameters/paramRefs';
import { useProjectStore } from '../../document/store/projectStore';
import { Select } from '../../ui/controls/Select';
import styles from './GamePanels.module.css';

interface UiSlot {
  readonly key: GameUiSlot;
  readonly label: string;
  /** The call that writes it. */
  readonly hint: string;
}

/**
 * The keys are the field names in the stored UI settings, and the order is the order of the rows
 * on screen.
 */
export const GAME_UI_SLOTS: readonly UiSlot[] = [
  { key: 'scoreText', label: 'Score', hint: 'kelvra.ui.setScore()' },
  { key: 'statusText', label: 'Status', hint: 'kelvra.ui.setStatus()' },
  { key: 'counterText', label: 'Counter', hint: 'kelvra.ui.setCounter()' },
  { key: 'countdownText', label: 'Countdown', hint: 'kelvra.ui.startCountdown()' },
];

interface GameTextSlotsProps {
  /**
   * Raw manifest data of unknown shape; parameterLayers does the checking.
   */
  readonly layers: unknown;
  /** Slots to the parameters that they write. */
  readonly ui: JsonObject;
}

/** Which parameter, and so which text layer, each text of the game goes to. */
export function GameTextSlots({ layers, ui }: GameTextSlotsProps) {
  const uses = parameterLayers(layers);
  // Without a reference there is no name to offer, so a note takes the place of all the slots,
  // even bound ones.
  if (uses.size === 0) {
    return (
      <p className={styles.note}>
        No text layer references a <code>$PARAM(name)</code>. Add one — the game UI helpers write
        into parameters, not into layers directly.
      </p>
    );
  }
  // A parameter 'score' shown by the layers 'a' and 'b' is labelled 'score (in a, b)'.
  const used = Array.from(uses, ([name, ids]) => ({
    value: name,
    label: `${name} (in ${ids.join(', ')})`,
  }));
  return GAME_UI_SLOTS.map(({ key, label, hint }) => {
    const bound = stringOr(ui[key]);
    // An empty string means unbound, which is not the same as bound to a name that no text layer
    // shows. The latter gets its own option, so that the select can still display the stored
    // value.
    const isUnused = bound !== '' && !uses.has(bound);
    return (
      <div key={key} className={styles.slot}>
        <span>{label}</span>
        <code>{hint}</code>
        <Select
          aria-label={label}
          value={bound}
          onChange={(name) =>
            name !== bound && useProjectStore.getState().setGameUiConfig({ [key]: name })
          }
          options={[
            { value: '', label: '— unbound —' },
            ...used,
            ...(isUnused ? [{ value: bound, label: `${bound} — no layer uses this` }] : []),
          ]}
          className={styles.wide}
        />
      </div>
    );
  });
}

/** Parameters to the ids of the text layers that show them, once for each time. */
function parameterLayers(layers: unknown): Map<string, string[]> {
  // A Map keeps its insertion order, so the options follow the first mention of each name through
  // the layers.
  const uses = new Map<string, string[]>();
  // Each entry is passed through asObject before its fields are read, as the list may hold
  // anything.
  for (const { type, id, text } of asList(layers).map(asObject)) {
    if (type !== 'text') continue;
    for (const name of paramRefsIn(stringOr(text))) {
      // Builds a new array for each mention, with the id of this layer after those already found.
      uses.set(name, [...(uses.get(name) ?? []), stringOr(id)]);
    }
  }
  return uses;
}
