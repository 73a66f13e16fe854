/**
 * Sorts bone names into body bones and dangling ones by English word lists. Names are split into
 * lower-case words and numbers for the stricter tests, while the loosest test looks for a spring
 * word anywhere in the name. A body word counts only if no word of the name starts or ends with a
 * spring word.
 */
const springWords = [
  'spring',
  'hair',
  'ear',
  'tail',
  'skirt',
  'cloth',
  'dangle',
  'jiggle',
  'bust',
  'breast',
  'ribbon',
  'antenna',
  'whisker',
];

const limbWords = [
  'hand',
  'wrist',
  'arm',
  'forearm',
  'upperarm',
  'lowerarm',
  'shoulder',
  'clavicle',
  'foot',
  'ankle',
  'leg',
  'upperleg',
  'lowerleg',
  'knee',
  'toe',
];

/**
 * Matched as whole words, which is why forehead stands beside head.
 */
const bodyBoneWords = [
  ...limbWords,
  'spine',
  'neck',
  'head',
  'forehead',
  'hips',
  'pelvis',
  'eye',
  'eyelid',
  'eyebrow',
  'eyelash',
  'eyeball',
  'jaw',
  'tongue',
  'root',
  'finger',
  'thumb',
  'index',
  'middle',
  'ring',
  'pinky',
  'little',
];

/** Words and numbers of a bone name: "J_Sec_Hair1_01" gives j, sec, hair, 1, 01. */
export const nameTokens = (name: string): string[] =>
  name
    .replace(/([a-z0-9])([A-Z])/g, '$1 $2')
    .replace(/([a-zA-Z])([0-9])/g, '$1 $2')
    .replace(/([0-9])([a-zA-Z])/g, '$1 $2')
    .toLowerCase()
    .split(/[^a-z0-9]+/)
    .filter(Boolean);

/**
 * Also finds "ear" in Forearm, so callers must rule out body bones first.
 */
export const hasSpringSubstring = (name: string) => {
  const lower = name.toLowerCase();
  return springWords.some((word) => lower.includes(word));
};

export const hasSpringToken = (name: string) =>
  nameTokens(name).some((token) =>
    springWords.some((word) => token.startsWith(word) || token.endsWith(word)),
  );

/**
 * A plural counts too: Fingers2 gives fingers and 2, and the first matches finger.
 */
export const hasWordToken = (name: string, words: readonly string[]) =>
  nameTokens(name).some((token) => words.some((word) => token === word || token === `${word}s`));

export const hasLimbToken = (name: string) => hasWordToken(name, limbWords);

/**
 * Hair_Root is no body bone, although root is listed.
 */
export const isBodyBoneName = (name: string) =>
  !hasSpringToken(name) && hasWordToken(name, bodyBoneWords);

export const isSpringBoneName = (name: string) => !isBodyBoneName(name) && hasSpringSubstring(name);
