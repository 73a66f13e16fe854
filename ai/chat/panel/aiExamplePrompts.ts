/** What the AI composer suggests while it is empty, in turn. */
export const aiExamplePrompts: readonly string[] = [
  'Paint my face like a comic-book villain…',
  'Smooth the skin and whiten the teeth…',
  'Paint tribal markings across my face…',
  'Blur the background with a warm film look…',
  'Put glowing neon cat ears on my head…',
  'Give my face a neon cyber glow…',
];
