import { Suspense } from 'react';
import { chooseView } from './chooseView';
import { RenderErrorBoundary } from './RenderErrorBoundary';

const view = chooseView(new URLSearchParams(window.location.search));

/** The page of every window. A later change of the address does not change the view. */
export function RootView() {
  return (
    <RenderErrorBoundary>
      <Suspense>{view}</Suspense>
    </RenderErrorBoundary>
  );
}
