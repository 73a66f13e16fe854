/*
 * Draws one slider for each amount in a fixed table and reports a change as a patch with that
 * amount alone, which suits the filter and a single model alike.
 */
import type { Reflection } from '../../document/manifest/reflection';
import { SliderRow } from '../fields/SliderRow';

type Amounts = Pick<Reflection, 'matcapStrength' | 'envReflect' | 'iblIntensity'>;

/**
 * Callers may spread a whole reflection into these props; only the amounts named in the table are
 * read.
 */
interface ReflectionSlidersProps extends Amounts {
  /** Gets the one amount that changed. */
  readonly onChange?: (patch: Partial<Amounts>) => void;
  readonly disabled?: boolean;
}

/**
 * No row gives a min, so SliderRow starts them at 0; a stored shine of 4 shows at the end, 3.
 */
const rows = [
  {
    amount: 'matcapStrength',
    label: 'Metallic shine',
    ...{ max: 3, step: 0.05 },
    hint: 'How polished the metal looks. 0 is matte; around 2 is bright polished.',
  },
  {
    amount: 'envReflect',
    label: 'Live reflection',
    ...{ max: 1, step: 0.01 },
    hint: 'How much of the real camera view the metal reflects. 0 is the baked studio look; 1 seats it in the room.',
  },
  {
    amount: 'iblIntensity',
    label: 'IBL intensity',
    ...{ max: 3, step: 0.05 },
    hint: 'How brightly the baked environment lights the material. 1 is as baked; higher is a brighter room.',
  },
] as const;

/**
 * Moving the live reflection to 0.4 reports { envReflect: 0.4 }. Without an onChange the move is
 * dropped.
 */
export function ReflectionSliders({ onChange, disabled, ...amounts }: ReflectionSlidersProps) {
  return rows.map(({ amount, ...row }) => (
    <SliderRow
      key={amount}
      {...row}
      disabled={disabled}
      value={amounts[amount]}
      onChange={(value) => onChange?.({ [amount]: value })}
    />
  ));
}
