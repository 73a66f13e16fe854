/*
 * Checks parameter renaming against one shared manifest and three files that hold the name `x`
 * both where it means the parameter and where it does not. The same fixtures go first through the
 * index of uses and then through the rename plan, so what is found can be set beside what is
 * rewritten. Later tests add or swap a file, or bring their own manifest, to reach refusals,
 * struct members, computed script arguments and game text slots. The fixtures are shared and not
 * rebuilt between tests, so planning has to return new objects and leave its input alone.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { describeParameterUses, indexParameterUses } from './indexParameterUses';
import type { ScriptFile } from './parameterUse';
import { planParameterRename } from './renameParameter';
import { blankComments } from './sourceText';

/**
 * Two of these count as the variable `x`: the declaration and the bare argument. The comment, both
 * member accesses (with and without spaces round the dot) and the longer name `xx` must stay.
 */
const shader = 'uniform float x; // x\nvoid main() { f(uv.x, uv . x, x, xx); }';
/**
 * The first call is commented out. The `"--"` and `[[ -- ]]` strings must not be taken for
 * comments, or the calls after them would be missed.
 */
const script = `-- kelvra.render.setFloat("x", 0)
print("--") kelvra.render.setFloat( "x", 1)
kelvra.render.setText('x', [[ -- ]]) kelvra.render.setBool("y", true)`;

/**
 * The shader text sits inline in three places, and a fourth copy comes from a file that the `glow`
 * pass names. The `null` pass stands for malformed input that has to come through unchanged.
 */
const filter = {
  metadata: {
    parameters: [
      { name: 'x', type: 'float', displayName: 'X' },
      { name: 'lonely', type: 'string' },
    ],
    hair: { mode: 'shader', fragmentShader: shader, uniforms: [{ name: 'x' }] },
    backgroundSegmentation: { mode: 'custom', customShader: shader },
  },
  layers: [{ id: 'hud', type: 'text', text: '$PARAM( x ) and $PARAM(xx)' }],
  chain: {
    passes: [
      { id: 'hair', shader, uniforms: [{ name: 'x' }], triggers: [{ uniform: 'x' }] },
      { id: 'glow', shaderFile: 'shaders/glow.frag' },
      null,
    ],
  },
} as unknown as FilterManifest;

/**
 * The last script mentions "x" in a plain `print`, which is no parameter use, so no rename may
 * touch it.
 */
const files: ScriptFile[] = [
  { id: '1', path: 'scripts/main.lua', text: script },
  { id: '2', path: 'shaders/glow.frag', text: shader },
  { id: '3', path: 'scripts/other.lua', text: 'print("x")' },
];

test('every place that uses a name is found', () => {
  const index = indexParameterUses(filter, files);
  expect(describeParameterUses(index, 'x')).toBe('Hud text · hair shader · main.lua · glow.frag');
  expect(index.uses.get('x')?.flatMap(({ line }) => line ?? [])).toEqual([2, 3]);
  expect(index.unused.map(({ decl }) => decl.name)).toEqual(['lonely']);
  expect(index.unbound).toEqual([]);
  // `xx` comes from the layer text and `y` from `setBool`; neither has a declaration.
  expect(index.undeclared.map(({ name }) => name)).toEqual(['xx', 'y']);
  expect(index.collisions).toEqual([{ name: 'x', passId: 'hair' }]);
});

test('a rename reaches every place and nothing else', () => {
  const { ok, commit } = planParameterRename(filter, files, 'x', 'amount');
  const renamed = 'uniform float amount; // x\nvoid main() { f(uv.x, uv . x, amount, xx); }';
  expect(ok).toBe(true);
  // The title changes as well, because "X" is just what the old name gives when humanized. The
  // spaces inside `$PARAM( x )` are not kept.
  expect(commit?.manifest).toEqual({
    metadata: {
      parameters: [
        { name: 'amount', type: 'float', displayName: 'Amount' },
        { name: 'lonely', type: 'string' },
      ],
      hair: { mode: 'shader', fragmentShader: renamed, uniforms: [{ name: 'amount' }] },
      backgroundSegmentation: { mode: 'custom', customShader: renamed },
    },
    layers: [{ id: 'hud', type: 'text', text: '$PARAM(amount) and $PARAM(xx)' }],
    chain: {
      passes: [
        {
          id: 'hair',
          shader: renamed,
          uniforms: [{ name: 'amount' }],
          triggers: [{ uniform: 'amount' }],
        },
        { id: 'glow', shaderFile: 'shaders/glow.frag' },
        null,
      ],
    },
  });
  // `other.lua` is missing here since a commit lists changed files alone.
  expect(commit?.files.map(({ id, text }) => [id, text])).toEqual([
    [
      '1',
      `-- kelvra.render.setFloat("x", 0)
print("--") kelvra.render.setFloat( "amount", 1)
kelvra.render.setText('amount', [[ -- ]]) kelvra.render.setBool("y", true)`,
    ],
    ['2', renamed],
  ]);
});

