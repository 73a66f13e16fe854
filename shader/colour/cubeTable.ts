/**
 * Parses the text of a ".cube" colour table into a checked value, or returns a sentence that tells
 * the user why it can't be used. Each line is blank, a comment, a keyword or a colour row:
 * keywords go through a map of readers that fill a shared draft, and rows are collected in one
 * flat list. Only after the last line are the draft and the row count checked against each other,
 * so keywords may stand anywhere in the file.
 */
type Triple = readonly [number, number, number];

/** A colour table as its ".cube" file states it. */
export interface CubeTable {
  readonly kind: '3D' | '1D';
  /** Points per axis of a 3D table, entries of a 1D table. */
  readonly size: number;
  readonly title: string;
  /** The input value of the first and the last point, per channel. */
  readonly domainMin: Triple;
  readonly domainMax: Triple;
  /** Red, green and blue of each row in turn; in a 3D table red varies fastest. */
  readonly values: readonly number[];
  /** A keyword was not in upper case, which some readers refuse. */
  readonly mixedCase: boolean;
}

/**
 * What the keywords have stated so far. The sizes stay undefined until their line is read, which
 * is how the final check tells 3D, 1D, both and neither apart.
 */
interface Draft {
  title: string;
  size3D?: number;
  size1D?: number;
  domainMin: Triple;
  domainMax: Triple;
}

/** Takes a keyword's line into the draft, or says why it can't. */
type KeywordReader = (draft: Draft, line: KeywordLine) => string | undefined;

interface KeywordLine {
  readonly text: string;
  readonly tokens: readonly string[];
  readonly keyword: string;
  readonly number: number;
}

/**
 * Stricter than `Number`, which would read "0x10" as 16; "1.", ".5" and "1e-3" all pass.
 */
const decimal = String.raw`[+-]?(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?`;
const decimalToken = new RegExp(`^${decimal}$`);
/**
 * Text after the third number is accepted if a space comes before it, as in "0 0 0 # black".
 */
const colourRow = new RegExp(String.raw`^(${decimal})\s+(${decimal})\s+(${decimal})(?:\s|$)`);

/**
 * Reads `count` numbers after the keyword and ignores what follows them. The result is null if one
 * is missing, malformed or too large for a double, such as "1e999".
 */
function leadingNumbers(tokens: readonly string[], count: number): number[] | null {
  const numbers = tokens
    .slice(1, count + 1)
    .map((token) => (decimalToken.test(token) ? Number(token) : Number.NaN));
  return numbers.length === count && numbers.every(Number.isFinite) ? numbers : null;
}

const readSize =
  (member: 'size3D' | 'size1D'): KeywordReader =>
  (draft, { tokens, keyword }) => {
    const size = leadingNumbers(tokens, 1)?.[0];
    // "2.0" passes, as its value is a whole number. The lower bound of 2 also keeps the later
    // division by `size - 1` from being one by zero.
    if (size === undefined || !Number.isInteger(size) || size < 2 || size > 4096) {
      return `${keyword} ${tokens[1] ?? ''} is not a usable table size.`;
    }
    // A repeated size line overwrites the earlier one, so the last one counts.
    draft[member] = size;
  };

const readBound =
  (member: 'domainMin' | 'domainMax'): KeywordReader =>
  (draft, { tokens, keyword, number }) => {
    const bound = leadingNumbers(tokens, 3);
    if (!bound) return `${keyword} needs three numbers (line ${number}).`;
    draft[member] = bound as unknown as Triple;
  };

const readRange: KeywordReader = (draft, { tokens, keyword, number }) => {
  const range = leadingNumbers(tokens, 2);
  if (!range) return `${keyword} needs two numbers (line ${number}).`;
  const [low, high] = range as [number, number];
  draft.domainMin = [low, low, low];
  draft.domainMax = [high, high, high];
};

const readTitle: KeywordReader = (draft, { text }) => {
  // Only the outermost quotes go; quotes inside the title are kept.
  draft.title = text.slice('TITLE'.length).trim().replace(/^"/, '').replace(/"$/, '');
  return undefined;
};

