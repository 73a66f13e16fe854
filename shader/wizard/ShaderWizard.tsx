/*
 * Holds the state of the wizard and decides which step is shown. A choice of place, starter and
 * name comes first; begin turns it into a draft, which the content step and the value dialog then
 * edit; create checks the draft, writes the shader and reports it through onCreated. The draft is
 * null until begin has run, and both places that edit it are rendered only when it exists. Closing
 * the wizard after success is left to the parent.
 */
import { useState } from 'react';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { useFieldId } from '../../ui/modal/useFieldId';
import { assetIdForPath } from '../draft/draftAssets';
import { type EditDraft, withInput } from '../draft/draftEdits';
import { missingRequirements } from '../draft/requirements';
import type { ShaderDraft, ShaderPlacement, ShaderResource } from '../draft/shaderDraft';
import { AddValueDialog } from './AddValueDialog';
import { ContentStep } from './ContentStep';
import { type CreatedShader, createShader } from './createShader';
import { PlaceStep } from './PlaceStep';
import { StarterStep } from './StarterStep';
import { draftFromChoice, firstChoice, type WizardChoice, withPlacement } from './wizardChoice';

interface ShaderWizardProps {
  /** Where the shader has to run; without it the author is asked. */
  readonly lockedAttach?: ShaderPlacement;
  readonly lockedStarterId?: string;
  /** A file that the shader is to read. */
  readonly seedAssetId?: string;
  readonly onCreated: (created: CreatedShader) => void;
  readonly onClose: () => void;
}

/**
 * One shared array, so that assets keeps the same identity between renders while no project is
 * open.
 */
const noAssets: readonly ProjectAsset[] = [];

/** Makes a new shader in up to three steps: where it runs, what it starts from, what it reads. */
export function ShaderWizard(props: ShaderWizardProps) {
  const { lockedAttach, lockedStarterId, seedAssetId, onCreated, onClose } = props;
  const project = useProjectStore((store) => store.project);
  const assets = project?.assets ?? noAssets;
  const titleId = useFieldId();
  // Read on the first render alone: changing lockedAttach later does not move an open wizard to
  // another step.
  const [step, setStep] = useState<'place' | 'starter' | 'content'>(
    lockedAttach ? 'starter' : 'place',
  );
  const [choice, setChoice] = useState(() => firstChoice(lockedAttach, lockedStarterId));
  const [draft, setDraft] = useState<ShaderDraft | null>(null);
  // What the last attempt to create found lacking, not a running check; editing or beginning anew
  // empties it.
  const [missing, setMissing] = useState<readonly ShaderResource[]>([]);
  // Null means that the author has not chosen here, which is different from having no artwork.
  const [chosenArtworkId, setArtworkId] = useState<string | null>(null);
  const [isAddingValue, setAddingValue] = useState(false);

  const maskTexture = project?.manifest.metadata?.faceMask?.textureFile ?? '';
  // An explicit choice wins over the texture that the project's face mask already uses.
  const artworkId = chosenArtworkId ?? assetIdForPath(assets, maskTexture);
  // Looked up afresh on each render, so an id whose asset is gone gives undefined and the step
  // shows no artwork as chosen.
  const artwork = assets.find(({ id }) => id === artworkId);

  // A draft is built from the choice, so one made from an earlier choice is dropped instead of
  // being kept out of step with it.
  const choose = (next: WizardChoice) => {
    setChoice(next);
    setDraft(null);
  };
  // Applies the change to the latest draft, so edits in quick succession build on one another;
  // with no draft it does nothing. Old complaints are cleared, as the edit may have met them.
  const edit: EditDraft = (change) => {
    setDraft((current) => current && change(current));
    setMissing([]);
  };
  // Builds a new draft each time, so going back and then on again starts from the choice and the
  // seed file, not from earlier edits.
  const begin = () => {
    const seed = assets.find(({ id }) => id === seedAssetId);
    setDraft(withInput(draftFromChoice(choice, project?.manifest), seed));
    setMissing([]);
    setStep('content');
  };
  const create = () => {
    if (!draft) return;
    // The requirements come from the chosen starter but are checked against the edited draft,
    // since the author may have switched something off in the meantime.
    const lacking = missingRequirements(choice.starter.requires, draft);
    setMissing(lacking);
    // createShader is not called while anything is lacking. Without a result the wizard stays as
    // it is, with the draft kept for another try.
    const created = lacking.length === 0 && createShader(draft, artwork);
    if (created) onCreated(created);
  };

  const frame = { titleId, onClose, isLocked: lockedAttach !== undefined };
  return (
    <>
      <ModalOverlay onClose={onClose} labelledBy={titleId}>
        {step === 'place' && (
          <PlaceStep
            {...frame}
            placement={choice.placement}
            onChoose={(placement) => {
              choose(withPlacement(choice, placement));
              // Comes with a change of place: the artwork falls back to the project's own mask
              // texture.
              setArtworkId(null);
              setStep('starter');
            }}
          />
        )}
        {step === 'starter' && (
          <StarterStep
            {...frame}
            choice={choice}
            onChange={choose}
            onBack={() => setStep('place')}
            onNext={begin}
          />
        )}
        {step === 'content' && draft && (
          <ContentStep
            {...frame}
            draft={draft}
            assets={assets}
            artworkId={artwork?.id}
            missing={missing}
            hasProject={project !== null}
            onEdit={edit}
            onChooseArtwork={setArtworkId}
            onAddValue={() => setAddingValue(true)}
            onBack={() => setStep('starter')}
            onCreate={create}
          />
        )}
      </ModalOverlay>
      {isAddingValue && draft && (
        <AddValueDialog
          existing={draft.values}
          attach={draft.attach}
          contractV2={draft.attach === 'mask'}
          onAdd={(value) => {
            // Appends to the values of the current draft, so the new one comes last, and closes
            // the dialog but not the wizard.
            edit((current) => ({ ...current, values: [...current.values, value] }));
            setAddingValue(false);
          }}
          onClose={() => setAddingValue(false)}
        />
      )}
    </>
  );
}
