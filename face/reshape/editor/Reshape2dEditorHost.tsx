import { lazy, Suspense } from 'react';
import { useReshape2dEditor } from '../reshapeEditor';
import { finishReshape } from '../reshapeSession';

// The reference faces are a megabyte that most sessions never need.
const Reshape2dEditor = lazy(() => import('./Reshape2dEditor'));

/** Stands by while a project is open, and shows the reshape editor when something opens it. */
export default function Reshape2dEditorHost() {
  const isOpen = useReshape2dEditor((editor) => editor.open);
  return (
    isOpen && (
      <Suspense>
        <Reshape2dEditor onClose={finishReshape} />
      </Suspense>
    )
  );
}
