/*
 * Picks the small tag at the end of a makeup row. The capability decides first and the on state
 * second, so a layer that the package can't carry shows that limit even while it is on.
 */
import { StatusPill, type StatusTone } from '../../../ui/controls/StatusPill';
import { Tooltip } from '../../../ui/controls/Tooltip';
import type { MakeupCapability, MakeupPreset } from '../makeupPresets';

/**
 * The Record type demands an entry for each capability, so a new one does not compile until it has
 * its texts here.
 */
const capabilityInfo: Readonly<
  Record<
    MakeupCapability,
    { readonly label: string; readonly tone: StatusTone; readonly explanation: string }
  >
> = {
  portable: {
    label: 'In the package',
    tone: 'good',
    explanation: 'metadata.beauty carries this, so it survives the export.',
  },
  'preview-only': {
    label: 'Preview only',
    tone: 'warning',
    explanation:
      'A typed host API drives it here. metadata.beauty has no key for it, so the package cannot carry it.',
  },
  planned: {
    label: 'Planned',
    tone: 'neutral',
    explanation:
      'No API and no manifest key yet. Needs a versioned portable manifest and cross-platform renderer support.',
  },
};

interface MakeupTagProps {
  readonly preset: MakeupPreset;
  readonly isOn: boolean;
}

/** Says that the layer is on, or that the package can't carry it. */
export function MakeupTag({ preset: { capability }, isOn }: MakeupTagProps) {
  if (capability !== 'portable') return <CapabilityTag capability={capability} />;
  // A portable layer that is off gets no tag, which leaves "On" as the one mark among the portable
  // rows.
  if (!isOn) return null;
  return (
    <StatusPill shape="tag" tone="good">
      On
    </StatusPill>
  );
}

/**
 * The tabIndex of 0 puts the pill into the tab order, so that the keyboard can reach the element
 * that carries the explanation.
 */
function CapabilityTag({ capability }: { readonly capability: MakeupCapability }) {
  const { label, tone, explanation } = capabilityInfo[capability];
  return (
    <Tooltip text={explanation}>
      <StatusPill shape="tag" tone={tone} tabIndex={0}>
        {label}
      </StatusPill>
    </Tooltip>
  );
}
