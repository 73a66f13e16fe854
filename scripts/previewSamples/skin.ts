/**
 * Four tones of one skin colour, from lightest to darkest.
 */
export const skin = { light: '#f3c6a4', base: '#e3a884', shade: '#bd7a5c', deep: '#8f4f3d' };
