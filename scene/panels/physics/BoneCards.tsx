/*
 * Lists a model's bones as buttons that can be clicked or dragged, and says which chain a click
 * goes to. It changes nothing itself: a click is passed to onPick, while a drag carries the bone's
 * name to the drop handler of a PhysicsChainCard.
 */
import styles from './PhysicsPanel.module.css';
import type { PhysicsBoneGroup } from './physicsConfig';

interface BoneCardsProps {
  readonly bones: readonly string[];
  readonly groups: readonly PhysicsBoneGroup[];
  /**
   * Index into groups, or null when no chain is selected.
   */
  readonly selected: number | null;
  readonly onPick: (bone: string) => void;
}

/** The model's bones, to be clicked or dragged into a chain. */
export function BoneCards({ bones, groups, selected, onPick }: BoneCardsProps) {
  // Undefined also for an index past the end, which shows the request to select a chain. An
  // unnamed chain at index 1 is called "Chain 2" in the note.
  const target = selected === null ? undefined : groups[selected];
  return (
    <>
      <div className={styles.heading}>
        <span>Detected bones ({bones.length})</span>
        {groups.length > 0 && (
          <span className={styles.note}>
            {target
              ? `Clicks target: ${target.name || `Chain ${(selected ?? 0) + 1}`}`
              : 'Select a chain to target clicks'}
          </span>
        )}
      </div>
      <div className={styles.bones}>
        {bones.map((bone) => (
          <button
            key={bone}
            type="button"
            draggable
            className={styles.bone}
            onClick={() => onPick(bone)}
            onDragStart={({ dataTransfer }) => {
              // The type must match the one PhysicsChainCard reads on drop, or the card would
              // receive an empty name.
              dataTransfer.setData('text/plain', bone);
              // Has to allow the 'copy' that the chain card sets as its drop effect; the browser
              // refuses a drop when the two disagree.
              dataTransfer.effectAllowed = 'copy';
            }}
          >
            {bone}
          </button>
        ))}
      </div>
      <p className={styles.note}>
        Drag a bone card into a chain or click to append it to the selected chain.
      </p>
    </>
  );
}
