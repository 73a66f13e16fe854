/*
 * Shows what a mask shader can read: one piece of mask artwork, a list of additional inputs, and
 * notes on what else is available. The two kinds of input travel separately. The artwork is an
 * asset id held by the parent and changed through onChooseArtwork, while the additional inputs
 * belong to the draft and are changed through onEdit by DraftInputs. Importing artwork chooses it
 * at once, so the author need not look for it in the list afterwards.
 */
import type { ProjectAsset } from '../../document/projectRecord';
import { Button } from '../../ui/controls/Button';
import { Select } from '../../ui/controls/Select';
import { InfoCallout } from '../../ui/modal/InfoCallout';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import { ToneBadge } from '../../ui/modal/ToneBadge';
import { assetMedia, maskArtworkCandidates, mediaNotes } from '../draft/draftAssets';
import type { EditDraft } from '../draft/draftEdits';
import { inputLimit } from '../draft/draftEdits';
import { importInputFile } from '../draft/importInputFile';
import type { ShaderDraft } from '../draft/shaderDraft';
import { DraftInputs } from './DraftInputs';
import styles from './ShaderWizard.module.css';

interface MaskSourcesProps {
  readonly draft: ShaderDraft;
  readonly assets: readonly ProjectAsset[];
  /**
   * Undefined while nothing is chosen, in which case the select falls back to its placeholder.
   */
  readonly artworkId: string | undefined;
  readonly onEdit: EditDraft;
  /**
   * Takes an asset id from the select or from a fresh import. It does not touch the draft, so the
   * choice is no part of the additional inputs or of their limit.
   */
  readonly onChooseArtwork: (assetId: string) => void;
}

/** What a shader on the face mask reads: the mask's artwork, and files of its own. */
export function MaskSources(props: MaskSourcesProps) {
  const { draft, assets, artworkId, onEdit, onChooseArtwork } = props;
  // An empty result has two effects below: the select is disabled and the callout explains how to
  // get artwork. The import button stays enabled, as it is a way out of that state.
  const candidates = maskArtworkCandidates(assets);
  // Waits for the file before choosing, since its asset id does not exist until the import is
  // done. When the import yields nothing, the earlier choice stays as it was.
  const importArtwork = async () => {
    const imported = await importInputFile();
    if (imported) onChooseArtwork(imported.id);
  };
  return (
    <>
      <section>
        <SectionLabel>Mask artwork</SectionLabel>
        <div className={styles.artwork}>
          <span aria-hidden>Image or sequence/video</span>
          <Select
            aria-label="Face mask image or sequence/video"
            placeholder="Choose mask artwork"
            disabled={candidates.length === 0}
            options={candidates.map((asset) => ({
              value: asset.id,
              label: asset.name,
              note: mediaNotes[assetMedia(asset)],
            }))}
            value={artworkId}
            onChange={onChooseArtwork}
          />
          <Button onClick={importArtwork}>Import mask artwork</Button>
        </div>
        <p className={styles.text}>
          This is what <code>sampleMask(maskUv)</code> reads. Painted masks appear here as their
          baked texture; imported sequence/video frames animate automatically.
        </p>
        {candidates.length === 0 && (
          <InfoCallout>
            Import an image or sequence/video, or create a Face mask layer and paint it first. This
            starter samples mask artwork, so Studio will not create a silently blank shader.
          </InfoCallout>
        )}
      </section>
      <section>
        <SectionLabel aside={`Contract v3 · up to ${inputLimit('mask')}`}>
          Additional shader inputs
        </SectionLabel>
        <DraftInputs draft={draft} assets={assets} onEdit={onEdit} />
      </section>
      <section>
        <SectionLabel>Also available</SectionLabel>
        <p className={styles.text}>
          Mask UV, tint, opacity and time — plus ordered image or sequence/video inputs and any
          values your starter declares. A mask shader has no camera scene texture; that stays a
          full-frame thing.
        </p>
        <div className={styles.gated}>
          <ToneBadge tone="gate">Contract v2</ToneBadge>
          <p className={styles.text}>
            Declared values on a mask shader need Face Mask shader contract v2. Studio marks them
            until the selected runtime reports it.
          </p>
        </div>
      </section>
    </>
  );
}
