/**
 * Checks the text of a background shader by plain searches and gives back messages in two lists,
 * errors and warnings. Each rule is a pair of a condition and its message, and the messages whose
 * condition holds are kept in the order of the rules. The source is trimmed first, and an empty
 * one yields no messages at all. The starter shader below has what the rules look for and uses
 * none of the rewritten texts.
 */
export interface BackgroundShaderLint {
  readonly errors: readonly string[];
  readonly warnings: readonly string[];
}

/** The runtime replaces these wherever they stand, also within longer names. */
const rewrittenTexts = [
  'uTime',
  'uResolution',
  'uTint',
  'uOpacity',
  'vUv',
  'texture2D(',
  'gl_FragColor',
  'varying ',
];

/**
 * Splitting gives one part more than there are separators: "a{b{c" splits into three parts, so the
 * count of "{" is 2.
 */
const countOf = (text: string, character: string) => text.split(character).length - 1;

/** What a custom background shader lacks, found without a compiler. */
export function lintBackgroundShader(source: string): BackgroundShaderLint {
  const text = source.trim();
  if (text === '') return { errors: [], warnings: [] };
  // Compares totals over the whole text, comments included; order and nesting play no part.
  const isUnbalanced = (open: string, close: string) =>
    countOf(text, open) !== countOf(text, close);
  // In each pair, true means that the problem is there, which is why the searches for needed parts
  // are negated.
  const errors: readonly (readonly [isFound: boolean, message: string])[] = [
    [
      !text.includes('#version 300 es'),
      'Missing "#version 300 es" — it must be the very first line.',
    ],
    [!/void\s+main\s*\(/.test(text), 'Missing "void main()" entry point.'],
    [!/out\s+vec4\s+\w/.test(text), 'Missing an "out vec4 fragColor;" output declaration.'],
    [isUnbalanced('{', '}'), 'Unbalanced { } braces.'],
    [isUnbalanced('(', ')'), 'Unbalanced ( ) parentheses.'],
  ];
  // One rule per rewritten text comes first, then two for names that should occur. The search is
  // for substrings, so a uniform called "uTimer" is reported for "uTime".
  const warnings: readonly (readonly [isFound: boolean, message: string])[] = [
    ...rewrittenTexts.map(
      (rewritten) =>
        [
          text.includes(rewritten),
          `Contains "${rewritten}" — the SDK rewrites this substring and it can break the shader (→ crash). Use iTime / iResolution / texture() / fragColor instead.`,
        ] as const,
    ),
    [
      !text.includes('u_hasSegmentationMask'),
      'No "u_hasSegmentationMask" guard — before the mask is ready the whole frame may be replaced. Recommended: if (u_hasSegmentationMask == 0) { fragColor = texture(inputImageTexture, textureCoordinate); return; }',
    ],
    [
      !text.includes('inputImageTexture'),
      'Never samples "inputImageTexture" — the person/camera won\'t be shown.',
    ],
  ];
  // Serves both lists, as they have the same pair type.
  const found = (rules: typeof errors) =>
    rules.filter(([isFound]) => isFound).map(([, message]) => message);
  return { errors: found(errors), warnings: found(warnings) };
}

/** A working background to begin with. */
export const starterBackgroundShader = `#version 300 es
precision highp float;

uniform sampler2D inputImageTexture;   // the camera picture
uniform sampler2D segmentationMask;    // red: 1 on the person, 0 behind
uniform int u_hasSegmentationMask;     // 0 until the first mask is there
uniform float iTime;                   // seconds since the start
uniform vec2 iResolution;              // size of the frame in pixels

in vec2 textureCoordinate;             // place in the frame, 0 to 1
out vec4 fragColor;                    // the colour of this pixel

void main() {
  vec4 camera = texture(inputImageTexture, textureCoordinate);
  if (u_hasSegmentationMask == 0) {
    fragColor = camera;
    return;
  }
  float person = texture(segmentationMask, textureCoordinate).r;
  vec3 background = 0.5 + 0.5 * cos(iTime + textureCoordinate.xyx * 3.0 + vec3(0.0, 2.0, 4.0));
  fragColor = vec4(mix(background, camera.rgb, smoothstep(0.3, 0.7, person)), 1.0);
}
`;
