import type { Vec2 } from '../../document/filterManifest';

/** Where a shader runs, as authors think of it. */
export type ShaderPlacement = 'bg' | 'camera' | 'hair' | 'post' | 'mask';

/** What a shader can read beside its main input. */
export type ShaderResource =
  | 'cam'
  | 'img'
  | 'vid'
  | 'fb'
  | 'hist'
  | 'histMask'
  | 'person'
  | 'hair'
  | 'depth'
  | 'face'
  | 'hand'
  | 'trig';

export type ShaderResources = { readonly [resource in ShaderResource]?: boolean };

export interface HistorySettings {
  readonly delayFrames: number;
}

interface ShaderValueBase {
  /** Survives renames. */
  readonly id: string;
  readonly name: string;
  /** The GLSL identifier that the shader reads. */
  readonly symbol: string;
  /** The app that hosts the filter may set it. */
  readonly appPublic: boolean;
  readonly reactionDrivable: boolean;
  /** "added" for a value that the author declared in the dialog. */
  readonly origin: 'starter' | 'added';
}

/** What a value starts at, by its kind. */
export type ShaderValueContent =
  | {
      readonly kind: 'float' | 'int';
      readonly default: number;
      readonly min?: number;
      readonly max?: number;
      readonly step?: number;
    }
  | { readonly kind: 'bool'; readonly default: boolean }
  /** "#" and six hex digits. */
  | { readonly kind: 'colour'; readonly default: string }
  | { readonly kind: 'vec2'; readonly default: Vec2 }
  /** A file name, or empty. */
  | { readonly kind: 'texture'; readonly default: string };

/** A control that a shader declares on its layer. */
export type ShaderValue = ShaderValueBase & ShaderValueContent;
export type ShaderValueKind = ShaderValue['kind'];

/** A picture or clip that a shader reads. Its place in the list is its sampler's. */
export interface ShaderInputSlot {
  readonly id: string;
  /** Missing for a slot that was read back from the manifest. */
  readonly assetId?: string;
  readonly fileName: string;
  readonly missing: boolean;
  readonly media: 'image' | 'video';
  readonly uniformName: string;
}

/** One shader that is being made or edited. */
export interface ShaderDraft {
  readonly id: string;
  readonly name: string;
  readonly attach: ShaderPlacement;
  readonly starterId: string;
  /** Without folder and extension. */
  readonly file: string;
  readonly resources: ShaderResources;
  readonly values: readonly ShaderValue[];
  readonly inputs: readonly ShaderInputSlot[];
  readonly history: HistorySettings;
  /** Source lines. */
  readonly code: readonly string[];
  /** It has been written into the project. */
  readonly created: boolean;
}
