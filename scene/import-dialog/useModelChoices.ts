import { useState } from 'react';
import type { ModelInspection } from '../../gltf/inspectGlbModel';
import type { ModelImportOptions } from '../../import/assets/modelImportRequests';

export interface ModelChoices {
  readonly keepsShapes: boolean;
  readonly keepsAnimation: boolean;
  readonly convertsNames: boolean;
  readonly recentres: boolean;
}

/** Choices stay as they were for the next model. */
export function useModelChoices() {
  const [choices, setChoices] = useState<ModelChoices>({
    keepsShapes: true,
    keepsAnimation: true,
    convertsNames: true,
    recentres: false,
  });
  const choose = (change: Partial<ModelChoices>) => setChoices({ ...choices, ...change });
  return [choices, choose] as const;
}

/** What the choices mean for this model: it may have nothing to remove or to convert. */
export function importOptions(
  { isVrm, morphCount, animationCount }: ModelInspection,
  { keepsShapes, keepsAnimation, convertsNames, recentres }: ModelChoices,
): ModelImportOptions {
  return {
    convertVrmNames: isVrm && keepsShapes && convertsNames,
    includeBlendshapes: keepsShapes || morphCount === 0,
    includeAnimation: keepsAnimation || animationCount === 0,
    recenterOrigin: recentres,
  };
}
