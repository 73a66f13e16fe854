/*
 * Builds a reference of what one shader can use at its attach point, first as a model and then, on
 * request, as a block of line comments. The header is generated before anything else, because its
 * attach point, symbols and omissions decide what gets listed. That attach point joins the
 * shader's resources, inputs and history delay in one Context, which the built-in sections consult
 * to show or hide themselves and to word their notes. Values and reactions come from the shader's
 * own data and follow the built-ins. apiReferenceComment works from the finished model alone, so
 * the text form cannot list anything the model lacks.
 */
import { asList, asObject, stringOr } from '../../base/json';
import { onOneLine } from '../../base/onOneLine';
import { pluralize } from '../../base/pluralize';
import {
  advertisedSymbolsAt,
  attachPointSymbols,
  contractVersionText,
  helperByName,
  parityGapUniformsAt,
  uniformMeaningAt,
} from '../contract/contractLookups';
import { faceMaskContract } from '../contract/faceMaskContract';
import { framesText, historyDelay } from '../draft/history';
import { SHADER_PLACEMENTS } from '../draft/placements';
import type { HistorySettings, ShaderPlacement, ShaderResources } from '../draft/shaderDraft';
import { valueDescription } from '../draft/valueText';
import { generateShaderHeader } from '../header/generate';
import type { GeneratedHeader, HeaderProblem, HeaderSymbol } from '../header/generatedHeader';
import { helperNamesFor } from '../header/requestedHelpers';
import { findStarterShader } from '../starters/starterShaders';
import { type ApiSectionId, AuthorApiReference } from './authorApiReference';
import { type EditedShader, includesHeader, shippedHeaderRequest } from './editedShader';
import { type ConnectedFile, connectedFiles } from './fileInputs';
import { matchStarterId } from './matchStarterId';
import { shaderResources } from './shaderResources';
import { type StoredValue, storedValues } from './shaderValues';

export interface ApiEntry {
  /**
   * The symbol's name for built-ins and helpers, the stored value's id for values, and the
   * uniform's name for reactions.
   */
  readonly id: string;
  readonly signature: string;
  readonly note: string;
  /**
   * Built-ins can carry "Newer SDK"; "Contract v2" goes on the values of a mask shader.
   */
  readonly badge?: 'Newer SDK' | 'Contract v2';
  /**
   * Tells where a value came from. It is set for values alone, and sectionLines leaves it out of
   * the comment text.
   */
  readonly tag?: string;
}

export interface ApiSection {
  /**
   * An ApiSectionId, or "values" or "reactions" for the two sections outside the rule table, hence
   * a plain string.
   */
  readonly id: string;
  readonly title: string;
  readonly aside: string;
  readonly entries: readonly ApiEntry[];
  /** What stands in place of entries. */
  readonly emptyNote?: string;
}

/** What a shader can call, and the header that declares it. */
export interface ApiReferenceModel {
  /** The file and where it runs. */
  readonly head: string;
  /**
   * Built-in sections first, then the values, which are present even when empty, then reactions if
   * the shader has the trig resource.
   */
  readonly sections: readonly ApiSection[];
  readonly unsupported: string;
  /**
   * Narrowed to two fields so that the notice about a missing #include can stand in the same list
   * as the header's own problems.
   */
  readonly problems: readonly Pick<HeaderProblem, 'severity' | 'message'>[];
  readonly contractVersion: string;
  readonly attach: ShaderPlacement;
  /**
   * Kept whole because apiReferenceComment still needs its macros after the sections are built.
   */
  readonly header: GeneratedHeader;
  readonly headerFileName: string;
}

interface Context {
  readonly attach: ShaderPlacement;
  /**
   * The header's name for the place, used for contract lookups. It differs from attach: the mask
   * is "mask" there and "face_mask" here.
   */
  readonly attachPoint: string;
  readonly resources: ShaderResources;
  readonly inputs: readonly ConnectedFile[];
  readonly history: HistorySettings;
}

interface SectionRule {
  readonly title: string;
  /**
   * A function where the text depends on the shader, as with the history delay.
   */
  readonly aside: string | ((context: Context) => string);
  /**
   * Without this test a section depends on its entries alone. Undefined counts as hidden, so an
   * unset resource flag can be returned directly.
   */
  readonly isShown?: (context: Context) => boolean | undefined;
}

const framesBack = ({ history }: Context) => `${framesText(history)} back`;

