/*
 * Words how many lines a text has, with 0 for an empty text.
 */
import { pluralize } from '../../base/pluralize';

export function lineCount(text: string): string {
  // Splitting '' still gives one piece, so empty text needs its own case; 'a\nb' gives 2.
  return pluralize(text === '' ? 0 : text.split('\n').length, 'line');
}
