/*
 * Checks the conversion of ".cube" files into a form the program can use: which files pass
 * untouched, which are rewritten and with what note, and which are refused with what reason. Most
 * cases feed in a short text, decode the result and compare its colour rows as numbers. The last
 * test covers the PNG atlas reader, which needs only hand-made header bytes.
 */
import { describe, expect, it } from 'vitest';
import { readCubeLutSize, readPngLutAtlas } from './lutSize';
import { normaliseCubeLut } from './normaliseCubeLut';

const bytes = (text: string) => new TextEncoder().encode(text);
const rows = (count: number, row = '0.5 0.25 1') => `${row}\n`.repeat(count);
/**
 * The eight corners of the cube with red varying fastest. Each row equals its own input, so a
 * changed order or colour shows at once.
 */
const identity2 = '0 0 0\n1 0 0\n0 1 0\n1 1 0\n0 0 1\n1 0 1\n0 1 1\n1 1 1\n';

/**
 * Throws the refusal's reason, so an unexpected refusal fails the test with the message itself.
 */
function accepted(text: string | Uint8Array) {
  const result = normaliseCubeLut(typeof text === 'string' ? bytes(text) : text);
  if (!result.ok) throw new Error(result.reason);
  return { ...result, text: new TextDecoder().decode(result.data) };
}

/**
 * Drops the three header lines of a rewritten file and the empty piece after its last line break.
 * It doesn't fit a text whose header has another length.
 */
const colourRows = (text: string) =>
  text
    .split('\n')
    .slice(3, -1)
    .map((row) => row.split(' ').map(Number));

