/*
 * Plans the renaming of a parameter across manifest, scripts and shaders, and yields either new
 * content or the reasons against it. A plan first indexes the uses, then gathers refusals about
 * the new name, about names already taken, about clashes inside shaders and about script calls
 * whose argument is no literal. With no refusal it builds a commit by running edits over the
 * manifest's known places and over the file texts. Nothing is changed in place: the caller gets
 * new objects and hands them on through `applyRenameCommit`. Connecting an unused declaration to a
 * name in use is a separate, narrower path that changes the declaration alone.
 */
import { asObject, isObject, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import { reservedShaderNames } from '../../shader/header/reservedNames';
import type { FilterManifest } from '../filterManifest';
import { humanizeId } from '../stack/humanizeId';
import { writeParameterDecls } from './editParameters';
import { defaultHudParamNames, gameUiSlots } from './gameUiSlots';
import { chainPasses, findShaderFile, indexParameterUses, readShader } from './indexParameterUses';
import { renameLuaParamLiterals } from './luaParamCalls';
import {
  type DeclaredParameter,
  findParameterDecl,
  isValidParameterName,
  type ParameterDeclaration,
  type ParameterPlace,
  parameterDeclsOf,
} from './parameterDeclaration';
import type { ParameterUse, ParameterUseIndex, ScriptFile } from './parameterUse';
import { renameParamRefs } from './paramRefs';
import { renameIdentifier } from './sourceText';
import { isLuaFile } from './textFiles';

/**
 * The outcome of planning, which can be shown before anything is applied. `refusals` and
 * `rewrites` are filled in either way, so a refused plan still tells where the old name is used.
 */
export interface ParameterRenamePlan {
  readonly from: string;
  readonly to: string;
  readonly ok: boolean;
  /** Why the rename would not be safe. */
  readonly refusals: readonly string[];
  /** The uses of the old name. */
  readonly rewrites: readonly ParameterUse[];
  /**
   * Present exactly when `ok` is true.
   */
  readonly commit?: ParameterRenameCommit;
}

/**
 * Both halves belong together: applying one without the other would leave manifest and files using
 * different names.
 */
export interface ParameterRenameCommit {
  readonly manifest: FilterManifest;
  /** The files whose text changes. */
  readonly files: readonly ScriptFile[];
}

/** Renames a parameter in the manifest, the scripts and the shaders at once, or says why not. */
export function planParameterRename(
  manifest: FilterManifest,
  files: readonly ScriptFile[],
  from: string,
  to: string,
  place?: ParameterPlace,
): ParameterRenamePlan {
  // Taken from the content before the rename; the refusals and the list of rewrites both rest on
  // it.
  const index = indexParameterUses(manifest, files);
  const refusals = [
    ...nameRefusals(manifest, index, from, to),
    ...(isValidParameterName(to) && to !== from
      ? [...takenRefusals(manifest, index, to), ...shaderRefusals(manifest, files, from, to)]
      : []),
    ...index.dynamic.map(
      ({ reason }) => `${reason} Renaming anything in this package would leave that call behind.`,
    ),
  ];
  // A single refusal stops the whole rename; there is no partial commit.
  const ok = refusals.length === 0;
  return {
    from,
    to,
    ok,
    refusals: [...new Set(refusals)],
    rewrites: index.uses.get(from) ?? [],
    ...(ok && {
      commit: {
        manifest: renameInManifest(manifest, from, to, place),
        files: renameInFiles(manifest, files, from, to),
      },
    }),
  };
}

/** Gives a parameter that nothing uses the name of something in use, which a rename would merge. */
export function connectParameter(
  manifest: FilterManifest,
  { uses }: ParameterUseIndex,
  declared: DeclaredParameter,
  to: string,
): FilterManifest | undefined {
  // Three conditions must hold: the declared name has no use, the target has at least one, and the
  // target has no declaration yet. Since nothing refers to the old name, changing the declaration
  // is enough.
  const { name } = declared.decl;
  if (uses.has(name) || !uses.has(to) || findParameterDecl(manifest, to)) return undefined;
  return renameDeclaration(manifest, name, to, declared);
}

/**
 * Calls `apply` at most once, and returns whether it did.
 */
export function applyRenameCommit(
  { ok, commit }: ParameterRenamePlan,
  apply: (commit: ParameterRenameCommit) => void,
): boolean {
  if (!ok || !commit) return false;
  apply(commit);
  return true;
}

/**
 * Checks the two names by themselves. The tests are independent, so several messages can come back
 * together.
 */
function nameRefusals(
  manifest: FilterManifest,
  { uses }: ParameterUseIndex,
  from: string,
  to: string,
): string[] {
  const refusals: string[] = [];
  if (!isValidParameterName(to)) {
    refusals.push(
      `“${to}” is not a usable name. A parameter name has to be a letter or _ followed by letters, digits or _ — both the $PARAM(...) parse and the GLSL uniform it binds to require it.`,
    );
  }
  // The reserved names are asked for both stages, and a name taken in either one is refused.
  if (reservedShaderNames('pre_3d').has(to) || reservedShaderNames('post_3d').has(to)) {
    refusals.push(`“${to}” already means something in every shader. Choose another name.`);
  }
  if (to === from) refusals.push('That is the name it already has.');
  // A name that is used but not declared can still be renamed; the uses then change and there is
  // no declaration to edit.
  if (!findParameterDecl(manifest, from) && !uses.has(from)) {
    refusals.push(`Nothing here is called “${from}”.`);
  }
  return refusals;
}

/**
 * Gives one message for the declaration and one for each use. Uses with the same label produce
 * equal texts, which the plan later reduces to one.
 */
function takenRefusals(
  manifest: FilterManifest,
  { uses }: ParameterUseIndex,
  to: string,
): string[] {
  const declared = findParameterDecl(manifest, to)
    ? [`“${to}” is already declared. Two declarations of one name race for one binding.`]
    : [];
  const used = (uses.get(to) ?? []).map(
    ({ label }) =>
      `“${to}” is already used by ${label}. Renaming onto it would point two things at one value.`,
  );
  return [...declared, ...used];
}

/**
 * Looks for shaders where both names occur, since replacing one by the other there would turn two
 * variables into one. A pass whose shaders do not contain the old name is skipped, as the rename
 * leaves its code as it was.
 */
function shaderRefusals(
  manifest: FilterManifest,
  files: readonly ScriptFile[],
  from: string,
  to: string,
): string[] {
  return chainPasses(manifest).flatMap((pass) => {
    const file = findShaderFile(pass, files);
    // `readShader` returns a test for a name, which is asked for the old name first and the new
    // one after. A pass without inline code or without a file is read as empty text.
    const inline = readShader(stringOr(pass.shader));
    const inFile = readShader(file?.text ?? '');
    if (!inline(from) && !inFile(from)) return [];
    // The inline shader and the file are reported separately, so a pass that has both can give two
    // messages.
    const holders = [
      ...(inline(to) ? [`The shader on pass "${stringOr(pass.id)}"`] : []),
      ...(file && inFile(to) ? [fileBaseName(file.path)] : []),
    ];
    return holders.map(
      (holder) =>
        `${holder} already has something called “${to}”. Renaming onto it would merge two names inside the shader.`,
    );
  });
}

/**
 * Files reached through a pass get the identifier rename, and Lua files get the rename of literals
 * in parameter calls.
 */
function renameInFiles(
  manifest: FilterManifest,
  files: readonly ScriptFile[],
  from: string,
  to: string,
): ScriptFile[] {
  // Holds the file objects themselves, so `has` below works by identity. A pass without a file
  // adds `undefined`, which matches no file.
  const shaders = new Set(chainPasses(manifest).map((pass) => findShaderFile(pass, files)));
  return files.flatMap((file) => {
    let text = shaders.has(file) ? renameIdentifier(file.text, from, to) : file.text;
    if (isLuaFile(file)) text = renameLuaParamLiterals(text, from, to);
    // Comparing the texts drops files in which nothing was replaced.
    return text === file.text ? [] : [{ ...file, text }];
  });
}

type Edit = (value: unknown) => unknown;

/**
 * Describes the edits as a tree shaped like the manifest, where each leaf is one of three kinds: a
 * whole value equal to the name, shader code, or text with `$PARAM(...)` references.
 */
function renameInManifest(
  manifest: FilterManifest,
  from: string,
  to: string,
  place?: ParameterPlace,
): FilterManifest {
  const name: Edit = (value) => (value === from ? to : value);
  const shader: Edit = (value) =>
    typeof value === 'string' ? renameIdentifier(value, from, to) : value;
  const text: Edit = (value) =>
    typeof value === 'string' ? renameParamRefs(value, from, to) : value;
  const bindings = {
    uniforms: each(members({ name })),
    inputs: each(members({ uniformName: name })),
  };
  const everywhere = members({
    layers: each(members({ text })),
    // Slots are handled apart from `members`, which skips what is absent: a slot that is not set
    // may still need to be added.
    game: (game) => (isObject(game) ? { ...game, ui: renameSlots(game.ui, from, to) } : game),
    chain: members({
      passes: each(members({ ...bindings, shader, triggers: each(members({ uniform: name })) })),
    }),
    // The hair and background passes are rebuilt from these blocks.
    metadata: members({
      hair: members({ ...bindings, fragmentShader: shader }),
      backgroundSegmentation: members({
        customShader: shader,
        keptShader: members({ customShader: shader }),
        lutSampler: name,
      }),
    }),
  });
  // Declarations come last. The edits above leave `metadata.parameters` alone, so the old name can
  // still be found there.
  return renameDeclaration(everywhere(manifest) as FilterManifest, from, to, place);
}

/** Edits members that the value has; anything but an object stays as it is. */
function members(edits: Readonly<Record<string, Edit>>): Edit {
  // Absent members are left out and not passed to their edit, so no `undefined` keys appear in the
  // copy.
  return (value) => {
    if (!isObject(value)) return value;
    const present = Object.entries(edits).filter(([member]) => Object.hasOwn(value, member));
    return {
      ...value,
      ...Object.fromEntries(present.map(([member, edit]) => [member, edit(value[member])])),
    };
  };
}

/**
 * Anything but an array passes through, so a malformed list is kept as it was.
 */
function each(edit: Edit): Edit {
  return (value) => (Array.isArray(value) ? value.map(edit) : value);
}

/** An unset slot writes its default parameter, so it has to name the new one from now on. */
function renameSlots(ui: unknown, from: string, to: string): unknown {
  // Compares the name a slot really writes: its own value, or the default when that is empty. With
  // `livesText` renamed to `hearts` and `counterText` unset, the result gains `counterText:
  // 'hearts'`.
  const renamed = gameUiSlots
    .filter(({ slot }) => (stringOr(asObject(ui)[slot]) || defaultHudParamNames[slot]) === from)
    .map(({ slot }) => [slot, to]);
  return renamed.length > 0 ? { ...asObject(ui), ...Object.fromEntries(renamed) } : ui;
}

function renameDeclaration(
  manifest: FilterManifest,
  from: string,
  to: string,
  place?: ParameterPlace,
): FilterManifest {
  // `place` picks out which declaration is meant. Without a match the manifest comes back as it
  // is.
  const found = findParameterDecl(manifest, from, place);
  if (!found) return manifest;
  const { decl, home, index } = found;
  // A title that merely repeats the name, humanized or as written, follows the rename: "X" becomes
  // "Amount" for `x` to `amount`. A title the author chose is not in the map and stays.
  const titles = new Map([
    [humanizeId(from), humanizeId(to)],
    [from, to],
  ]);
  const displayName = titles.get(stringOr(decl.displayName)) ?? decl.displayName;
  const renamed: ParameterDeclaration = {
    ...decl,
    name: to,
    ...(displayName !== undefined && { displayName }),
  };
  // `with` copies the list and replaces the one entry, so the order and the given manifest are
  // unchanged.
  return writeParameterDecls(manifest, home, parameterDeclsOf(manifest, home).with(index, renamed));
}
