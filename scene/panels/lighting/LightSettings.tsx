/*
 * Edits one light of the manifest: its aim, three numeric settings, colour, on/off state and
 * removal. The sliders come from a table whose member names pick the field to read and to patch.
 * Each change goes through editManifest as a patch for the light's id, and the new value returns
 * by the light prop, so nothing is kept here.
 */
import { unitRgbToHex } from '../../../base/colour';
import type { Vec3 } from '../../../base/json';
import { type LightRecord, removeLight, updateLight } from '../../../document/manifest/lighting';
import { hexToRgb } from '../../../document/parameters/rgbHex';
import { editManifest } from '../../../document/store/editManifest';
import { Button } from '../../../ui/controls/Button';
import { ColourField } from '../../../ui/controls/ColourField';
import { useExactColour } from '../../../ui/controls/exactColour';
import { Slider } from '../../../ui/controls/Slider';
import { LightAim } from './LightAim';
import styles from './LightingEditor.module.css';
import { LightingFieldRow } from './LightingFieldRow';

interface LightSettingsProps {
  readonly light: LightRecord;
  /** Where the light stands now, which during a drag is not yet what the filter holds. */
  readonly direction: Vec3;
  /**
   * When false the Remove button is disabled; the parent decides, as this component sees a single
   * light.
   */
  readonly canRemove: boolean;
}

/**
 * Each entry's member must name a numeric field of the light. The const assertion keeps those
 * names literal, so light[member] is typed as a number; min, max, step and format pass straight to
 * the slider.
 */
const sliders = [
  {
    member: 'intensity',
    label: 'Strength',
    name: 'Light strength',
    ...{ min: 0, max: 4, step: 0.05 },
    format: (value: number) => value.toFixed(2),
    note: () => undefined,
  },
  {
    member: 'distance',
    label: 'Distance',
    name: 'Light distance',
    ...{ min: 0.2, max: 4, step: 0.05 },
    format: (value: number) => `${value.toFixed(2)}×`,
    note: () => 'Farther dims the light; there is no cast shadow for a directional light.',
  },
  {
    member: 'temperatureK',
    label: 'Warmth',
    name: 'Light temperature',
    ...{ min: 1500, max: 15000, step: 100 },
    format: (value: number) => `${Math.round(value)}K`,
    // Gets the stored value, not the one limited for the slider: at 20000 the note says 20000K
    // while the slider stands at 15000K.
    note: (value: number) => `${Math.round(value)}K — lower is warmer, higher is cooler.`,
  },
] as const;

export function LightSettings({ light, direction, canRemove }: LightSettingsProps) {
  const { id, enabled } = light;
  // Sends only the changed fields and applies them to the manifest that editManifest supplies, not
  // to the light as last rendered.
  const change = (patch: Partial<LightRecord>) =>
    editManifest((manifest) => updateLight(manifest, id, patch));
  // A stored value outside a slider's limits is shown at the nearest end, a distance of 6 as
  // 4.00×, and stays stored until the slider is moved. The colour field is keyed by the light's
  // id, so choosing another light mounts it afresh.
  return (
    <>
      <LightAim id={id} direction={direction} />
      {sliders.map(({ member, label, name, note, ...slider }) => (
        <LightingFieldRow key={member} label={label} note={note(light[member])}>
          <Slider
            {...slider}
            aria-label={name}
            className={styles.slider}
            value={Math.min(Math.max(light[member], slider.min), slider.max)}
            onChange={(value) => change({ [member]: value })}
          />
        </LightingFieldRow>
      ))}
      <LightingFieldRow label="Colour">
        <LightColour key={id} color={light.color} onChange={(color) => change({ color })} />
      </LightingFieldRow>
      <div className={styles.actions}>
        <Button aria-pressed={enabled} onClick={() => change({ enabled: !enabled })}>
          {enabled ? 'On' : 'Off'}
        </Button>
        <Button
          variant="quiet"
          disabled={!canRemove}
          onClick={() => editManifest((manifest) => removeLight(manifest, id))}
        >
          Remove
        </Button>
      </div>
    </>
  );
}

interface LightColourProps {
  readonly color: Vec3;
  readonly onChange: (color: Vec3) => void;
}

/**
 * Bridges the stored triple of channel numbers and the hex code that the field shows. The hook
 * gets both forms, along with the parser that leads back from hex.
 */
function LightColour({ color, onChange }: LightColourProps) {
  const code = unitRgbToHex(color[0], color[1], color[2]);
  const change = useExactColour({ stored: color, code, parse: hexToRgb, onChange });
  return <ColourField label="Light colour" value={code} onChange={change} />;
}
