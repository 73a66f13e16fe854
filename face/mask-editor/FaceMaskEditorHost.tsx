import { lazy, Suspense } from 'react';
import { useFaceMaskStore } from '../mask/faceMaskStore';
import '../mask/maskSession';

// The editor brings the 3D view along, which most sessions never need.
const MaskEditorShell = lazy(() => import('./MaskEditorShell'));

/** Stands by while a project is open, and shows the mask editor when something asks for it. */
export default function FaceMaskEditorHost() {
  const isOpen = useFaceMaskStore((mask) => mask.open);
  return (
    isOpen && (
      <Suspense>
        <MaskEditorShell />
      </Suspense>
    )
  );
}
