/*
 * Joins the questions about a model to the result they lead to. The choices are held by a hook and
 * turned into import options on each render; those options are measured, shown in the result and
 * handed over on confirming. The same measurements, taken for each removal on its own, tell the
 * questions how much a removal would save. Nothing is imported here: the caller gets the options
 * or a cancel.
 */
import type { ModelInspection } from '../../gltf/inspectGlbModel';
import { keepWholeModel, type ModelImportOptions } from '../../import/assets/modelImportRequests';
import { modelAssetName } from '../../import/assets/rewriteModel';
import { Button } from '../../ui/controls/Button';
import { DialogCard } from '../../ui/modal/DialogCard';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { useFieldId } from '../../ui/modal/useFieldId';
import { ImportResult } from './ImportResult';
import styles from './ModelImportDialog.module.css';
import { ModelQuestions } from './ModelQuestions';
import { useImportSizes } from './useImportSizes';
import { importOptions, useModelChoices } from './useModelChoices';

interface ModelImportDialogProps {
  readonly open: boolean;
  readonly fileName: string;
  /**
   * The bytes of the file, from which the trial rewrites are made and against which savings are
   * counted.
   */
  readonly data: Uint8Array | undefined;
  readonly inspection: ModelInspection | undefined;
  readonly onCancel: () => void;
  readonly onConfirm: (options: ModelImportOptions) => void;
}

/**
 * Each of these leaves out one thing and keeps the rest, so the saving named beside a question
 * doesn't depend on the answer to the other. They are compared by their contents when measured,
 * not by identity.
 */
const withoutAnimation = { ...keepWholeModel, includeAnimation: false };
const withoutShapes = { ...keepWholeModel, includeBlendshapes: false };

/** Asks what to keep of a model, and shows what it will weigh. */
export function ModelImportDialog(props: ModelImportDialogProps) {
  const { open, fileName, data, inspection, onCancel, onConfirm } = props;
  const titleId = useFieldId();
  // Closing counts as having no model, which puts the choices back to their start and ends the
  // measuring.
  const model = open ? inspection : undefined;
  const [choices, choose] = useModelChoices(model);
  const options = model ? importOptions(model, choices) : keepWholeModel;
  // Sizes are measured one at a time, the first missing one first, so the current choices come
  // before the single removals. A removal is tried only if the model has something of that kind.
  const sizeWith = useImportSizes(model && data, [
    options,
    ...(model?.animationCount ? [withoutAnimation] : []),
    ...(model?.morphCount ? [withoutShapes] : []),
  ]);
  // This has to stay below the hooks, which React needs to run in the same order on every render,
  // open or closed.
  if (!model) return null;

  // Bytes saved against the file as it came: 5000 bytes that shrink to 4200 give 800. While a size
  // is pending or has failed the answer is 0, which leaves the saving out of the note.
  const savedBy = (removal: ModelImportOptions) => {
    const size = sizeWith(removal);
    return data && size != null ? data.byteLength - size : 0;
  };
  return (
    <ModalOverlay onClose={onCancel} labelledBy={titleId}>
      <DialogCard
        width={600}
        title="Add a 3D model"
        titleId={titleId}
        subtitle="Everything is kept unless you say otherwise. What you remove is rewritten out of the file Studio holds — not hidden from a panel."
        closeLabel="Cancel import"
        onClose={onCancel}
        scrollBody
        startsFocused
        footer={
          <>
            <span className={styles.name}>{modelAssetName(fileName)}</span>
            <Button variant="quiet" onClick={onCancel}>
              Cancel
            </Button>
            <Button variant="primary" onClick={() => onConfirm(options)}>
              Add model
            </Button>
          </>
        }
      >
        <ModelQuestions
          fileName={fileName}
          fileSize={data?.byteLength}
          inspection={model}
          choices={choices}
          choose={choose}
          savedByAnimation={savedBy(withoutAnimation)}
          savedByShapes={savedBy(withoutShapes)}
        />
        <ImportResult
          inspection={model}
          options={options}
          size={sizeWith(options)}
          fileSize={data?.byteLength}
        />
      </DialogCard>
    </ModalOverlay>
  );
}
