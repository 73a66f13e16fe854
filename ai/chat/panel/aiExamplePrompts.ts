/** What the AI composer suggests while it is empty, in turn. */
export const aiExamplePrompts: readonly string[] = [
  'Give me the grin and green hair of a comic-book villain…',
  'Smooth the skin and whiten the teeth…',
  'Paint tribal markings across my face…',
  'Blur the background with a warm film look…',
  'Put glowing neon cat ears on my head…',
  'Light my face like a rain-soaked cyber city in a cartoon…',
];
