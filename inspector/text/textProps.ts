import type { ManifestPointer, TextLayer } from '../../document/filterManifest';
import type { InspectorContext } from '../inspectorContext';

/** What the sections of a text read. */
export interface TextProps {
  readonly layer: TextLayer;
  readonly pointer: ManifestPointer;
  readonly ctx: InspectorContext;
}