/** In the order shown. */
const apiReferenceSections: Readonly<Record<ApiSectionId, SectionRule>> = {
  base: { title: 'Always there', aside: 'the base contract' },
  inputs: {
    title: 'Your inputs',
    aside: 'in the order you arranged them',
    // A connected file is enough to show the readers, even when neither resource flag is set.
    isShown: ({ resources, inputs }) => resources.img || resources.vid || inputs.length > 0,
  },
  sequences: {
    title: 'Sequence/video',
    aside: 'video Studio converted',
    isShown: ({ resources, inputs }) =>
      resources.vid || inputs.some(({ media }) => media === 'video'),
  },
  camera: {
    title: 'Raw camera',
    aside: 'before anything ran',
    isShown: ({ resources }) => resources.cam,
  },
  person: {
    title: 'Cut-outs',
    aside: 'segmentation',
    isShown: ({ resources }) => resources.person,
  },
  hair: { title: 'Hair', aside: 'segmentation', isShown: ({ resources }) => resources.hair },
  depth: { title: 'Depth', aside: 'face and head', isShown: ({ resources }) => resources.depth },
  face: { title: 'Face', aside: 'tracking', isShown: ({ resources }) => resources.face },
  hand: { title: 'Hands', aside: 'tracking', isShown: ({ resources }) => resources.hand },
  historyColour: {
    title: 'Delayed colour',
    aside: framesBack,
    isShown: ({ resources }) => resources.hist,
  },
  historyMask: {
    title: 'Delayed person cut-out',
    aside: framesBack,
    isShown: ({ resources }) => resources.histMask,
  },
  historyReady: {
    title: 'History readiness',
    aside: 'shared by both',
    // One readiness symbol serves both kinds of history, so either flag brings it in.
    isShown: ({ resources }) => resources.hist || resources.histMask,
  },
  feedback: {
    title: 'Feedback',
    aside: 'its own last frame',
    isShown: ({ resources }) => resources.fb,
  },
  helpers: { title: 'Helpers', aside: 'used by this starter' },
};

/**
 * Everything is derived afresh from the edited shader, including unsaved text. A mask takes its
 * version and its "not available" text from the face mask contract instead of the general one.
 */
export function buildApiReference(shader: EditedShader): ApiReferenceModel {
  const { entry } = shader;
  const { attach } = entry;
  const isMask = attach === 'mask';
  const header = headerToShow(shader);
  const context: Context = {
    attach,
    attachPoint: header.attachPoint,
    resources: shaderResources(shader),
    inputs: connectedFiles(shader),
    history: { delayFrames: historyDelay(shader.manifest) },
  };
  return {
    head: onOneLine(`${entry.asset.name} · ${SHADER_PLACEMENTS[attach].placeShort} · this runtime`),
    sections: [
      ...builtInSections(header, context),
      valuesSection(storedValues(shader), header, isMask),
      ...(context.resources.trig ? [reactionsSection(shader)] : []),
    ],
    unsupported: isMask ? faceMaskContract.notAvailable : unsupportedText(header),
    problems: includesHeader(shader) ? header.problems : [withoutHeader, ...header.problems],
    contractVersion: isMask ? faceMaskContract.version : contractVersionText(),
    attach,
    header,
    headerFileName: headerFileName(attach),
  };
}

export const headerFileName = (attach: ShaderPlacement) =>
  attach === 'mask' ? 'kelvra_mask.glsl' : 'kelvra_generated.glsl';

/**
 * The const assertion keeps severity as the literal "warning", which the type of problems
 * requires. This notice is placed ahead of the header's own problems.
 */
const withoutHeader = {
  severity: 'warning',
  message:
    'This file has no #include line for the generated header, so Studio leaves it as it is: it can call only what it declares itself.',
} as const;

/** With the helpers of the shader's starter: one is declared as soon as the shader calls it. */
function headerToShow(shader: EditedShader): GeneratedHeader {
  const { text, entry } = shader;
  // An unmatched text leaves starter undefined, and the helper names then come from the text
  // without a starter's list.
  const starter = findStarterShader(matchStarterId(text, entry.attach));
  const helpers = [...helperNamesFor(text, starter?.helpersUsed)];
  // The later property wins, so this helper list replaces the one in the shipped request while the
  // rest of that request stays as it is.
  return generateShaderHeader({ ...shippedHeaderRequest(shader), helpers });
}

