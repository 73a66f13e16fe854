/*
 * Shows the makeup layers as a listbox, with the editor of the selected layer below it. The
 * selection is local state that starts at the lipstick; a row's onSelect and the arrow keys both
 * set it, which redraws the rows and the editor together. What each layer is set to comes from the
 * beauty state through useBeauty, which throws unless a BeautyContext is provided above.
 */
import { type KeyboardEvent, useState } from 'react';
import { ListRow } from '../../../ui/controls/ListRow';
import {
  type MakeupPreset,
  type MakeupPresetId,
  makeupLayerHex,
  makeupPresets,
  makeupPresetsById,
} from '../makeupPresets';
import { BeautyNote, BeautySection } from './BeautySection';
import { useBeauty } from './beautyEditing';
import { MakeupLayerEditor } from './MakeupLayerEditor';
import styles from './MakeupTab.module.css';
import { MakeupTag } from './MakeupTag';
import { makeupLayerSummary } from './makeupLayerSummary';
import type { RecentColours } from './useRecentColours';

const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

export function MakeupTab(colours: RecentColours) {
  const [selected, setSelected] = useState<MakeupPresetId>('lipstick');

  const move = (event: KeyboardEvent<HTMLElement>) => {
    const step = steps[event.key];
    // Other keys give no step and keep their usual effect, as do the arrows together with Alt.
    if (!step || event.altKey) return;
    event.preventDefault();
    // Planned layers are drawn as disabled rows, so the arrows step over them.
    const choices = makeupPresets.filter(({ capability }) => capability !== 'planned');
    const at = choices.findIndex(({ id }) => id === selected) + step;
    // Wraps at both ends. With three choices, down from the last gives 3 % 3 = 0, the first; up
    // from the first gives -1, which at() reads as the last. Without choices the index is NaN,
    // at() finds nothing and the selection stays.
    const next = choices.at(at % choices.length);
    if (!next) return;
    setSelected(next.id);
    // Read here because React clears currentTarget once the handler has returned, which is before
    // the frame callback runs.
    const list = event.currentTarget;
    // By the next frame it is the row that Tab reaches.
    requestAnimationFrame(() =>
      list.querySelector<HTMLElement>(`[data-preset="${next.id}"]`)?.focus(),
    );
  };

  // The key on the editor mounts a new one for each selected layer, so its local state does not
  // pass from one layer to the next.
  return (
    <>
      <BeautySection title="Makeup layers" keys="lipstick · eyeshadow · blusher">
        <div role="listbox" aria-label="Makeup layers" onKeyDown={move}>
          {makeupPresets.map((preset, index) => (
            <MakeupRow
              key={preset.id}
              preset={preset}
              index={index}
              isSelected={preset.id === selected}
              onSelect={() => setSelected(preset.id)}
            />
          ))}
        </div>
      </BeautySection>
      <MakeupLayerEditor
        key={selected}
        preset={makeupPresetsById.get(selected)!}
        colours={colours}
      />
      <BeautyNote>
        Preset makeup is the portable baseline: a style and a palette index are two integers that
        the engine already understands. Custom artwork would have to travel with the package, and
        has no versioned format yet.
      </BeautyNote>
    </>
  );
}

interface MakeupRowProps {
  readonly preset: MakeupPreset;
  readonly index: number;
  readonly isSelected: boolean;
  readonly onSelect: () => void;
}

function MakeupRow({ preset, index, isSelected, onSelect }: MakeupRowProps) {
  // An edit that leaves this layer's object as it was does not redraw the row through this
  // subscription.
  const layer = useBeauty(({ makeup }) => makeup[preset.id]);
  const colour = makeupLayerHex(preset, layer);
  const isPlanned = preset.capability === 'planned';
  return (
    <ListRow
      label={preset.label}
      secondary={makeupLayerSummary(preset, layer)}
      selected={isSelected}
      tabbable={isSelected}
      disabled={isPlanned}
      title={isPlanned ? preset.limit : undefined}
      posinset={index + 1}
      setsize={makeupPresets.length}
      data-preset={preset.id}
      onSelect={onSelect}
      icon={
        <span
          aria-hidden
          className={styles.swatch}
          style={colour ? { backgroundColor: colour } : undefined}
        />
      }
      trailing={<MakeupTag preset={preset} isOn={layer.enabled} />}
    />
  );
}
