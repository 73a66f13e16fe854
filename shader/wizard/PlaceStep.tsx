/*
 * Asks where the shader is to run, as the first of three steps. The cards follow
 * shaderPlacementOrder and take their texts from SHADER_PLACEMENTS, so a new placement needs an
 * entry in both to be shown. Choosing a card calls onChoose straight away; there is no separate
 * button for going on.
 */
import { DialogCard } from '../../ui/modal/DialogCard';
import { RadioCard } from '../../ui/modal/RadioCard';
import { SHADER_PLACEMENTS, shaderPlacementOrder } from '../draft/placements';
import type { ShaderPlacement } from '../draft/shaderDraft';
import styles from './ShaderWizard.module.css';

interface PlaceStepProps {
  readonly titleId: string;
  readonly onClose: () => void;
  readonly placement: ShaderPlacement;
  readonly onChoose: (placement: ShaderPlacement) => void;
}

/**
 * Serves both as the visible heading and as the accessible name of the radio group, which keeps
 * the two alike.
 */
const title = 'Where should this shader run?';

export function PlaceStep({ titleId, onClose, placement, onChoose }: PlaceStepProps) {
  return (
    <DialogCard
      width={660}
      eyebrow="Step 1 of 3"
      title={title}
      titleId={titleId}
      onClose={onClose}
      startsFocused
    >
      <div role="radiogroup" aria-label={title} className={styles.cards}>
        {shaderPlacementOrder.map((place) => (
          <RadioCard
            key={place}
            name="shader-placement"
            leadsOn
            selected={place === placement}
            onSelect={() => onChoose(place)}
            dot={SHADER_PLACEMENTS[place].dot}
            title={SHADER_PLACEMENTS[place].title}
            body={SHADER_PLACEMENTS[place].body}
          />
        ))}
      </div>
    </DialogCard>
  );
}