function builtInSections(header: GeneratedHeader, context: Context): ApiSection[] {
  const listed = listBuiltIns(header, context);
  // Object.entries keeps the insertion order of these keys, so moving a rule in the table moves
  // its section on screen.
  return Object.entries(apiReferenceSections).flatMap(([id, { title, aside, isShown }]) => {
    // The rule outranks the header: a symbol that is declared but whose section is hidden does not
    // appear.
    if (isShown && !isShown(context)) return [];
    const entries = listed
      .filter(({ section }) => section === id)
      .sort((a, b) => a.order - b.order)
      .map(({ entry }) => entry);
    // A built-in section without entries vanishes altogether, whereas the values section stays and
    // shows its emptyNote.
    if (entries.length === 0) return [];
    return [{ id, title, aside: typeof aside === 'string' ? aside : aside(context), entries }];
  });
}

interface Listed {
  readonly section: ApiSectionId;
  /**
   * Position within the section, lowest first. Equal numbers keep the order in which they were
   * listed, since the sort is stable.
   */
  readonly order: number;
  readonly entry: ApiEntry;
}

function listBuiltIns(header: GeneratedHeader, context: Context): Listed[] {
  const { attachPoint } = context;
  const bound = attachPointSymbols(attachPoint);
  const advertised = advertisedSymbolsAt(attachPoint);
  const gaps = parityGapUniformsAt(attachPoint);
  // One bound but unadvertised uniform is enough to drop a symbol. If it is backed by a and b, and
  // only a is advertised while both are bound, b rules it out.
  const isUnreliable = ({ backedBy }: HeaderSymbol) =>
    backedBy.some((name) => bound.includes(name) && !advertised.includes(name));
  // Here all the backing uniforms must be gaps. The length test matters because every() is true
  // for an empty list, which would badge symbols that no uniform backs.
  const isNewer = ({ backedBy }: HeaderSymbol) =>
    backedBy.length > 0 && backedBy.every((name) => gaps.includes(name));

  const declared = header.symbols.flatMap((symbol) => {
    // Helpers branch off first, so the uniform checks below do not apply to them.
    if (symbol.kind === 'helper') return listHelper(symbol.symbol);
    // Values are left to valuesSection, which knows their ids, descriptions and origin; listing
    // them here would show them twice.
    if (symbol.kind === 'value' || symbol.kind === 'output' || isUnreliable(symbol)) return [];
    return listBuiltIn(symbol.symbol, isNewer(symbol), context);
  });
  // Omitted symbols are listed with the badge when the contract lacks them or, outside the face
  // mask, when this attach point does. Other reasons, such as "not-requested", add nothing here.
  const newer = header.omitted
    .filter(
      ({ reason }) =>
        reason === 'not-in-contract' ||
        (reason === 'not-at-this-attach-point' && attachPoint !== 'face_mask'),
    )
    .flatMap(({ symbol }) => listBuiltIn(symbol, true, context));
  return [...declared, ...newer];
}

function listBuiltIn(name: string, isNewer: boolean, context: Context): Listed[] {
  const known = AuthorApiReference.get(name);
  // A symbol that the author reference does not describe is skipped without notice, so a new
  // built-in needs an entry there to be seen.
  if (!known) return [];
  const { section, order, signature, note } = known;
  const entry: ApiEntry = {
    id: name,
    signature,
    note: noteInContext(name, context) || note,
    ...(isNewer && { badge: 'Newer SDK' }),
  };
  return [{ section, order, entry }];
}

function listHelper(name: string): Listed[] {
  const helper = helperByName(name);
  if (!helper) return [];
  const { signature, summary } = helper;
  // Puts noise at the head of the helpers; the others tie at 1 and stay in header order.
  const order = name === 'noise' ? 0 : 1;
  return [{ section: 'helpers', order, entry: { id: name, signature, note: summary } }];
}

/** Built-ins that the runtime's own catalogue explains best. */
const symbolContractUniform: ReadonlyMap<string, string> = new Map([
  ['facePoint3D', 'u_landmarks3D'],
  ['faceCentre', 'u_faceCenter'],
  ['iViewport', 'iViewport'],
]);

/**
 * Returns a note that depends on this shader, or an empty string, on which listBuiltIn falls back
 * to the fixed note. With a delay of 3 frames, historyDelay ends in "Currently 3."
 */
