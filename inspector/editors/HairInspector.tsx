/*
 * Reads the hair settings from the manifest's metadata and writes them back as partial changes
 * through changeHair. The mode decides which section joins the mask section, which is there in all
 * modes, and switching mode also writes the starting values that the new mode needs. The colour,
 * fill and mask sections share one change callback, while the shader section gets ctx instead. The
 * fallbacks that the sliders show are the numbers that startOfMode writes, so both places have to
 * be altered together.
 */
import { asList, asObject, finiteOr, nonEmptyStringOr, stringOr } from '../../base/json';
import { changeHair, type HairConfig } from '../../document/manifest/hair';
import { HairShaderSection } from '../colour/HairShaderSection';
import { InspectorRgb } from '../fields/InspectorRgb';
import { InspectorSegments } from '../fields/InspectorSegments';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import type { EditorProps } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';

/**
 * A new mode needs an entry in both MODES and modeDetails. The compiler reports a gap in
 * modeDetails, which is a Record over this type, but not one in MODES.
 */
type HairMode = 'color' | 'disappear' | 'shader';

/**
 * change takes just the fields to alter, so a section never has to send the whole config back.
 */
interface HairProps {
  readonly hair: HairConfig;
  readonly change: (changes: Partial<HairConfig>) => void;
}

/**
 * Also serves as the list of accepted modes: HairInspector looks the stored mode up here.
 */
const MODES: readonly { readonly value: HairMode; readonly label: string }[] = [
  { value: 'disappear', label: 'Disappear' },
  { value: 'color', label: 'Colour' },
  { value: 'shader', label: 'Shader' },
];

const modeDetails: Readonly<Record<HairMode, string>> = {
  color: 'Recolour the hair',
  disappear: 'Hide the hair',
  shader: 'Shade the hair',
};

const HAIR_FILL_SOURCES = [
  { value: 'neighbor', label: 'Nearby hair' },
  { value: 'background', label: 'The background' },
  { value: 'color', label: 'A flat colour' },
] as const;

/**
 * The sliders that use this move in steps of 0.005 or 0.002, which two decimals would hide: 0.002
 * would read as 0.00.
 */
const threeDecimals = (value: number) => value.toFixed(3);

/** Recolours, hides or shades the tracked hair. */
export function HairInspector({ ctx }: Pick<EditorProps, 'ctx'>) {
  const hair: HairConfig = asObject(ctx.manifest.metadata?.hair);
  // A missing or unknown mode is shown as 'color'. Nothing is written for it until the user picks
  // a mode.
  const mode = MODES.find(({ value }) => value === hair.mode)?.value ?? 'color';
  // Only a stored false means off, so a config without the field counts as on.
  const isOn = hair.enabled !== false;
  const change = (changes: Partial<HairConfig>) => ctx.edit((now) => changeHair(now, changes));
  return (
    <InspectorBody>
      <InspectorHeader title="Hair" detail={modeDetails[mode]} />
      <InspectorSection title="What happens to the hair" keys="hair.mode">
        <FieldRow label="Effect" name="What happens to the hair">
          <InspectorSegments
            value={mode}
            items={MODES}
            onChange={(choice) => change(startOfMode(hair, choice as HairMode))}
          />
        </FieldRow>
        <SwitchRow
          label="On"
          name="Hair on"
          hint={isOn ? undefined : 'The hair shows through unchanged.'}
          checked={isOn}
          onChange={(enabled) => change({ enabled })}
        />
      </InspectorSection>
      {mode === 'color' && <TintSection hair={hair} change={change} />}
      {mode === 'disappear' && <FillSection hair={hair} change={change} />}
      <MaskSection hair={hair} change={change} />
      {mode === 'shader' && <HairShaderSection hair={hair} ctx={ctx} />}
    </InspectorBody>
  );
}

/** What a mode needs to show at once; what was chosen for it before is taken up again. */
function startOfMode(hair: HairConfig, mode: HairMode): Partial<HairConfig> {
  // The shader mode has no starting values here, so the mode alone is written.
  if (mode === 'shader') return { mode };
  if (mode === 'color') {
    // Any stored array is kept as it is. The default is #994d33 in channels from 0 to 1: 0x99 is
    // 153, and 153 / 255 = 0.6; 0x4d gives about 0.3 and 0x33 gives 0.2. TintSection falls back to
    // the same colour, so the swatch doesn't jump when the mode is first chosen.
    const color = Array.isArray(hair.color) ? hair.color : [0.6, 0.3, 0.2, 1];
    return { mode, color, intensity: finiteOr(hair.intensity, 0.88) };
  }
  // Both defaults are written out, so that the manifest holds the same values that FillSection
  // shows for missing ones.
  const fillSource = nonEmptyStringOr(hair.fillSource, 'neighbor');
  return { mode, fillSource, fillRadius: finiteOr(hair.fillRadius, 0.04) };
}

