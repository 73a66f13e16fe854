/*
 * Holds in one zustand store where the preview gets its pictures (a camera, a bundled sample or
 * imported bytes) and how this machine views them. Choosing a source goes through one helper that
 * resets the run, whereas a snapshot is taken over as it is, with its playing flag. The viewing
 * preferences are read from storage while the store is created, written by their setters and left
 * out of snapshots. The functions at the end derive a media type, a snapshot and camera
 * constraints from the source.
 */
import { create } from 'zustand';
import { readPreference, writePreference } from './previewPreferences';

export type PreviewSourceKind = 'camera' | 'sample-image' | 'sample-video' | 'image' | 'video';
export type PreviewMediaType = 'camera' | 'image' | 'video';
export type BundledPreviewKind = keyof typeof bundledPreviewSamples;
export type PreviewModelSet = keyof typeof modelSetLabels;
export type FaceMeshQuality = 'lite' | 'full';
/**
 * Includes "source", which has no entry in targetAspectRatios, so that case must be handled before
 * a ratio is looked up.
 */
export type TargetAspect = keyof typeof targetAspectLabels;

/** Addresses are relative to the page. */
export const bundledPreviewSamples = {
  'sample-image': {
    name: 'Picture Model Default',
    url: 'preview/model-photo.jpg',
    mediaType: 'image',
  },
  'sample-video': {
    name: 'Video Model Default',
    url: 'preview/model-video.mp4',
    mediaType: 'video',
  },
} as const;

/**
 * The order matters: the keys are the choices given to readPreference, which falls back to the
 * first, so "source" has to stay on top to remain the default.
 */
export const targetAspectLabels = {
  source: 'Source',
  '9:16': 'Phone portrait',
  '16:9': 'Landscape',
  '1:1': 'Square',
  '4:5': 'Feed crop',
} as const;

/** Width to height. "source" keeps the source's own shape. */
export const targetAspectRatios = {
  '9:16': 9 / 16,
  '16:9': 16 / 9,
  '1:1': 1,
  '4:5': 4 / 5,
} as const;

/**
 * A set added here must also join the choices that the store passes to readPreference; otherwise
 * it is saved but read back as "current" at the next start.
 */
export const modelSetLabels = { current: 'Current', 'tovrik-new': 'Tovrik · new' } as const;

export interface PreviewMedia {
  readonly name: string;
  readonly mime: string;
  readonly data: Uint8Array;
}

export interface PreviewCamera {
  readonly deviceId: string;
  readonly label: string;
  readonly note?: string;
}

/** The source as the floating preview window gets it. */
export interface PreviewSourceSnapshot {
  readonly kind: PreviewSourceKind;
  readonly deviceId: string | null;
  readonly playing: boolean;
  /**
   * Any list of numbers with a length will do, so the bytes may arrive as a plain array after a
   * trip through JSON.
   */
  readonly media: (Omit<PreviewMedia, 'data'> & { readonly data: ArrayLike<number> }) | null;
}

export interface PreviewSourceState {
  readonly kind: PreviewSourceKind;
  /** Null takes the user-facing camera. */
  readonly deviceId: string | null;
  readonly media: PreviewMedia | null;
  /** The author wants the preview to run. */
  readonly playing: boolean;
  /**
   * Keeps the last list that was found when a later search fails.
   */
  readonly devices: readonly PreviewCamera[];
  /** Cameras were looked for, with or without success. */
  readonly enumerated: boolean;
  readonly error: string | null;
  readonly modelSet: PreviewModelSet;
  readonly meshQuality: FaceMeshQuality;
  readonly targetAspect: TargetAspect;
  readonly safeArea: boolean;
}

/** Choosing a source stops the preview; the author starts it again. */
export interface PreviewSourceActions {
  chooseCamera(deviceId?: string | null): void;
  chooseBundled(kind: BundledPreviewKind): void;
  importMedia(kind: 'image' | 'video', name: string, mime: string, data: Uint8Array): void;
  applySnapshot(snapshot: PreviewSourceSnapshot): void;
  setPlaying(isPlaying: boolean): void;
  /** These four stay on this machine. */
  setModelSet(modelSet: PreviewModelSet): void;
  setMeshQuality(quality: FaceMeshQuality): void;
  setTargetAspect(aspect: TargetAspect): void;
  setSafeArea(isShown: boolean): void;
  /** Looks for cameras again. */
  refresh(): Promise<void>;
}

/**
 * Renaming a key, or a stored value, sends that preference back to its default at the next start.
 */
const storageKeys = {
  modelSet: 'kelvra.studio.modelSet',
  meshQuality: 'kelvra.studio.faceMeshQuality',
  targetAspect: 'kelvra.studio.targetAspect',
  safeArea: 'kelvra.studio.safeArea',
} as const;

