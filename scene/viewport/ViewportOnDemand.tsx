/*
 * Loads the 3D view's code at its first showing and keeps the view mounted from then on, even
 * while hidden.
 */
import { type ComponentProps, lazy, Suspense, useState } from 'react';
import { Skeleton } from '../../ui/controls/Skeleton';

const Viewport3D = lazy(() =>
  import('./Viewport3D').then(({ Viewport3D }) => ({ default: Viewport3D })),
);

/** The 3D view, which costs nothing before it is first looked at. */
export function ViewportOnDemand(props: ComponentProps<typeof Viewport3D>) {
  const { isShown = true } = props;
  const [wasShown, setWasShown] = useState(isShown);
  // Set during rendering, so React starts over at once; the condition stops a loop.
  if (isShown && !wasShown) setWasShown(true);
  if (!wasShown) return null;
  return (
    <Suspense fallback={<Skeleton label="Loading the 3D scene" />}>
      <Viewport3D {...props} />
    </Suspense>
  );
}
