import { useState } from 'react';
import type { ModelInspection } from '../../gltf/inspectGlbModel';
import type { ModelImportOptions } from '../../import/assets/modelImportRequests';

export interface ModelChoices {
  readonly keepsShapes: boolean;
  readonly keepsAnimation: boolean;
  readonly convertsNames: boolean;
  readonly recentres: boolean;
}

const everythingKept: ModelChoices = {
  keepsShapes: true,
  keepsAnimation: true,
  convertsNames: true,
  recentres: false,
};

/** Every model starts whole: what was removed from the last one says nothing about this one. */
export function useModelChoices(model: ModelInspection | undefined) {
  const [choices, setChoices] = useState(everythingKept);
  const [choicesFor, setChoicesFor] = useState(model);
  if (model !== choicesFor) {
    setChoicesFor(model);
    setChoices(everythingKept);
  }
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
