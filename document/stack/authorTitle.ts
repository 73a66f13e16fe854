import { ownMember, stringOr } from '../../base/json';
import type { FilterManifest } from '../filterManifest';

/** The name that the author gave a row of the layer stack; empty without one. */
export const authorTitle = ({ metadata }: FilterManifest, rowId: string): string =>
  stringOr(ownMember(metadata?.studioLayerNames, rowId)).trim();
