/*
 * Stacks the settings column beside the mask. The chosen tool in the store decides which one of
 * four sections comes first; the notes, the mask values and the runtime texture card follow
 * whatever the tool. The sections take no values from here, apart from one callback for the stamp.
 */
import { useMaskEditor } from '../../mask/maskEditor';
import { MaskRuntimeTextureCard } from '../MaskRuntimeTextureCard';
import { MaskWarningIcon } from '../maskIcons';
import { BrushSection } from './BrushSection';
import { EraserSection } from './EraserSection';
import styles from './MaskInspector.module.css';
import { MaskToolSection } from './MaskToolSection';
import { MaskValuesSection } from './MaskValuesSection';
import { PlacedArtworkSection } from './PlacedArtworkSection';
import { StampSection } from './StampSection';

interface MaskToolInspectorProps {
  /**
   * Passed straight to the stamp section, so it can be called only while the stamp is chosen.
   */
  readonly onPickStampFromAssets: () => void;
}

/** The settings of the chosen tool, and what is made of the mask. */
export function MaskToolInspector({ onPickStampFromAssets }: MaskToolInspectorProps) {
  // Changing the tool unmounts the old section, so anything it holds in local state is lost.
  // Settings that must last through a change of tool belong in the store.
  const tool = useMaskEditor((editor) => editor.tool);
  return (
    <aside aria-label="Tool settings" className={styles.column}>
      {tool === 'select' && <PlacedArtworkSection />}
      {tool === 'brush' && <BrushSection />}
      {tool === 'eraser' && <EraserSection />}
      {tool === 'stamp' && <StampSection onPickFromAssets={onPickStampFromAssets} />}
      <MaskToolSection title="Stay inside" tag="Planned">
        <p className={styles.warning}>
          <MaskWarningIcon />
          <span>
            Keeping a stroke inside the cheeks or the lips needs clipping the compositor doesn’t
            have. Off until it is built.
          </span>
        </p>
      </MaskToolSection>
      <section className={styles.card}>
        <h3 className={styles.strong}>What is and isn’t reversible</h3>
        <p className={styles.note}>
          Building the runtime texture changes nothing in your layers and is never an undo step.
          Erasing, clearing, deleting and replacing change the editable document, and all of them
          can be undone. Clearing and deleting still ask first, because each takes a whole layer at
          once.
        </p>
      </section>
      <MaskValuesSection />
      <MaskRuntimeTextureCard />
    </aside>
  );
}
