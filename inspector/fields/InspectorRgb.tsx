import { asList, finiteOr, type Vec3 } from '../../base/json';
import { hexToRgb, rgbToHex } from '../../document/parameters/rgbHex';
import { useExactColour } from '../../ui/controls/exactColour';
import { InspectorColour } from './InspectorColour';

interface InspectorRgbProps {
  readonly label: string;
  /** The stored channels from 0 to 1; more than three, or none, are fine. */
  readonly value: unknown;
  /** "#rrggbb", shown while no colour is stored. */
  readonly fallback?: string;
  readonly onChange: (channels: Vec3) => void;
}

export const channelsToCode = (value: unknown, fallback: string) =>
  Array.isArray(value) ? rgbToHex(value).toLowerCase() : fallback;

/** A colour that is stored as numbers, which are finer than the code that the field shows. */
export function InspectorRgb({ label, value, fallback = '#000000', onChange }: InspectorRgbProps) {
  const code = channelsToCode(value, fallback);
  const [red, green, blue] = asList(value).map((channel) => finiteOr(channel, 0));
  const change = useExactColour<Vec3>({
    stored: Array.isArray(value) ? [red ?? 0, green ?? 0, blue ?? 0] : undefined,
    code,
    parse: hexToRgb,
    onChange,
  });
  return <InspectorColour label={label} value={code} onChange={change} />;
}
