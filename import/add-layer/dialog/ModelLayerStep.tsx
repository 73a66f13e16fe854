/*
 * Asks whether a model goes on a face or a hand, and hands the id of the clicked card to the
 * caller. The cards are drawn from one constant list, which also supplies the type of the ids, and
 * the first card takes the focus when the step appears.
 */
import { Layers } from 'lucide-react';
import { icon } from '../../../ui/icons/icon';
import { BackButton } from '../../../ui/modal/BackButton';
import { DialogCard } from '../../../ui/modal/DialogCard';
import { ToneBadge } from '../../../ui/modal/ToneBadge';
import styles from './AddLayerDialog.module.css';

const LayersIcon = icon(Layers, 20);

/**
 * The const assertion keeps the ids as literal types, from which onChoose derives what it accepts.
 * It also makes badge a key of the second entry only, so the card tests for the key before reading
 * it.
 */
export const modelLayerChoices = [
  {
    id: 'model-face',
    title: 'Model on a face',
    blurb: 'Glasses, hats, masks — pinned to a spot on the face.',
  },
  {
    id: 'model-hand',
    title: 'Model on a hand',
    blurb: 'Rings, held objects — pinned to a hand landmark.',
    badge: 'Hand tracking',
  },
] as const;

interface ModelLayerStepProps {
  readonly titleId: string;
  readonly onBack: () => void;
  readonly onClose: () => void;
  /**
   * Follows the list above: a new entry there widens this type, and callers must then accept the
   * new id.
   */
  readonly onChoose: (kind: (typeof modelLayerChoices)[number]['id']) => void;
}

/**
 * Defined at module level so that React does not see a new ref on each render and move the focus
 * back to the first card. React also passes null on unmount, hence the optional call.
 */
const takeFocus = (card: HTMLButtonElement | null) => card?.focus();

export function ModelLayerStep({ titleId, onBack, onClose, onChoose }: ModelLayerStepProps) {
  return (
    <DialogCard
      width={540}
      eyebrow={<BackButton onClick={onBack}>Add a layer</BackButton>}
      title="What goes in the 3D model layer?"
      titleId={titleId}
      onClose={onClose}
    >
      <div className={styles.cards}>
        {modelLayerChoices.map((choice, place) => (
          <button
            key={choice.id}
            ref={place === 0 ? takeFocus : undefined}
            type="button"
            className={styles.card}
            onClick={() => onChoose(choice.id)}
          >
            <span className={styles.cardIcon}>
              <LayersIcon />
            </span>
            <span className={styles.cardTitle}>
              {choice.title}
              {'badge' in choice && <ToneBadge tone="gate">{choice.badge}</ToneBadge>}
            </span>
            <span className={styles.blurb}>{choice.blurb}</span>
          </button>
        ))}
      </div>
    </DialogCard>
  );
}