// The refusal lists must match completely and in order. Renaming `x` to itself gives a single
// message, because the checks for a taken name are skipped when both names are equal.
test.each<[string, string, string[]]>([
  ['x', 'x', ['That is the name it already has.']],
  ['nobody', 'free', ['Nothing here is called “nobody”.']],
  [
    'x',
    'xx',
    [
      '“xx” is already used by Hud text. Renaming onto it would point two things at one value.',
      'The shader on pass "hair" already has something called “xx”. Renaming onto it would merge two names inside the shader.',
      'glow.frag already has something called “xx”. Renaming onto it would merge two names inside the shader.',
    ],
  ],
  [
    'x',
    'lonely',
    ['“lonely” is already declared. Two declarations of one name race for one binding.'],
  ],
])('renaming %s to %s is refused', (from, to, refusals) => {
  expect(planParameterRename(filter, files, from, to)).toMatchObject({ ok: false, refusals });
});

test.each(['strength', 'uv', 'int', 'sample'])("a parameter can't be called %s", (name) => {
  expect(planParameterRename(filter, files, 'x', name).refusals).toContain(
    `“${name}” already means something in every shader. Choose another name.`,
  );
});

// Struct bodies are blanked before the search and a name after a dot is skipped, so both the
// member and `s.x` survive.
test('a struct keeps its members when a parameter of their name is renamed', () => {
  const source = 'struct S { float x; } s; uniform float x; float f() { return s.x + x; }';
  const glow = [{ id: '2', path: 'shaders/glow.frag', text: source }];
  expect(planParameterRename(filter, glow, 'x', 'amount').commit?.files[0]?.text).toBe(
    'struct S { float x; } s; uniform float amount; float f() { return s.x + amount; }',
  );
});

// A computed argument, a joined string, an unclosed string and an empty call all leave the name
// unknown. The second column is the source quoted in the message, with `…` when there is none.
test.each([
  ['setFloat(lane(1), 2)', 'lane(1)'],
  ['setFloat("lane" .. i, 2)', '"lane" .. i'],
  ['setFloat("lane', '"lane'],
  ['setFloat()', '…'],
])('a script with %s blocks every rename', (call, argument) => {
  const dynamic = { id: '4', path: 'scripts/ai.lua', text: `\nkelvra.render.${call}` };
  const plan = planParameterRename(filter, [...files, dynamic], 'x', 'amount');
  expect(plan.commit).toBeUndefined();
  expect(plan.refusals).toEqual([
    `ai.lua:2 names the parameter with \`${argument}\` rather than a literal, so a rename cannot see which one it means. Renaming anything in this package would leave that call behind.`,
  ]);
});

// The `counterText` slot is unset and so writes `livesText` by default. After the rename the slot
// has to be written out, or the game would go on writing the old name.
test('a game keeps writing to the text it renames', () => {
  const game = {
    type: 'game',
    game: { ui: { scoreText: 'points' } },
    layers: [{ id: 'lives', type: 'text', text: '$PARAM(livesText)' }],
  } as FilterManifest;
  const renamed = planParameterRename(game, [], 'livesText', 'hearts').commit?.manifest;
  expect(renamed?.game?.ui).toEqual({ scoreText: 'points', counterText: 'hearts' });
});

// The `]]` inside the level-two comment does not close it, and the escaped quote keeps `--` within
// the string. Blanks replace characters one for one while the line break stays, so offsets still
// fit the source.
test('comments are blanked in place', () => {
  const lua = 'a --[==[ x\n]] ]==] b -- c\nd = "\\"--" --';
  expect(blankComments(lua, 'lua')).toBe('a         \n        b     \nd = "\\"--"   ');
});
