import type { ManifestPointer } from '../filterManifest';
import type { DeclaredParameter } from './parameterDeclaration';

/** A script or shader of the project, as text. */
export interface ScriptFile {
  /** Id of the project asset. */
  readonly id: string;
  /** Path inside the package. */
  readonly path: string;
  readonly text: string;
}

/** One place that uses a parameter's name. */
export interface ParameterUse {
  /** Empty when the place names the parameter by an expression. */
  readonly name: string;
  readonly kind:
    | 'text-layer'
    | 'game-ui'
    | 'shader-uniform'
    | 'beauty-layer'
    | 'script'
    | 'shader-source';
  /** What the author calls the place. */
  readonly label: string;
  /** For places in the manifest. */
  readonly pointer?: ManifestPointer;
  readonly fileId?: string;
  readonly filePath?: string;
  /** Counts from 1. */
  readonly line?: number;
  readonly rewritable: boolean;
  /** Why a rename can't follow the place. */
  readonly reason?: string;
}

export interface ParameterUseIndex {
  readonly uses: ReadonlyMap<string, readonly ParameterUse[]>;
  readonly unused: readonly DeclaredParameter[];
  /** Declared, but no pass has a uniform of the name: an app can't set them. */
  readonly unbound: readonly DeclaredParameter[];
  readonly undeclared: readonly { readonly name: string; readonly uses: readonly ParameterUse[] }[];
  /** Written by a trigger as well as by the app. */
  readonly collisions: readonly { readonly name: string; readonly passId: string }[];
  /** Script calls that don't spell out the name they set. */
  readonly dynamic: readonly ParameterUse[];
}
