/*
 * Edits one makeup layer: whether it is on, its finish, style, colour and opacity. The preset
 * decides which controls appear, and the layer in the shared beauty state supplies their values.
 * Controls send partial patches through one setter, which merges them into that layer alone.
 * Colour has its own component, where a layer holds either a palette index or a free tint.
 * Choosing one clears the other in the same patch.
 */
import { Button } from '../../../ui/controls/Button';
import { ColourField } from '../../../ui/controls/ColourField';
import { Field } from '../../../ui/controls/Field';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { Select } from '../../../ui/controls/Select';
import { Switch } from '../../../ui/controls/Switch';
import { nearestPaletteColour, type PaletteColour } from '../makeupPalettes';
import { type MakeupLayer, type MakeupPreset, makeupLayerHex } from '../makeupPresets';
import styles from './BeautyPanel.module.css';
import { BeautySection } from './BeautySection';
import { BeautySlider } from './BeautySlider';
import { useBeauty, useBeautyEditing } from './beautyEditing';
import { PaletteSwatches } from './PaletteSwatches';
import type { RecentColours } from './useRecentColours';

interface MakeupLayerEditorProps {
  readonly preset: MakeupPreset;
  readonly colours: RecentColours;
}

/**
 * Offered for lipstick alone; the check against MakeupLayer keeps the values within the known
 * finishes.
 */
const finishes = [
  { value: 'colour', label: 'Colour' },
  { value: 'gloss', label: 'Gloss' },
  { value: 'liner', label: 'Liner' },
] as const satisfies readonly { value: MakeupLayer['finish']; label: string }[];

export function MakeupLayerEditor({ preset, colours }: MakeupLayerEditorProps) {
  const { change } = useBeautyEditing();
  const layer = useBeauty(({ makeup }) => makeup[preset.id]);
  const { id, label, applyApi, intensityApi, removeApi } = preset;
  // Both spreads matter: the outer one keeps the other presets' layers, the inner one the fields
  // that the patch doesn't name.
  const set = (patch: Partial<MakeupLayer>) =>
    change((state) => ({
      ...state,
      makeup: { ...state.makeup, [id]: { ...state.makeup[id], ...patch } },
    }));

  // This return must stay below the hooks, so that their number is the same whichever preset is
  // shown.
  if (preset.capability === 'planned') {
    return (
      <BeautySection title={label}>
        <p className={styles.text}>{preset.blurb}</p>
        <p className={styles.text}>{preset.limit}</p>
      </BeautySection>
    );
  }
  // Locks style, colour and opacity, while the switch and the finish stay usable.
  const isOff = !layer.enabled;
  // Gloss hides the style and colour controls without clearing their values, so both are back when
  // another finish is chosen.
  const isGloss = id === 'lipstick' && layer.finish === 'gloss';
  // The switch and the remove button differ: switching off keeps a tint, removing drops it. A
  // tinted layer with index -1 goes back to 0, while a layer on palette colour 3 stays at 3.
  return (
    <BeautySection title={label}>
      <Field label="Layer" hint={`${applyApi} / ${removeApi}`}>
        <Switch
          aria-label={`${label} on`}
          aria-labelledby={undefined}
          checked={layer.enabled}
          onChange={(enabled) => set({ enabled })}
        />
      </Field>
      {id === 'lipstick' && (
        <Field
          label="Finish"
          hint="Colour is the classic lipstick. Gloss and liner are V3 finishes — each exports its own key (lipGloss / lipLiner) and applies on every platform."
        >
          <SegmentedControl
            aria-label="Lipstick finish"
            value={layer.finish}
            onChange={(finish) => set({ finish: finish as MakeupLayer['finish'] })}
            items={finishes}
          />
        </Field>
      )}
      {!isGloss && (
        <Field label="Style">
          <Select
            aria-label={`${label} style`}
            aria-labelledby={undefined}
            value={String(layer.style)}
            onChange={(style) => set({ style: Number(style) })}
            options={preset.styles.map((name, style) => ({ value: String(style), label: name }))}
            disabled={isOff}
          />
        </Field>
      )}
      {!isGloss && <LayerColour preset={preset} layer={layer} set={set} colours={colours} />}
      <BeautySlider
        label="Opacity"
        hint={intensityApi}
        value={layer.intensity}
        onChange={(intensity) => set({ intensity })}
        disabled={isOff}
      />
      <Field
        label="Blend"
        hint="No blend API and no manifest key. The engine picks the blend for the style."
      >
        <Select
          aria-label={`${label} blend`}
          aria-labelledby={undefined}
          value="style"
          onChange={() => undefined}
          options={[{ value: 'style', label: 'Chosen by the style' }]}
          disabled
        />
      </Field>
      {layer.enabled && (
        <div>
          <Button variant="quiet" onClick={() => set(withoutTint(layer))}>
            Remove {label.toLowerCase()}
          </Button>
        </div>
      )}
    </BeautySection>
  );
}

/** A tint has taken the palette colour's place; without it, the first colour is back. */
const withoutTint = ({ colourIndex }: MakeupLayer): Partial<MakeupLayer> => ({
  enabled: false,
  tint: null,
  colourIndex: Math.max(0, colourIndex),
});

/** A palette colour stays one: the picker also reports it when the author only had a look. */
function colourChoice(palette: readonly PaletteColour[], colour: string): Partial<MakeupLayer> {
  // Matches by exact text, so the picker and the palette must write a colour alike for it to be
  // recognised.
  const colourIndex = palette.findIndex(({ hex }) => hex === colour);
  // The fifth palette colour gives index 4 and no tint. A colour outside the palette gives index
  // -1 and itself as the tint, which keeps the rule that -1 goes with a tint.
  return { colourIndex, tint: colourIndex < 0 ? colour : null };
}

interface LayerColourProps extends MakeupLayerEditorProps {
  readonly layer: MakeupLayer;
  /**
   * The editor's own setter, so patches from here end up in the same layer.
   */
  readonly set: (patch: Partial<MakeupLayer>) => void;
}

function LayerColour({ preset, layer, set, colours }: LayerColourProps) {
  const { label, applyApi, colours: palette } = preset;
  // Eyelashes come without a palette, so a plain text stands in for the pickers.
  if (!palette) {
    return (
      <Field
        label="Colour"
        hint={`${applyApi} takes a style and an intensity — there is no colour argument and no palette.`}
      >
        <span className={styles.text}>Set by the style</span>
      </Field>
    );
  }
  const isOff = !layer.enabled;
  // Looked up just for a tint; a palette colour needs no fallback, and the note then stays away.
  const nearest = layer.tint ? nearestPaletteColour(palette, layer.tint) : undefined;
  // Under a tint no swatch is marked as chosen. Picking a swatch has to clear the tint as well:
  // makeupLayerHex looks at the tint first and would go on returning it.
  return (
    <>
      <Field label="Preset colour">
        <PaletteSwatches
          palette={palette}
          chosen={layer.tint ? undefined : layer.colourIndex}
          onChoose={(colourIndex) => set({ colourIndex, tint: null })}
          disabled={isOff}
        />
      </Field>
      <Field label="Tint">
        <ColourField
          label={`${label} tint`}
          value={makeupLayerHex(preset, layer) ?? '#000000'}
          onChange={(colour) => set(colourChoice(palette, colour))}
          onCommit={colours.remember}
          recents={colours.recents}
          disabled={isOff}
          note={
            nearest &&
            `Ships as exact rgba (rendered on iOS), with the nearest preset ${nearest.name} (${nearest.hex}) as the fallback on platforms without the custom-colour renderer.`
          }
        />
      </Field>
    </>
  );
}
