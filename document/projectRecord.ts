import type { JsonObject, Vec3 } from '../base/json';
import type { FilterManifest } from './filterManifest';

/** The one open project. Records are immutable and share every part that did not change. */
export interface ProjectRecord {
  readonly version: '1.0';
  /** Lower-case version-4 UUID. */
  readonly id: string;
  readonly name: string;
  /** Milliseconds since the epoch. */
  readonly created: number;
  /** Milliseconds since the epoch. */
  readonly modified: number;
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
  /** The layers of the face mask with their pixels. While it is edited, the editor has newer ones. */
  readonly faceMaskDoc?: unknown;
}

/** What an edit replaces. A mask document that it doesn't name stays. */
export type EditableContents = Pick<ProjectRecord, 'manifest' | 'assets' | 'faceMaskDoc'>;

export type ProjectAssetType =
  | 'model'
  | 'texture'
  | 'image'
  | 'lut'
  | 'audio'
  | 'font'
  | 'script'
  | 'shader'
  | 'environment'
  | 'sequence';

/** One imported file, held in memory. */
export interface ProjectAsset {
  readonly id: string;
  readonly type: ProjectAssetType;
  readonly name: string;
  /** Path inside the package: "assets/…", "scripts/…" or "shaders/…". */
  readonly originalPath?: string;
  /** The file's bytes; for a sequence, its first frame. */
  readonly data?: Uint8Array;
  readonly frames?: readonly Uint8Array[];
  readonly frameCount?: number;
  readonly fps?: number;
  readonly loop?: boolean;
  readonly metadata: AssetMetadata;
  /** Key of the asset's entry in the manifest's `assets`. */
  readonly manifestKey?: string;
  readonly visible?: boolean;
  readonly transform?: AssetTransform;
  /** The model still waits for its centring offset. */
  readonly autoRecenter?: boolean;
  readonly centerOffset?: Vec3;
  readonly animationState?: AssetAnimationState;
  readonly animationConfig?: AssetAnimationConfig;
  readonly springBoneConfig?: SpringBoneConfig;
  readonly physicsConfig?: PhysicsConfig;
  readonly rigBones?: readonly string[];
  readonly springChainsDetected?: readonly unknown[];
}

export interface AssetMetadata {
  readonly fileSize?: number;
  readonly mimeType?: string;
  readonly width?: number;
  readonly height?: number;
  readonly convertedFrom?: string;
  readonly originalFileName?: string;
  /** Known of the models that come with the program, which were made in any unit. */
  readonly startScale?: number;
  readonly animationCount?: number;
  readonly vertexCount?: number;
  readonly triangleCount?: number;
  readonly primitiveCount?: number;
  readonly materialCount?: number;
}

/** What the place of a model without a pin counts from: the tip of the nose or the head's centre. */
export type HeadOrigin = 'nose' | 'canonical';

export interface AssetTransform {
  readonly position: Vec3;
  readonly rotation: Vec3;
  readonly scale: Vec3;
  /** What the place counts from, when that is to change with it. */
  readonly faceAnchor?: HeadOrigin;
}

export interface AssetAnimationState {
  readonly selectedClipIndex: number;
  readonly isPlaying: boolean;
  readonly currentTime: number;
  readonly playbackSpeed: number;
  readonly loop: boolean;
}

export interface AssetAnimationConfig {
  readonly trigger: string;
  readonly type: string;
  readonly loop: boolean;
  readonly playbackSpeed: number;
}

export interface SpringBoneConfig extends JsonObject {
  readonly chains?: readonly JsonObject[];
}

export interface PhysicsConfig extends JsonObject {
  readonly boneGroups?: readonly (JsonObject & { readonly bones: readonly string[] })[];
}
