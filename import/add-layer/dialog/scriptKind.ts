/**
 * Texts for the script kind, unlocked and locked.
 */
export const scriptKindEverythingBlurb =
  'Lua that runs with the filter — write it in the Code panel.';
export const scriptKindLockedTitle = 'Turn on Everything to add scripts';