/**
 * Keeps the stored opacity when a new colour is picked, since the picker's channels come without
 * it. Picking [1, 0, 0] over [0.6, 0.3, 0.2, 0.5] stores [1, 0, 0, 0.5]. A colour with no fourth
 * channel counts as opaque, 1.
 */
const alphaOf = (colour: unknown) => finiteOr(asList(colour)[3], 1);

function TintSection({ hair, change }: HairProps) {
  return (
    <InspectorSection title="Colour" keys="hair.color · hair.intensity">
      <FieldRow label="Colour" hint="The hair is tinted towards this.">
        <InspectorRgb
          label="Hair colour"
          value={hair.color}
          fallback="#994d33"
          onChange={(channels) => change({ color: [...channels, alphaOf(hair.color)] })}
        />
      </FieldRow>
      <SliderRow
        label="Strength"
        name="Colour strength"
        hint="How far the hair is pulled towards the colour. Above 1.0 pushes stronger than the mobile default."
        max={2}
        value={finiteOr(hair.intensity, 0.88)}
        onChange={(intensity) => change({ intensity })}
      />
    </InspectorSection>
  );
}

/**
 * The colour row is there only while the source is 'color'. Choosing another source sends
 * fillSource alone and doesn't reset fillColor.
 */
function FillSection({ hair, change }: HairProps) {
  const source = stringOr(hair.fillSource, 'neighbor');
  return (
    <InspectorSection title="Fill" keys="hair.fillSource · hair.fillRadius">
      <SelectRow
        label="Fill with"
        name="What fills the hair region"
        hint="What replaces the hair once it is painted out."
        value={source}
        options={HAIR_FILL_SOURCES}
        onChange={(fillSource) => change({ fillSource })}
      />
      {source === 'color' && (
        <FieldRow label="Colour" hint="The flat colour painted where the hair was.">
          <InspectorRgb
            label="Fill colour"
            value={hair.fillColor}
            onChange={(channels) => change({ fillColor: [...channels, alphaOf(hair.fillColor)] })}
          />
        </FieldRow>
      )}
      <SliderRow
        label="Reach"
        name="Fill reach"
        hint="How far the fill samples for a colour to borrow."
        max={0.25}
        step={0.005}
        format={threeDecimals}
        value={finiteOr(hair.fillRadius, 0.04)}
        onChange={(fillRadius) => change({ fillRadius })}
      />
    </InspectorSection>
  );
}

/**
 * spreadRange goes in before the other props, so a prop written after it would win. It is declared
 * further down, which works because this function first runs after the module has loaded. The edge
 * shows "hard cut" below 0.005, where two decimals would read 0.00.
 */
function MaskSection({ hair, change }: HairProps) {
  return (
    <InspectorSection title="Mask" keys="hair.spread · hair.spreadOutward · hair.edgeSoftness">
      <SliderRow
        {...spreadRange}
        label="Spread outward"
        name="Hair spread outward"
        hint="Grows the mask away from the face — over the crown and out to the sides, where loose strands are. Cannot bleed onto skin."
        value={finiteOr(hair.spreadOutward, 0)}
        onChange={(spreadOutward) => change({ spreadOutward })}
      />
      <SliderRow
        {...spreadRange}
        label="Spread"
        name="Hair spread"
        hint="Grows or shrinks the mask evenly in every direction."
        value={finiteOr(hair.spread, 0)}
        onChange={(spread) => change({ spread })}
      />
      <SliderRow
        exact
        label="Edge"
        name="Hair edge softness"
        hint="0 is a hard cut. Higher feathers the edge."
        max={0.6}
        value={finiteOr(hair.edgeSoftness, 0.12)}
        format={(width) => (width < 0.005 ? 'hard cut' : width.toFixed(2))}
        onChange={(edgeSoftness) => change({ edgeSoftness })}
      />
    </InspectorSection>
  );
}

/**
 * Shared so that both spreads have the same scale: 0.05 either way from zero in steps of 0.002,
 * which makes 25 steps on each side. Zero, the fallback of both, sits in the middle.
 */
const spreadRange = {
  exact: true,
  min: -0.05,
  max: 0.05,
  step: 0.002,
  zeroCentred: true,
  format: threeDecimals,
} as const;
