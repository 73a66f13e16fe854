import type { PassInputType } from '../../document/filterManifest';
import type { ChainAttachPoint } from '../contract/uniformEntry';

/** The places for which a header can be written. */
export type HeaderAttachPoint = ChainAttachPoint | 'face_mask';

export interface HeaderInput {
  /** The camera picture is always there and never listed. */
  readonly type: Exclude<PassInputType, 'video'>;
  readonly uniformName: string;
  readonly pixelSize?: { readonly width: number; readonly height: number };
  readonly frameCount?: number;
}

export type HeaderValueKind = 'num' | 'col' | 'int' | 'bool' | 'vec' | 'vec3' | 'vec4' | 'tex';

export interface HeaderValue {
  readonly name: string;
  /** Missing: made from the name. */
  readonly symbol?: string;
  readonly kind: HeaderValueKind;
}

export type HeaderResource =
  'face' | 'face3D' | 'faceTransform' | 'hand' | 'person' | 'hair' | 'history';

/** Where a shader runs, what its pass connects and asks for, and the author's values. */
export interface HeaderRequest {
  readonly attachPoint: HeaderAttachPoint;
  readonly inputs?: readonly HeaderInput[];
  readonly values?: readonly HeaderValue[];
  readonly resources?: { readonly [resource in HeaderResource]?: boolean };
  readonly source?: string;
  /** Exactly the helpers to write. Missing: those that `source` calls. */
  readonly helpers?: readonly string[];
}
