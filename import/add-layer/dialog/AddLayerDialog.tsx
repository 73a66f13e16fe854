/*
 * Shows the layer list or the 3D model step inside one modal and passes the chosen kind to the
 * parent, which also decides when to close. Only the initialStep prop leads to the model step; its
 * Back button leads to the list, with the search text and recent kinds held here for it.
 */
import { useId, useState } from 'react';
import { ModalOverlay } from '../../../ui/modal/ModalOverlay';
import type { AddLayerStep } from '../../../workbench/shellUi';
import type { LayerKindId } from '../layerKinds';
import { LayerKindStep } from './LayerKindStep';
import { ModelLayerStep } from './ModelLayerStep';
import { readRecentLayerKinds, withRecentKind, writeRecentLayerKinds } from './recentLayerKinds';

interface AddLayerDialogProps {
  readonly initialStep?: AddLayerStep;
  readonly onClose: () => void;
  readonly onChoose: (kind: LayerKindId) => void;
}

/** Asks what to add to the filter. */
export function AddLayerDialog({ initialStep = 'layer', onClose, onChoose }: AddLayerDialogProps) {
  const titleId = useId();
  const noteId = useId();
  // The prop only seeds the state, so changing it on a mounted dialog moves nothing.
  const [step, setStep] = useState(initialStep);
  const [query, setQuery] = useState('');
  // The function itself is passed, so storage is read on mount and not on each render.
  const [recent, setRecent] = useState(readRecentLayerKinds);

  return (
    <ModalOverlay onClose={onClose} labelledBy={titleId} describedBy={noteId}>
      {step === 'object' ? (
        <ModelLayerStep
          titleId={titleId}
          onBack={() => setStep('layer')}
          onClose={onClose}
          onChoose={onChoose}
        />
      ) : (
        <LayerKindStep
          titleId={titleId}
          noteId={noteId}
          query={query}
          onSearch={setQuery}
          recent={recent}
          onClose={onClose}
          onChoose={(kind) => {
            // Computed once so that the state and the storage get the same list. Choices in the
            // model step bypass this, as their ids are not catalogue kinds.
            const kinds = withRecentKind(recent, kind);
            setRecent(kinds);
            writeRecentLayerKinds(kinds);
            onChoose(kind);
          }}
        />
      )}
    </ModalOverlay>
  );
}
