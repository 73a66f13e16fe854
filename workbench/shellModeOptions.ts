/*
 * Pairs each shell mode with the label to show for it.
 */
import type { ShellMode } from './shellUi';

export const shellModeOptions: readonly { readonly value: ShellMode; readonly label: string }[] = [
  { value: 'guided', label: 'Guided' },
  { value: 'everything', label: 'Everything' },
];