describe('normaliseCubeLut', () => {
  it('keeps a plain 3D table as it is', () => {
    const data = bytes(`TITLE "Dusk"\nLUT_3D_SIZE 33\nLUT_IN_VIDEO 1\n${rows(33 ** 3)}`);
    // The same array goes in twice, and `toBe` demands that very object back both times, not an
    // equal copy.
    for (const result of [accepted(data), accepted(data)]) {
      expect(result.data).toBe(data);
      expect(result.size).toBe(33);
      expect(result.note).toBeUndefined();
    }
  });

  const standardLayout = 'Converted: rewritten in the standard .cube layout.';
  // Several of these would mislead the quick size reader: "2.0" and a trailing comment don't match
  // its pattern, a repeated size gives it the first value, and 9000 spaces or two-byte letters
  // push the size line beyond the 8192 bytes it reads.
  it.each([
    ['lower-case keywords', `lut_3d_size 2\n${identity2}`, standardLayout],
    ['CR-only lines', `LUT_3D_SIZE 2\n${identity2}`.replaceAll('\n', '\r'), standardLayout],
    ['a fraction in the size', `LUT_3D_SIZE 2.0\n${identity2}`, standardLayout],
    ['a comment after the size', `LUT_3D_SIZE 2 # points\n${identity2}`, standardLayout],
    [
      'a size past the probed head',
      `#${' '.repeat(9000)}\nLUT_3D_SIZE 2\n${identity2}`,
      standardLayout,
    ],
    ['a size that is stated twice', `LUT_3D_SIZE 3\nLUT_3D_SIZE 2\n${identity2}`, standardLayout],
    ['a very long title', `TITLE ${'é'.repeat(9000)}\nLUT_3D_SIZE 2\n${identity2}`, standardLayout],
    [
      'a byte-order mark',
      `\uFEFFlut_3d_size 2\n${identity2}`,
      'Converted: a byte-order mark removed.',
    ],
  ])('rewrites %s without changing a colour, and accepts its own text', (_, text, note) => {
    const result = accepted(text);
    expect(result).toMatchObject({ size: 2, note });
    // Parsing to numbers first makes "0.000000" equal "0", and joining nested arrays puts commas
    // between the channels, hence the replaced spaces.
    expect(colourRows(result.text).join('\n')).toBe(identity2.trim().replaceAll(' ', ','));
    expect(readCubeLutSize(result.data)).toBe(2);
    // `slice` makes a new array, so the text must pass on its content; no note means that a second
    // conversion changes nothing.
    expect(accepted(result.data.slice()).note).toBeUndefined();
  });

  it('resamples a table above the limit', () => {
    // The outer quotes delimit the title, and the inner ones must come out as single quotes, so
    // that the rewritten title has one clear end.
    const result = accepted(`TITLE "A "b" c"\nLUT_3D_SIZE 65\n${rows(65 ** 3)}`);
    expect(result.note).toBe(
      'Converted: resampled from 65 to 64 points, the most Kelvra can represent.',
    );
    expect(result.text.split('\n').slice(0, 4)).toEqual([
      `TITLE "A 'b' c"`,
      '# Rewritten by Kelvra Studio from a 65-point 3D table.',
      'LUT_3D_SIZE 64',
      '0.500000 0.250000 1.000000',
    ]);
    expect(colourRows(result.text)).toHaveLength(64 ** 3);
  });

  it('bakes a 1D curve and its input range, each channel by its own column', () => {
    // Red rises, green falls and blue stays at 3, so swapped columns would show, as would a clamp
    // of the output to 1.
    const curve = Array.from({ length: 1024 }, (_, i) => `${i / 1023} ${1 - i / 1023} 3`);
    const result = accepted(`LUT_1D_SIZE 1024\nDOMAIN_MAX 2 2 2\n${curve.join('\n')}`);
    expect(result).toMatchObject({
      size: 64,
      note: 'Converted: baked from a 1D curve into a 64-point 3D table, its input range baked in.',
    });
    const points = colourRows(result.text);
    // Point 63 is full red with no green or blue. Its input of 1 is halfway through the 0 to 2
    // range, so red gives 0.5, while green at input 0 still gives 1.
    expect(points[63]).toEqual([0.5, 1, 3]);
    // One step in green is 64 rows, so this is full green with no red: the red curve gives 0 and
    // the green one 0.5.
    expect(points[63 * 64]).toEqual([0, 0.5, 3]);
  });

  // Reasons are compared word for word, since users read them. Line numbers count blank and
  // comment lines, and a missing size leaves two spaces in its message.
  it.each([
    ['', 'There is no LUT_3D_SIZE line, so this is not a colour table Kelvra can read.'],
    ['LUT_3D_SIZE 1', 'LUT_3D_SIZE 1 is not a usable table size.'],
    ['lut_3d_size 0x10', 'LUT_3D_SIZE 0x10 is not a usable table size.'],
    ['LUT_3D_SIZE', 'LUT_3D_SIZE  is not a usable table size.'],
    ['\n\nDOMAIN_MIN 0 0', 'DOMAIN_MIN needs three numbers (line 3).'],
    ['LUT_3D_INPUT_RANGE 0 1e999', 'LUT_3D_INPUT_RANGE needs two numbers (line 1).'],
    ['# a\n0 0 0\r\n 0.5 0.5 ', 'Line 3 is not three numbers: "0.5 0.5".'],
    [
      `LUT_3D_SIZE 33\n${rows(33 ** 3 - 1)}`,
      'A 33-point 3D table needs 35937 colour rows, but the file has 35936. It may be cut short or damaged.',
    ],
    [
      'LUT_1D_SIZE 2\nLUT_3D_SIZE 2',
      'This .cube pairs a 1D shaper with a 3D table, which Kelvra cannot apply. Export it as a plain 3D LUT.',
    ],
    [
      `LUT_3D_SIZE 2\nDOMAIN_MAX 1 0 1\n${identity2}`,
      'DOMAIN_MAX must be larger than DOMAIN_MIN on every channel.',
    ],
  ])('refuses %j', (text, reason) => {
    expect(normaliseCubeLut(bytes(text))).toEqual({ ok: false, reason });
  });
});

it('reads the layout of a PNG atlas from its header', () => {
  const png = (width: number, height: number) => {
    // The picture starts 8 bytes into its buffer, so a reader that ignored the view's `byteOffset`
    // would fail. Width and height, at 16 and 20 in a PNG, are therefore written at 24 and 28.
    const file = new Uint8Array(40);
    file.set([137, 80, 78, 71, 13, 10, 26, 10], 8);
    new DataView(file.buffer).setUint32(24, width);
    new DataView(file.buffer).setUint32(28, height);
    return file.subarray(8);
  };
  expect(readPngLutAtlas(png(264, 264))).toEqual({ lutSize: 33, atlasSize: 264 });
  // In turn: 65 points exceed the limit of 64, the picture isn't square, 12 / 8 isn't whole, and a
  // single point is too few.
  for (const [width, height] of [
    [520, 520],
    [512, 256],
    [12, 12],
    [8, 8],
  ] as const) {
    expect(readPngLutAtlas(png(width, height))).toBeNull();
  }
  // 23 bytes end one short of the height field, so the header can't be read in full.
  expect(readPngLutAtlas(png(264, 264).subarray(0, 23))).toBeNull();
});
