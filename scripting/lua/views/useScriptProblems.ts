import { useEffect, useMemo, useState } from 'react';
import type { FilterManifest } from '../../../document/filterManifest';
import { type LuaLintIssue, lintLuaGameScript } from '../lintLuaGameScript';
import { type LuaParser, loadLuaParser } from '../luaSyntax';

const none: readonly LuaLintIssue[] = [];

/** What would go wrong with a script; none for a text that is no Lua. */
export function useScriptProblems(
  text: string | undefined,
  manifest: FilterManifest | undefined,
): readonly LuaLintIssue[] {
  const [parse, setParser] = useState<LuaParser>();
  const isLua = text !== undefined;
  useEffect(() => {
    if (!isLua) return;
    loadLuaParser().then(
      (parser) => setParser(() => parser),
      (error) => console.error('[scripts] the Lua parser did not start', error),
    );
  }, [isLua]);
  const assets = manifest?.assets;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the checks read no more of the manifest
  return useMemo(
    () =>
      text === undefined ? none : [...(parse?.(text) ?? []), ...lintLuaGameScript(text, manifest)],
    [parse, text, assets],
  );
}
