/*
 * Collects the places in a manifest, its scripts and its shaders that use a parameter name, and
 * compares them with the declarations. Small finders turn each kind of place into ParameterUse
 * records, which are grouped by name; the lists of mismatches are then derived from the groups,
 * the declarations and the passes. Shader code is searched just for declared names, while the
 * other finders can also bring up undeclared ones. Scripts and shader files count only when the
 * caller passes them in.
 */
import { asList, asObject, type JsonObject, nonEmptyStringOr, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import type { ChainPass, FilterManifest } from '../filterManifest';
import { joinPointer } from '../manifest/pointer';
import { findReferencedFile } from '../manifest/projectFiles';
import { humanizeId } from '../stack/humanizeId';
import { gameUiSlots } from './gameUiSlots';
import { scanLuaParamCalls } from './luaParamCalls';
import { type DeclaredParameter, listParameterDecls } from './parameterDeclaration';
import { legacyPropertyOf } from './parameterTypes';
import type { ParameterUse, ParameterUseIndex, ScriptFile } from './parameterUse';
import { paramRefsIn } from './paramRefs';
import { findIdentifierOffsets, lineNumberAt, shaderCode } from './sourceText';
import { isLuaFile } from './textFiles';

/** Finds every place that uses a parameter, and what doesn't fit together. */
export function indexParameterUses(
  manifest: FilterManifest,
  files: readonly ScriptFile[] = [],
): ParameterUseIndex {
  const declarations = listParameterDecls(manifest);
  const declared = new Set(declarations.map(({ decl }) => decl.name));
  const passes = chainPasses(manifest);
  const scripts = files.filter(isLuaFile).flatMap(scriptUses);
  // The order here is the order of the places under a name, and so of the labels that
  // describeParameterUses joins. Script calls without a literal name are held back, since they
  // would all be grouped under the empty name.
  const found = [
    ...textUses(manifest),
    ...gameUiUses(manifest),
    ...passes.flatMap(uniformUses),
    ...legacyUses(manifest, declarations),
    ...scripts.filter(({ rewritable }) => rewritable),
    ...passes.flatMap((pass, index) => shaderUses(pass, index, files, declared)),
  ];
  const uses = byName(found);
  // The grouped uses mix all kinds of place, but a parameter counts as bound only through a
  // uniform, so these names are gathered apart.
  const uniforms = new Set(passes.flatMap(uniformUses).map(({ name }) => name));

  // A name found only among uniforms isn't reported as undeclared, but one script call or text
  // that uses it puts it on the list, with its uniform places included. Collisions hold one entry
  // per trigger, so two triggers of a pass that write the same declared name give two.
  return {
    uses,
    unused: declarations.filter(({ decl }) => !uses.has(decl.name)),
    unbound: declarations.filter(
      ({ decl, home }) => home === 'metadata' && decl.type !== 'string' && !uniforms.has(decl.name),
    ),
    undeclared: [...uses]
      .filter(([name, places]) => !declared.has(name) && !places.every(isInShader))
      .map(([name, places]) => ({ name, uses: places }))
      .sort((a, b) => a.name.localeCompare(b.name)),
    collisions: passes.flatMap((pass) =>
      asList(pass.triggers)
        .map((trigger) => stringOr(asObject(trigger).uniform))
        .filter((name) => declared.has(name))
        .map((name) => ({ name, passId: stringOr(pass.id) })),
    ),
    dynamic: scripts.filter(({ rewritable }) => !rewritable),
  };
}

/** "Score text · hud.lua" */
export function describeParameterUses(
  { uses }: ParameterUseIndex,
  name: string,
): string | undefined {
  // The set merges equal labels, so three calls in hud.lua show up as one.
  const labels = new Set(uses.get(name)?.map(({ label }) => label));
  return labels.size > 0 ? [...labels].join(' · ') : undefined;
}

export function chainPasses(manifest: FilterManifest): ChainPass[] {
  // Entries are converted rather than filtered out, so an index in this list is also the index in
  // the manifest, which the pointers rely on.
  return asList(asObject(manifest.chain).passes).map((pass) => asObject(pass) as ChainPass);
}

function byName(found: readonly ParameterUse[]): Map<string, ParameterUse[]> {
  const uses = new Map<string, ParameterUse[]>();
  for (const place of found) {
    const places = uses.get(place.name);
    if (places) places.push(place);
    else uses.set(place.name, [place]);
  }
  return uses;
}

function isInShader({ kind }: ParameterUse): boolean {
  return kind === 'shader-uniform' || kind === 'shader-source';
}

function textUses(manifest: FilterManifest): ParameterUse[] {
  return asList(manifest.layers).flatMap((value, index) => {
    const layer = asObject(value);
    if (layer.type !== 'text') return [];
    const label = textLayerUseLabel(nonEmptyStringOr(layer.id, String(index)));
    // A text that refers to the same name twice gives two uses with the same pointer.
    return paramRefsIn(stringOr(layer.text)).map((name) =>
      use('text-layer', name, label, { pointer: `/layers/${index}/text` }),
    );
  });
}

function textLayerUseLabel(id: string): string {
  const title = humanizeId(id);
  // The word boundaries matter: "Score" becomes "Score text" and "Score text" stays, but "Context"
  // still gets the word added.
  return /\btext\b/i.test(title) ? title : `${title} text`;
}

function gameUiUses(manifest: FilterManifest): ParameterUse[] {
  const ui = asObject(asObject(manifest.game).ui);
  return gameUiSlots
    .map(({ slot, label }) =>
      use('game-ui', stringOr(ui[slot]), label, { pointer: joinPointer('/game/ui', slot) }),
    )
    .filter(({ name }) => name !== '');
}

function uniformUses(pass: ChainPass, index: number): ParameterUse[] {
  // Nameless uniforms are dropped after the mapping, so that the place in the pointer stays the
  // position in the manifest's own list.
  return asList(pass.uniforms)
    .map((uniform, place) =>
      use('shader-uniform', stringOr(asObject(uniform).name), passLabel(pass), {
        pointer: `/chain/passes/${index}/uniforms/${place}/name`,
      }),
    )
    .filter(({ name }) => name !== '');
}

function passLabel(pass: ChainPass): string {
  return (
    fileBaseName(stringOr(pass.shaderFile)) || stringOr(pass.name) || `${stringOr(pass.id)} shader`
  );
}

function legacyUses(
  manifest: FilterManifest,
  declarations: readonly DeclaredParameter[],
): ParameterUse[] {
  const layerIds = new Set(asList(manifest.layers).map((layer) => asObject(layer).id));
  // A layer without an id puts undefined into the set, which a declaration without layerId would
  // match; the check for a non-empty id prevents that. Likewise, a type such as int has no legacy
  // property, so a missing property must not count as equal to it. A float that drives opacity on
  // an existing layer passes; a float with tintColor doesn't.
  return declarations
    .filter(
      ({ home, decl: { type, layerId, property } }) =>
        home === 'legacy' &&
        nonEmptyStringOr(layerId, undefined) !== undefined &&
        layerIds.has(layerId) &&
        property !== undefined &&
        property === legacyPropertyOf(type),
    )
    .map(({ decl: { name, layerId, property }, pointer }) =>
      use('beauty-layer', name, `${layerId} · ${property}`, { pointer: `${pointer}/layerId` }),
    );
}

function scriptUses(file: ScriptFile): ParameterUse[] {
  const script = fileBaseName(file.path);
  return scanLuaParamCalls(file.text).map(({ start, name, raw }) => {
    // The scan blanks comments without changing the length, so the offset fits the original text.
    const line = lineNumberAt(file.text, start);
    const place = { fileId: file.id, filePath: file.path, line };
    if (name !== undefined) return use('script', name, script, place);
    const reason = `${script}:${line} names the parameter with \`${raw || '…'}\` rather than a literal, so a rename cannot see which one it means.`;
    // The spread has to come first, because use marks every place as rewritable.
    return { ...use('script', '', script, place), rewritable: false, reason };
  });
}

function shaderUses(
  pass: ChainPass,
  index: number,
  files: readonly ScriptFile[],
  names: ReadonlySet<string>,
): ParameterUse[] {
  // Both sources are prepared before the loop over the names, so comments are stripped once per
  // source and not once per name.
  const inline = readShader(stringOr(pass.shader));
  const file = findShaderFile(pass, files);
  const holdsFile = readShader(file?.text ?? '');
  // A name can give two uses for one pass, inline and in the file. Passes that share a shader file
  // each report it.
  return [...names].flatMap((name) => [
    ...(inline(name)
      ? [use('shader-source', name, passLabel(pass), { pointer: `/chain/passes/${index}/shader` })]
      : []),
    ...(file && holdsFile(name)
      ? [
          use('shader-source', name, fileBaseName(file.path), {
            fileId: file.id,
            filePath: file.path,
          }),
        ]
      : []),
  ]);
}

export function findShaderFile(
  pass: JsonObject,
  files: readonly ScriptFile[],
): ScriptFile | undefined {
  return findReferencedFile(files, stringOr(pass.shaderFile), 'shader');
}

/** Tells whether a shader uses a name; its comments are read away once. */
export function readShader(source: string): (name: string) => boolean {
  const code = shaderCode(source);
  return (name) => findIdentifierOffsets(source, name, code).length > 0;
}

function use(
  kind: ParameterUse['kind'],
  name: string,
  label: string,
  place: Pick<ParameterUse, 'pointer' | 'fileId' | 'filePath' | 'line'>,
): ParameterUse {
  return { name, kind, label, ...place, rewritable: true };
}
