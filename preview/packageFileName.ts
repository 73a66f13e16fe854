/*
 * Makes a filter's name usable as a package file name, with "preview" as fallback.
 */
import { safeFileName } from '../base/safeFileName';

export const packageFileName = (filterName: string): string =>
  `${safeFileName(filterName, 'preview')}.kelvra`;