/** What the engine preview is fed from, and how this machine looks at it. */
export const usePreviewSource = create<PreviewSourceState & PreviewSourceActions>()((set, get) => {
  // The given source is spread last and so wins over the reset: importMedia puts its media in
  // place of the null. deviceId isn't reset, so a chosen camera outlasts a sample or an import.
  const choose = (source: Partial<PreviewSourceState>) =>
    set({ media: null, playing: false, error: null, ...source });

  return {
    kind: 'camera',
    deviceId: null,
    media: null,
    playing: false,
    devices: [],
    enumerated: false,
    error: null,
    modelSet: readPreference(storageKeys.modelSet, ['current', 'tovrik-new']),
    meshQuality: readPreference(storageKeys.meshQuality, ['lite', 'full']),
    targetAspect: readPreference(
      storageKeys.targetAspect,
      Object.keys(targetAspectLabels) as [TargetAspect, ...TargetAspect[]],
    ),
    safeArea: readPreference(storageKeys.safeArea, ['0', '1']) === '1',

    chooseCamera: (deviceId = null) => choose({ kind: 'camera', deviceId }),
    chooseBundled: (kind) => choose({ kind }),
    importMedia: (kind, name, mime, data) => choose({ kind, media: { name, mime, data } }),
    // Bypasses choose, because playing has to come from the snapshot rather than be switched off.
    // The bytes are copied into a fresh Uint8Array, whatever kind of list they came in.
    applySnapshot: ({ kind, deviceId, playing, media }) =>
      set({
        kind,
        deviceId,
        playing,
        media: media && { ...media, data: new Uint8Array(media.data) },
        error: null,
      }),
    setPlaying: (playing) => set({ playing }),

    setModelSet: (modelSet) => {
      writePreference(storageKeys.modelSet, modelSet);
      set({ modelSet });
    },
    setMeshQuality: (meshQuality) => {
      writePreference(storageKeys.meshQuality, meshQuality);
      set({ meshQuality });
    },
    setTargetAspect: (targetAspect) => {
      writePreference(storageKeys.targetAspect, targetAspect);
      set({ targetAspect });
    },
    setSafeArea: (safeArea) => {
      // Storage holds text only; '0' and '1' are the choices read at the start, with '0' first so
      // that the area is hidden by default.
      writePreference(storageKeys.safeArea, safeArea ? '1' : '0');
      set({ safeArea });
    },

    refresh: async () => {
      // Browsers leave mediaDevices undefined outside a secure context, so both steps are checked
      // before the call.
      if (!navigator.mediaDevices?.enumerateDevices) {
        set({ enumerated: true, error: 'This build has no camera access.' });
        return;
      }
      try {
        const devices = await listCameras();
        // deviceId is read after the wait, so a camera chosen meanwhile is the one looked up. If
        // it isn't listed, it becomes null, the automatic choice; null itself matches no device
        // and simply stays null.
        const isThere = devices.some((device) => device.deviceId === get().deviceId);
        set({ devices, enumerated: true, error: null, ...(!isThere && { deviceId: null }) });
      } catch (error) {
        set({ enumerated: true, error: (error as Error).message });
      }
    },
  };
});

async function listCameras(): Promise<PreviewCamera[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  // Filtering comes before numbering, so microphones don't use up numbers. Named cameras do: an
  // unnamed one after a named one is "Camera 2".
  return devices
    .filter((device) => device.kind === 'videoinput')
    .map(({ deviceId, label }, index) =>
      label
        ? { deviceId, label }
        : {
            deviceId,
            label: `Camera ${index + 1}`,
            note: 'Allow the camera to see its name',
          },
    );
}

export function previewSourceMediaType(kind: PreviewSourceKind): PreviewMediaType {
  if (kind === 'camera') return 'camera';
  return kind === 'sample-image' || kind === 'image' ? 'image' : 'video';
}

/**
 * The media is handed over by reference, not copied, so its bytes are still the store's own.
 */
export function previewSourceSnapshot(): PreviewSourceSnapshot {
  const { kind, deviceId, playing, media } = usePreviewSource.getState();
  return { kind, deviceId, playing, media };
}

/**
 * The size is a wish that a camera may miss, but a given deviceId is exact: getUserMedia fails
 * rather than open another camera.
 */
export function cameraConstraints(deviceId: string | null): MediaStreamConstraints {
  return {
    audio: false,
    video: {
      width: { ideal: 1280 },
      height: { ideal: 720 },
      ...(deviceId ? { deviceId: { exact: deviceId } } : { facingMode: 'user' }),
    },
  };
}
