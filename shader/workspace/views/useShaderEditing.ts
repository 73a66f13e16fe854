import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import type { FilterManifest } from '../../../document/filterManifest';
import { assetText } from '../../../document/parameters/textFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { type TextDraft, useTextDraft } from '../../../workbench/code-editor/useTextDraft';
import { resetValidationContext } from '../../validate/validationContext';
import { checkShaderDraft, type ShaderCheckResult } from '../checkShader';
import { type EditedShader, findEditedShader } from '../editedShader';
import { listShaderFiles, type ShaderFileEntry } from '../listShaderFiles';
import { saveShaderText } from '../saveShaderText';

/** Long enough that no key press waits for the compiler. */
const checkDelayMs = 350;

export interface ShaderEditing {
  readonly files: readonly ShaderFileEntry[];
  readonly draft: TextDraft;
  /** The open file with the text that was checked last: what stands beside the code follows this. */
  readonly settled: EditedShader | undefined;
  /** Null until the first check of the open file. */
  readonly result: ShaderCheckResult | null;
  /** The open file with the text as it is now. */
  current(): EditedShader | undefined;
  /** Stores a text that passes. False when it doesn't, and the result shows why. */
  save(): boolean;
}

interface Checked {
  readonly key: string;
  readonly text: string;
  readonly result: ShaderCheckResult;
}

interface OpenProject {
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
}

/** The project's shader files, of which one is being edited and checked. */
export function useShaderEditing(
  { manifest, assets }: OpenProject,
  firstId: string,
): ShaderEditing {
  const files = useMemo(() => listShaderFiles({ manifest, assets }), [manifest, assets]);
  const [checked, setChecked] = useState<Checked | null>(null);

  const check = (assetId: string, text: string) => {
    const shader = findEditedShader(useProjectStore.getState().project, assetId, text);
    if (!shader) return undefined;
    const result = checkShaderDraft(shader);
    setChecked({ key: draft.key, text, result });
    return result.ok ? shader : undefined;
  };
  const store = (assetId: string, text: string) => {
    const shader = check(assetId, text);
    if (shader) saveShaderText(shader);
    return shader !== undefined;
  };
  const shaderAssets = useMemo(() => files.map(({ asset }) => asset), [files]);
  const draft = useTextDraft(shaderAssets, firstId, store);
  const { file, key, text, isDirty } = draft;

  const checkNow = useEffectEvent(() => file && check(file.id, text));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the wait starts over with every change of the text
  useEffect(() => {
    const timer = setTimeout(() => checkNow(), checkDelayMs);
    return () => clearTimeout(timer);
  }, [key, text]);
  useEffect(() => resetValidationContext, []);

  const last = checked?.key === key ? checked : null;
  const entry = files.find(({ asset }) => asset === file);
  const settledText = last?.text ?? (file ? assetText(file) : '');
  const settled = useMemo(
    () => entry && { entry, manifest, assets, text: settledText },
    [entry, manifest, assets, settledText],
  );

  return {
    files,
    draft,
    settled,
    result: last?.result ?? null,
    current: () => entry && { entry, manifest, assets, text },
    save: () =>
      draft.save() && (isDirty || (file !== undefined && check(file.id, text) !== undefined)),
  };
}
