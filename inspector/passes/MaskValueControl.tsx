import type { FilterManifest } from '../../document/filterManifest';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import type { MaskValue } from '../../shader/contract/maskValues';
import { InspectorVector } from '../fields/InspectorVector';
import { FieldRow } from '../pieces/FieldRow';
import { UniformControl } from './UniformControl';

interface MaskValueControlProps {
  readonly value: MaskValue;
  /** Gets the value in the form that the manifest has it in. */
  readonly onChange: (value: unknown) => void;
}

/** One value of the face mask's shader, with the control that fits its type. */
export function MaskValueControl({ value, onChange }: MaskValueControlProps) {
  const { type, symbol, displayName, default: current } = value;
  // Three numbers are a colour only where the mask says so.
  if (Array.isArray(current) && type !== 'color') {
    return (
      <FieldRow label={displayName}>
        <InspectorVector label={displayName} step={0.01} value={current} onChange={onChange} />
      </FieldRow>
    );
  }
  return <UniformControl uniform={{ ...value, name: symbol }} onChange={onChange} />;
}

/** Sets the value in this place of the mask's list. */
export const setMaskValue = (
  manifest: FilterManifest,
  place: number,
  value: unknown,
): FilterManifest =>
  mergeAtPointer(manifest, joinPointer('/metadata/faceMask/values', place), { default: value });
