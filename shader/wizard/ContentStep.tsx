/*
 * Renders the last step of the shader wizard, where the user picks what the shader may read and
 * which values can be tweaked. The step holds no state: the draft comes in as a prop, and changes
 * leave through the callbacks, mostly `onEdit`, which the sections and the footer share. The
 * placement decides whether mask sources or general resources are offered.
 */
import type { ProjectAsset } from '../../document/projectRecord';
import { AlwaysIncludedRow } from '../../ui/modal/AlwaysIncludedRow';
import { BackButton } from '../../ui/modal/BackButton';
import { ContextRow } from '../../ui/modal/ContextRow';
import { DialogCard } from '../../ui/modal/DialogCard';
import { InfoCallout } from '../../ui/modal/InfoCallout';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import type { EditDraft } from '../draft/draftEdits';
import { SHADER_PLACEMENTS } from '../draft/placements';
import type { ShaderDraft, ShaderResource } from '../draft/shaderDraft';
import { CreateFooter } from './CreateFooter';
import { DraftValues } from './DraftValues';
import { MaskSources } from './MaskSources';
import { ResourceChoice } from './ResourceChoice';
import styles from './ShaderWizard.module.css';

interface ContentStepProps {
  readonly titleId: string;
  readonly onClose: () => void;
  /** The place was settled before the wizard opened. */
  readonly isLocked: boolean;
  readonly draft: ShaderDraft;
  readonly assets: readonly ProjectAsset[];
  /**
   * Undefined while no mask artwork is chosen; the footer receives this as a plain yes or no.
   */
  readonly artworkId: string | undefined;
  /**
   * Not used by the step itself but passed to the footer, which reports these resources and can
   * turn them on.
   */
  readonly missing: readonly ShaderResource[];
  readonly hasProject: boolean;
  /**
   * Takes a function from the current draft to the next one, so the sections can edit the same
   * draft without overwriting each other.
   */
  readonly onEdit: EditDraft;
  readonly onChooseArtwork: (assetId: string) => void;
  readonly onAddValue: () => void;
  readonly onBack: () => void;
  readonly onCreate: () => void;
}

export function ContentStep(props: ContentStepProps) {
  const { titleId, onClose, isLocked, draft, assets, artworkId, missing, hasProject } = props;
  const { onEdit, onChooseArtwork, onAddValue, onBack, onCreate } = props;
  // The wording and the dot come from the placement's entry, so a placement needs one in that
  // table before this step can show it.
  const { dot, context, primary } = SHADER_PLACEMENTS[draft.attach];
  // Switches two things together: the source picker, and the note on where a mask shader is saved.
  const isMask = draft.attach === 'mask';
  // A place that was settled beforehand removes one step from the count, so this is step 2 of 2
  // instead of 3 of 3.
  return (
    <DialogCard
      width={620}
      eyebrow={<BackButton onClick={onBack}>{isLocked ? 'Step 2 of 2' : 'Step 3 of 3'}</BackButton>}
      title="What can it read, and what can be tweaked?"
      titleId={titleId}
      onClose={onClose}
      scrollBody
      startsFocused
      footer={
        <CreateFooter
          draft={draft}
          missing={missing}
          hasProject={hasProject}
          hasArtwork={artworkId !== undefined}
          onEdit={onEdit}
          onCreate={onCreate}
        />
      }
    >
      <div className={styles.body}>
        <ContextRow dot={dot} locked={isLocked}>
          {context}
        </ContextRow>
        <section>
          <SectionLabel>Its main input</SectionLabel>
          <AlwaysIncludedRow label={primary} note="always there" />
        </section>
        {isMask ? (
          <MaskSources
            draft={draft}
            assets={assets}
            artworkId={artworkId}
            onEdit={onEdit}
            onChooseArtwork={onChooseArtwork}
          />
        ) : (
          <ResourceChoice draft={draft} assets={assets} onEdit={onEdit} />
        )}
        <DraftValues draft={draft} onEdit={onEdit} onAddValue={onAddValue} />
        {isMask && (
          <InfoCallout>
            A mask shader is written to the Face Mask layer’s own shader field, not to the pass
            chain. Studio writes the file either way.
          </InfoCallout>
        )}
      </div>
    </DialogCard>
  );
}