function noteInContext(name: string, { attach, attachPoint, history }: Context): string {
  const uniform = symbolContractUniform.get(name);
  if (uniform) return uniformMeaningAt(uniform, attachPoint);
  const frames = framesText(history);
  switch (name) {
    case 'sampleScene':
      return `The main input for this attach point — ${withSmallFirst(SHADER_PLACEMENTS[attach].primary)}.`;
    case 'sampleHistory':
      return `The colour frame from ${frames} back, at the delay set on this pass.`;
    case 'historyReady':
      return `False for the first ${frames}, while the ring buffer fills. Until then both readers return the current frame — deterministic, never uninitialised memory.`;
    case 'historyDelay':
      return `The delay this pass was serialized with, in frames, so a shader can scale its own falloff. Currently ${history.delayFrames}.`;
    default:
      return '';
  }
}

const withSmallFirst = (text: string) => text.charAt(0).toLowerCase() + text.slice(1);

function valuesSection(
  values: readonly StoredValue[],
  header: GeneratedHeader,
  isMask: boolean,
): ApiSection {
  // Compared by symbol, since that is the name the shader text uses. A value absent from this set
  // is still listed, with advice to declare its uniform by hand.
  const declared = new Set(header.symbols.map(({ symbol }) => symbol));
  return {
    id: 'values',
    title: isMask ? 'Its values' : 'Your values',
    aside: values.length > 0 ? pluralize(values.length, 'value') : 'none declared',
    entries: values.map((value) => ({
      id: value.id,
      signature: `${value.glslType} ${value.symbol}`,
      note: declared.has(value.symbol)
        ? valueDescription(value)
        : `${valueDescription(value)} The header does not declare it: declare the uniform in this file.`,
      tag: value.origin === 'added' ? 'you added it' : 'from the starter',
      ...(isMask && { badge: 'Contract v2' }),
    })),
    emptyNote:
      'This shader declares no values, so the header adds none. Add one and it appears here.',
  };
}

/** Reactions write into floats of the pass, under the names that its triggers give. */
function reactionsSection({ entry }: EditedShader): ApiSection {
  // The set merges triggers that drive the same uniform: two on one name give one entry. Empty
  // names are filtered out below.
  const driven = new Set(asList(entry.pass?.triggers).map((it) => stringOr(asObject(it).uniform)));
  return {
    id: 'reactions',
    title: 'Reaction-driven',
    aside: 'configured on this pass',
    entries: [...driven].filter(Boolean).map((name) => ({
      id: name,
      signature: `float ${name}`,
      note: 'Driven by a reaction, eased by the runtime. Listed in Reactions.',
    })),
  };
}

function unsupportedText({ omitted }: GeneratedHeader): string {
  // Symbols outside the contract can appear both here, with the reason, and above under the Newer
  // SDK badge. Those marked "never-emit" are named here alone.
  const missing = omitted
    .filter(({ reason }) => reason === 'never-emit' || reason === 'not-in-contract')
    .map(({ symbol, detail }) => `${symbol}() — ${detail}`);
  const general =
    'Anything not listed above, and anything marked Newer SDK until the target runtime is selected. The export check confirms each platform before you ship.';
  return missing.length > 0 ? `${general} Not in this runtime: ${missing.join(' ')}` : general;
}

/** The reference as comments of a shader. */
export function apiReferenceComment(model: ApiReferenceModel): string {
  const lines = [
    model.head,
    `Studio-generated author API for the selected runtime. Contract ${model.contractVersion}.`,
    '',
    ...model.sections.flatMap(sectionLines),
    'NOT AVAILABLE HERE',
    `  ${model.unsupported}`,
  ];
  const { macros } = model.header;
  // The preprocessor replaces a macro's name wherever it occurs, so a local variable of that name
  // would be rewritten before compiling.
  if (macros.length > 0) {
    lines.push('', `Do not declare a local called: ${macros.join(', ')}`);
  }
  // Each string must stay on one line, because text after a line break would fall outside the
  // comment and be read as GLSL. Empty strings become a bare "//".
  return lines.map((line) => (line ? `// ${onOneLine(line)}` : '//')).join('\n');
}

function sectionLines({ title, aside, entries, emptyNote }: ApiSection): string[] {
  const heading = title.toUpperCase();
  // A section ends with an empty string, which separates it from the next. Hair, for example,
  // starts with "HAIR — segmentation", followed by indented signatures and more deeply indented
  // notes.
  return [
    aside ? `${heading} — ${aside}` : heading,
    ...(entries.length === 0 && emptyNote ? [`  ${emptyNote}`] : []),
    ...entries.flatMap(({ signature, badge, note }) => [
      `  ${signature}${badge ? `  [${badge}]` : ''}`,
      ...(note ? [`    ${note}`] : []),
    ]),
    '',
  ];
}