const keywordReaders = new Map<string, KeywordReader>([
  ['TITLE', readTitle],
  ['LUT_3D_SIZE', readSize('size3D')],
  ['LUT_1D_SIZE', readSize('size1D')],
  ['DOMAIN_MIN', readBound('domainMin')],
  ['DOMAIN_MAX', readBound('domainMax')],
  ['LUT_3D_INPUT_RANGE', readRange],
  ['LUT_1D_INPUT_RANGE', readRange],
]);

/** Reads the text of a ".cube" file; a text in place of a table says why it can't be used. */
export function parseCubeTable(text: string): CubeTable | string {
  const draft: Draft = { title: '', domainMin: [0, 0, 0], domainMax: [1, 1, 1] };
  const values: number[] = [];
  let mixedCase = false;

  // "\r\n" comes first in the pattern so that it counts as one break, which keeps the reported
  // line numbers right.
  for (const [index, rawLine] of text.split(/\r\n|\n|\r/).entries()) {
    const line = rawLine.trim();
    if (line === '' || line.startsWith('#')) continue;
    // A number can't start with a letter or underscore. A row such as "nan 0 0" is therefore taken
    // for an unknown keyword, and the row count later comes out short.
    if (/^[A-Za-z_]/.test(line)) {
      const tokens = line.split(/\s+/);
      const keyword = tokens[0]!.toUpperCase();
      mixedCase ||= keyword !== tokens[0];
      const read = keywordReaders.get(keyword);
      // A keyword without a reader is skipped, so vendor extensions don't make a table unusable.
      const refusal = read?.(draft, { text: line, tokens, keyword, number: index + 1 });
      if (refusal) return refusal;
      continue;
    }
    const row = colourRow.exec(line);
    // A line that doesn't match gives `Number(undefined)`, which is NaN, so the one check below
    // catches both bad syntax and overflow.
    const red = Number(row?.[1]);
    const green = Number(row?.[2]);
    const blue = Number(row?.[3]);
    if (!Number.isFinite(red) || !Number.isFinite(green) || !Number.isFinite(blue)) {
      return `Line ${index + 1} is not three numbers: "${line.slice(0, 40)}".`;
    }
    values.push(red, green, blue);
  }
  return checkTable(draft, values, mixedCase);
}

function checkTable(draft: Draft, values: number[], mixedCase: boolean): CubeTable | string {
  const { title, size3D, size1D, domainMin, domainMax } = draft;
  if (size3D && size1D) {
    return 'This .cube pairs a 1D shaper with a 3D table, which Kelvra cannot apply. Export it as a plain 3D LUT.';
  }
  const size = size3D ?? size1D;
  if (!size) {
    return 'There is no LUT_3D_SIZE line, so this is not a colour table Kelvra can read.';
  }
  const kind = size3D ? '3D' : '1D';
  const table: CubeTable = { kind, size, title, domainMin, domainMax, values, mixedCase };
  // A 3D table has a row for each combination of the three axes, so 33 points need 35937 rows; a
  // 1D table needs one row per entry.
  const rowsNeeded = size3D ? size ** 3 : size;
  const rowsFound = values.length / 3;
  if (rowsFound !== rowsNeeded) {
    return `A ${sizeWords(table)} table needs ${rowsNeeded} colour rows, but the file has ${rowsFound}. It may be cut short or damaged.`;
  }
  if (domainMax.some((high, channel) => high <= domainMin[channel]!)) {
    return 'DOMAIN_MAX must be larger than DOMAIN_MIN on every channel.';
  }
  return table;
}

/** "33-point 3D" or "1024-entry 1D". */
export function sizeWords({ kind, size }: CubeTable): string {
  return kind === '3D' ? `${size}-point 3D` : `${size}-entry 1D`;
}

export function hasUnitDomain({ domainMin, domainMax }: CubeTable): boolean {
  return domainMin.every((low) => low === 0) && domainMax.every((high) => high === 1);
}
