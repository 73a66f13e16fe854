/*
 * Shapes a declaration to fit its type and its home. It works on a shallow copy that the helpers
 * change in place: first a type change is settled, then the rules of the home apply. The legacy
 * home gets a property and a range but no default, while the metadata home gets a start value that
 * suits the type and no layer binding. Members that no rule mentions are kept.
 */
import { finiteOr, stringOr } from '../../base/json';
import { humanizeId } from '../stack/humanizeId';
import type { ParameterDeclaration, ParameterHome } from './parameterDeclaration';
import { defaultForParameterType, legacyPropertyOf } from './parameterTypes';

type Draft = { -readonly [Member in keyof ParameterDeclaration]: ParameterDeclaration[Member] };

/** What the engine accepts for the declaration's type in its home. */
export function normaliseParameter(
  declaration: ParameterDeclaration,
  home: ParameterHome,
  previous?: ParameterDeclaration,
): ParameterDeclaration {
  const draft: Draft = { ...declaration };
  // Only a new declaration gets a name made for it; on an update an emptied one stays empty.
  if (!previous && !draft.displayName) draft.displayName = humanizeId(draft.name);
  const changesType = previous !== undefined && previous.type !== draft.type;
  if (changesType) {
    // The old value isn't converted: a float of 0.5 turned into a bool starts at false, not true.
    // A default sent along with the new type is replaced too.
    draft.default = defaultForParameterType(draft.type);
    if (draft.type !== 'float' && draft.type !== 'int') dropRange(draft);
  }
  if (home === 'legacy') {
    // A property of the old type would bind to nothing.
    if (changesType && draft.property === previous.property) delete draft.property;
    normaliseLegacy(draft);
  } else {
    delete draft.layerId;
    delete draft.property;
    normaliseValue(draft);
  }
  if (draft.default === undefined) delete draft.default;
  return draft;
}

function normaliseLegacy(draft: Draft): void {
  delete draft.step;
  delete draft.default;
  const property = draft.property ?? legacyPropertyOf(draft.type);
  if (property !== undefined) draft.property = property;
  // One missing bound resets both, whatever the type, so a colour also ends up with 0 to 1.
  if (typeof draft.min !== 'number' || typeof draft.max !== 'number') {
    draft.min = 0;
    draft.max = 1;
  }
}

/** Start values of the types that have no range. */
const readStart: Readonly<Record<string, (value: unknown) => unknown>> = {
  bool: Boolean,
  string: (value) => stringOr(value),
  vec2: (value) => vector(value, 2, 0),
  vec3: (value) => vector(value, 3, 1),
  vec4: (value) => vector(value, 4, 1),
};

function normaliseValue(draft: Draft): void {
  // Types without a reader, unknown ones included, are treated as numbers.
  if (!Object.hasOwn(readStart, draft.type)) {
    normaliseNumber(draft);
    return;
  }
  draft.default = readStart[draft.type]!(draft.default);
  dropRange(draft);
}

function normaliseNumber(draft: Draft): void {
  const round = draft.type === 'int' ? Math.round : (value: number) => value;
  // Math.round takes halves upwards, so -2.5 becomes -2.
  const value = round(readNumber(draft.default, 0));
  const { min, max } = draft;
  if (Number.isFinite(min) && Number.isFinite(max)) {
    // For min 5, max 1 and default 9, the bounds swap to 1 and 5 and the default is clamped to 5.
    draft.min = round(Math.min(min!, max!));
    draft.max = round(Math.max(min!, max!));
    draft.default = Math.min(draft.max, Math.max(draft.min, value));
  } else {
    delete draft.min;
    delete draft.max;
    draft.default = value;
  }
  if (typeof draft.step === 'number' && !Number.isFinite(draft.step)) delete draft.step;
}

function vector(value: unknown, length: number, fallback: number): number[] {
  const channels = Array.isArray(value) ? value : [];
  // Surplus channels are cut and unreadable ones filled: [0.5, 'x'] as a vec4 gives [0.5, 1, 1,
  // 1].
  return Array.from({ length }, (_, place) => readNumber(channels[place], fallback));
}

/** Older files hold some numbers as text. */
function readNumber(value: unknown, fallback: number): number {
  // Number('') is 0, so blank text must not be converted, or it would hide the fallback.
  const isNumeral = typeof value === 'string' && value.trim() !== '';
  return finiteOr(isNumeral ? Number(value) : value, fallback);
}

function dropRange(draft: Draft): void {
  delete draft.min;
  delete draft.max;
  delete draft.step;
}
