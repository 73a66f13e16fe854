import type { JsonObject, Vec3 } from '../base/json';

/**
 * The filter itself: the document "manifest.json". Manifests also come from other hands and older
 * versions, so any member may be missing or ill-typed: read through `base/json`, never blindly.
 * Members that nobody here knows are carried through every edit.
 */
export interface FilterManifest extends JsonObject {
  readonly schemaVersion?: string;
  readonly type?: string;
  readonly name?: string;
  readonly displayName?: string;
  readonly author?: string;
  readonly description?: string;
  readonly metadata?: ManifestMetadata;
  readonly assets?: Readonly<Record<string, ManifestAssetEntry>>;
  readonly layers?: readonly FilterLayer[];
  readonly chain?: FilterChain;
  readonly reflection?: JsonObject;
  readonly game?: GameBlock;
  readonly audio?: JsonObject;
  readonly lighting?: JsonObject;
  readonly triggers?: JsonObject;
  readonly parameters?: unknown;
}

export type Vec2 = readonly [number, number];

/** JSON Pointer (RFC 6901) to one place in a manifest, such as "/chain/passes/0". */
export type ManifestPointer = string;

export type FilterType = 'filter' | 'effect' | 'beauty_effect' | 'background' | 'game';

export interface ManifestMetadata extends JsonObject {
  readonly faceTrackingRequired?: boolean;
  readonly requires3DRenderer?: boolean;
  readonly studioTypeAuto?: boolean;
  readonly blendshapesRequired?: boolean;
  readonly backgroundSegmentationRequired?: boolean;
  readonly compositesOwnBackground?: boolean;
  readonly hairSegmentationRequired?: boolean;
  readonly backgroundSegmentation?: JsonObject;
  readonly hair?: JsonObject;
  readonly handSurface?: JsonObject;
  readonly faceMask?: FaceMaskBlock;
  readonly beauty?: JsonObject;
  readonly faceReshape2d?: JsonObject;
  readonly studioLayerNames?: Readonly<Record<string, string>>;
  readonly studioGroups?: JsonObject;
}

/** `metadata.faceMask`: artwork or a shader drawn on the face mesh. */
export interface FaceMaskBlock extends JsonObject {
  readonly enabled?: boolean;
  readonly shaderMode?: string;
  readonly textureFile?: string;
  readonly blendMode?: string;
  readonly contractVersion?: number;
  readonly inputs?: readonly { readonly type: string; readonly source: string }[];
  readonly values?: readonly JsonObject[];
  readonly fragmentShader?: string;
  readonly fragmentShaderFile?: string;
}

export interface ManifestAssetEntry extends JsonObject {
  readonly type?: string;
  readonly file?: string;
  readonly folder?: string;
  readonly required?: boolean;
  readonly frameCount?: number;
  readonly fps?: number;
  readonly loop?: boolean;
  readonly position?: Vec3;
  readonly rotation?: Vec3;
  readonly scale?: number | Vec3;
}

export interface FilterChain extends JsonObject {
  readonly passes?: readonly ChainPass[];
}

export interface ChainPass extends JsonObject {
  readonly id: string;
  readonly name?: string;
  readonly shader?: string;
  readonly shaderFile?: string;
  readonly vertexShaderFile?: string;
  readonly inputs?: readonly PassInput[];
  readonly uniforms?: readonly PassUniform[];
  readonly triggers?: readonly JsonObject[];
  /** true runs the pass after the 3D stage; absent runs it before. */
  readonly after3D?: boolean;
  readonly enableFeedback?: boolean;
  readonly enabled?: boolean;
  readonly order?: number;
  /** What its author made it for. The engine runs it as any other pass before 3D. */
  readonly studioPlace?: 'behind-person';
}

export type PassInputType =
  'video' | 'asset' | 'sequence' | 'previous_pass' | 'feedback' | 'depth_mask';

export interface PassInput extends JsonObject {
  readonly type: PassInputType;
  readonly uniformName: string;
  readonly source?: string;
  readonly textureUnit?: number;
}

export interface PassUniform extends JsonObject {
  readonly name: string;
  readonly type: string;
  readonly value?: unknown;
  readonly default?: unknown;
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  readonly displayName?: string;
  readonly appPublic?: boolean;
  readonly reactionDrivable?: boolean;
  readonly stableId?: string;
}

export interface GameBlock extends JsonObject {
  readonly script?: string;
  readonly fixedHz?: number;
  readonly physicsSubsteps?: number;
  readonly maxFrameSteps?: number;
  readonly maxBodies?: number;
  readonly maxSprites?: number;
  readonly maxParticles?: number;
  readonly instructionLimit?: number;
  readonly memoryLimitBytes?: number;
  readonly audioEnabled?: boolean;
  readonly gravity?: Vec2;
  readonly ui?: Readonly<Record<string, string>>;
}

export type FilterLayer = MediaLayer | TextLayer;

/** A picture, clip or sequence drawn over the frame or pinned to the face. */
export interface MediaLayer extends JsonObject {
  readonly id: string;
  readonly type: 'media';
  readonly name?: string;
  /** Key of the asset entry that holds the media; empty while none is chosen. */
  readonly source?: string;
  readonly attachment?: 'frame' | 'face';
  readonly transform?: {
    readonly position?: Vec2;
    readonly size?: Vec2;
    /** Degrees, clockwise. */
    readonly rotation?: number;
  };
  readonly opacity?: number;
  readonly blendMode?: string;
  readonly fit?: 'contain' | 'stretch';
  readonly stage?: 'before3D' | 'after3D';
  readonly enabled?: boolean;
  readonly triggers?: readonly JsonObject[];
}

export interface TextLayer extends JsonObject {
  readonly id: string;
  readonly type: 'text';
  readonly fontAsset?: string;
  readonly text?: string;
  readonly fontSize?: number;
  readonly position?: Vec2;
  readonly color?: Vec3;
  readonly studioParent?: string;
}
