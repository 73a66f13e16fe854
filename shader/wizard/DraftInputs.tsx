/*
 * Connects the ordered list of a draft's inputs to the draft: the list reports ids and moves, and
 * each one becomes an edit through the matching helper.
 */
import type { ProjectAsset } from '../../document/projectRecord';
import { maskArtworkCandidates } from '../draft/draftAssets';
import type { EditDraft } from '../draft/draftEdits';
import { inputLimit, withInput, withMovedInput, withoutInput } from '../draft/draftEdits';
import { importInputFile } from '../draft/importInputFile';
import type { ShaderDraft } from '../draft/shaderDraft';
import { OrderedInputsList } from './OrderedInputsList';

interface DraftInputsProps {
  readonly draft: ShaderDraft;
  readonly assets: readonly ProjectAsset[];
  readonly onEdit: EditDraft;
}

/**
 * The list sees just the assets that qualify as mask artwork, while a chosen id is looked up among
 * all of them.
 */
export function DraftInputs({ draft, assets, onEdit }: DraftInputsProps) {
  return (
    <OrderedInputsList
      slots={draft.inputs}
      available={maskArtworkCandidates(assets)}
      limit={inputLimit(draft.attach)}
      isMask={draft.attach === 'mask'}
      onAdd={(assetId) =>
        onEdit((current) =>
          withInput(
            current,
            assets.find(({ id }) => id === assetId),
          ),
        )
      }
      onImport={async () => {
        // The import can take a while. The edit starts from the draft as it is afterwards, so
        // changes made in the meantime are kept.
        const imported = await importInputFile();
        onEdit((current) => withInput(current, imported));
      }}
      onRemove={(id) => onEdit((current) => withoutInput(current, id))}
      onMove={(id, by) => onEdit((current) => withMovedInput(current, id, by))}
    />
  );
}
