/*
 * Holds the rules for a value being added to a shader pass, from the form to the stored record.
 * The form is never mutated: withKind returns a new one, validateNewValue judges it and
 * valueFromForm converts it. The conversion does not check anything itself, so validation has to
 * come first. The editor, the checks and the conversion share startOf, hasRange and isHexColour,
 * which keeps what is shown in line with what is stored.
 */
import { headerSymbolFromName } from '../contract/symbolFromName';
import { newId } from '../draft/newId';
import type { ShaderValue, ShaderValueContent, ShaderValueKind } from '../draft/shaderDraft';
import { newValueContent, rangeDefaultsForKind } from '../draft/valueKinds';
import { isGlslIdentifier } from '../header/glslText';

/** What the author has filled in so far. The range outlives a change to a kind without one. */
export interface NewValueForm {
  /**
   * Kept as typed, spaces included; trimming happens when the form is checked and when the value
   * is built.
   */
  readonly name: string;
  readonly kind: ShaderValueKind;
  readonly value: ShaderValueContent['default'];
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly appPublic: boolean;
  readonly reactionDrivable: boolean;
}

export const emptyValueForm: NewValueForm = {
  name: '',
  kind: 'float',
  value: 0.5,
  min: 0,
  max: 1,
  step: 0.01,
  appPublic: true,
  reactionDrivable: false,
};

export type NewValueCheck =
  | { readonly ok: true }
  | {
      readonly ok: false;
      readonly field: 'name' | 'range' | 'step' | 'value';
      readonly message: string;
      readonly note: string;
    };

/**
 * A refusal before the ok flag is added, so the single checks can return undefined for a pass and
 * be chained.
 */
type Refusal = Omit<Extract<NewValueCheck, { ok: false }>, 'ok'>;

/**
 * Anchored at both ends and without a global flag, so repeated tests keep no position between
 * calls. Short forms such as '#fff' do not match.
 */
const hexColourPattern = /^#[\da-f]{6}$/i;

export const isHexColour = (text: unknown) => hexColourPattern.test(String(text));
export const hexColourHint = 'Six hex digits, like #4CC2FF.';

/**
 * Also narrows the type. A further kind with a range has to be added both to the test and to the
 * predicate.
 */
export function hasRange(kind: ShaderValueKind): kind is 'float' | 'int' {
  return kind === 'float' || kind === 'int';
}

/** What the value starts at: a number stays inside its range, which may have changed after it. */
export function startOf({ kind, value, min, max }: NewValueForm): NewValueForm['value'] {
  // The upper limit is never below min, so a reversed range gives min: with min 5, max 2 and value
  // 0.5, the inner step gives 5 and the outer keeps 5. For 2 to 8 the same 0.5 becomes 2.
  return hasRange(kind) ? Math.min(Math.max(Number(value), min), Math.max(min, max)) : value;
}

/**
 * Replaces the value, as the old one may not fit the new kind. The range defaults are spread last
 * so that they win over the form's own numbers; for an int they are 0 to 10 in steps of 1.
 */
export function withKind(form: NewValueForm, kind: ShaderValueKind): NewValueForm {
  return {
    ...form,
    kind,
    value: newValueContent(kind).default,
    ...rangeDefaultsForKind(kind),
  };
}

export function validateNewValue(
  form: NewValueForm,
  existing: readonly Pick<ShaderValue, 'name' | 'symbol'>[],
  reserved: ReadonlySet<string>,
): NewValueCheck {
  // The first refusal wins, so a form with several mistakes reports one at a time. The image check
  // leads because it applies whatever the name is.
  const refusal =
    refuseImage(form) ??
    refuseName(form.name.trim(), existing, reserved) ??
    refuseRange(form) ??
    refuseColour(form);
  return refusal ? { ok: false, ...refusal } : { ok: true };
}

/** No name would help: an image is no uniform, and nothing of it would be stored. */
function refuseImage({ kind }: NewValueForm): Refusal | undefined {
  if (kind !== 'texture') return undefined;
  return {
    field: 'value',
    message: 'Images come in through the inputs list.',
    note: 'Close this and add the image to the shader’s inputs.',
  };
}

function refuseName(
  name: string,
  existing: readonly Pick<ShaderValue, 'name' | 'symbol'>[],
  reserved: ReadonlySet<string>,
): Refusal | undefined {
  const refuse = (message: string, note: string): Refusal => ({ field: 'name', message, note });
  if (!name) return refuse('Give it a name.', 'The name is what appears on the layer.');
  // The checks below compare the derived symbol, not just the typed name, because the symbol is
  // what ends up in GLSL.
  const symbol = headerSymbolFromName(name);
  if (!isGlslIdentifier(symbol)) {
    return refuse(
      'That name cannot become a GLSL symbol.',
      'Letters, digits and spaces only, and it cannot start with a digit.',
    );
  }
  // Symbols are compared exactly, names without regard to case. The name test is needed too, since
  // an existing value can have a symbol that its name would not produce.
  const twin = existing.find(
    (value) => value.symbol === symbol || value.name.trim().toLowerCase() === name.toLowerCase(),
  );
  if (twin) {
    return refuse(
      `This pass already has a ${twin.name}. Pick another name.`,
      'Pick a name nothing else on this pass uses.',
    );
  }
  if (reserved.has(symbol)) {
    return refuse(
      `‘${symbol}’ is a name the runtime binds itself. Pick another.`,
      'The SDK sets that uniform every frame, so whatever you put in it would be overwritten.',
    );
  }
  return undefined;
}

function refuseRange({ kind, min, max, step }: NewValueForm): Refusal | undefined {
  if (!hasRange(kind)) return undefined;
  // Written as a negation so that NaN is refused along with equal or reversed bounds; 'max <= min'
  // would let NaN through. The step test below works the same way.
  if (!(max > min)) {
    return {
      field: 'range',
      message: 'The range has to go up.',
      note: 'Set a maximum above the minimum.',
    };
  }
  if (!(step > 0)) {
    return {
      field: 'step',
      message: 'The step has to be more than zero.',
      note: 'A zero step cannot move.',
    };
  }
  return undefined;
}

function refuseColour({ kind, value }: NewValueForm): Refusal | undefined {
  if (kind !== 'colour' || isHexColour(value)) return undefined;
  return { field: 'value', message: hexColourHint, note: 'Any other text would become black.' };
}

export function valueFromForm(form: NewValueForm): ShaderValue {
  const { name, kind, min, max, step, appPublic, reactionDrivable } = form;
  // Spreading false adds no keys, so a kind without a range is stored without min, max and step.
  // The pairing of kind and default is not proved to the compiler, hence the cast further down.
  const content = { kind, default: startOf(form), ...(hasRange(kind) && { min, max, step }) };
  return {
    id: newId('val'),
    name: name.trim(),
    symbol: headerSymbolFromName(name),
    appPublic,
    reactionDrivable,
    origin: 'added',
    ...(content as ShaderValueContent),
  };
}
