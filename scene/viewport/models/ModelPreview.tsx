/*
 * Shows one loaded model on the face and keeps it moving. Nested groups separate the anchor on the
 * face from the model's own placement, and the gizmo works on the inner one. In each frame a clip
 * poses the model, a face take sets its morphs, and springs follow last. Playback, takes and head
 * motion are read from their stores inside the frame, so their changes need no new render to take
 * effect.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Group, Object3D } from 'three';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { pinPlacement } from '../../geometry/pinPlacement';
import { useBlendshapeClipStore } from '../../panels/blendshapes/blendshapeClipStore';
import { takeClock } from '../../panels/blendshapes/takeClock';
import { currentHeadMotion, useMotionPreviewStore } from '../../panels/motion/motionPreviewStore';
import { useAnimationPlaybackStore } from '../../panels/playback/playbackStore';
import type { LoadedModel, NamedClip } from '../../rig/loadModel';
import { readMorphBindings } from '../../rig/morphBindings';
import { MorphDriver } from '../../rig/morphDriver';
import { placeModel } from '../../rig/placement';
import { disposeSkeletons, prepareModel } from '../../rig/prepareModel';
import { SpringPhysics } from '../../rig/springPhysics';
import { takesClicks } from '../clicks';
import { frameOrder } from '../frameOrder';
import { useMotion, useRedraw, useRedrawOn } from '../redraw';
import { ClipPlayer, findClipIndex } from './clipPlayer';
import { addMorphWeights } from './jointWeights';
import { ModelGizmo } from './ModelGizmo';
import type { ShownModel } from './shownModels';

export interface ModelPreviewProps extends ShownModel {
  readonly loaded: LoadedModel;
  readonly hasGizmo: boolean;
  readonly showPhysicsDebug: boolean;
  readonly onPick?: () => void;
}

/** One of the filter's models: pinned to the face, posed by clips, face takes and springs. */
export function ModelPreview(props: ModelPreviewProps) {
  const { asset, loaded, faceAnchor, position, rotation, scale, hasGizmo, onPick } = props;
  const object = usePreparedModel(loaded.scene, asset);
  // Kept for as long as the anchor stays, since a new pin would place the model again.
  const pin = useMemo(() => pinPlacement(faceAnchor), [faceAnchor]);
  // State and not a ref: the gizmo can only be rendered once the group exists, which takes another
  // render.
  const [group, setGroup] = useState<Group | null>(null);
  // Places the group before the browser paints, so the model is not seen unplaced first.
  useLayoutEffect(() => {
    if (group) placeModel(group, { position, rotation, scale }, pin.offsets);
  }, [group, position, rotation, scale, pin]);

  useModelMotion(props, object);
  return (
    <group userData={{ kelvraAssetId: asset.id }} {...takesClicks(onPick)}>
      <group position={[...pin.position]} quaternion={pin.orientation ?? [0, 0, 0, 1]}>
        <group ref={setGroup}>
          <primitive object={object} />
        </group>
      </group>
      {hasGizmo && group && (
        <ModelGizmo
          model={group}
          assetId={asset.id}
          placement={{ position, rotation, scale }}
          offsets={pin.offsets}
        />
      )}
    </group>
  );
}

/** Centred once for each loaded model: keeping the offset that comes of it makes no other copy. */
function usePreparedModel(loaded: Object3D, asset: ProjectAsset): Object3D {
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  const { object, measuredCentre } = useMemo(() => prepareModel(loaded, asset), [loaded]);
  // Stores a centre that had to be measured with the asset; without one, nothing is written.
  useEffect(() => {
    if (measuredCentre) {
      useProjectStore.getState().bakeAssetCenterOffset(asset.id, measuredCentre);
    }
  }, [asset.id, measuredCentre]);
  // Runs when another object takes over or the model goes away.
  useEffect(() => () => disposeSkeletons(object), [object]);
  return object;
}

/** What moves a model in each frame, in the order in which one builds upon the other. */
function useModelMotion(
  { asset, loaded, bindings, clip, showPhysicsDebug }: ModelPreviewProps,
  object: Object3D,
): void {
  const { clips } = loaded;
  // Selects a plain boolean, so choosing another model renders only the two whose answer changes.
  const isTarget = useAnimationPlaybackStore(
    ({ selectedAnimationModelId }) => selectedAnimationModelId === asset.id,
  );
  // Its effect comes before the one that selects a clip, so the list is published by the time an
  // index into it is set.
  usePublishedClips(asset.id, isTarget, clips);
  const ownClip = findClipIndex(clips, clip);
  // So that timeline and playback bar name and measure what is seen.
  useEffect(() => {
    const { selectedClipIndex, selectClip } = useAnimationPlaybackStore.getState();
    // A model without a matching clip of its own reports the first one.
    const index = ownClip ?? 0;
    // Only the playing model writes, and only a different index, so the store isn't changed for
    // nothing.
    if (isTarget && clips.length > 0 && selectedClipIndex !== index) selectClip(index);
  }, [isTarget, clips, ownClip]);
  // Tied to both object and clips, so a change of either gets a new player and the old one is
  // disposed of.
  const player = useMemo(() => new ClipPlayer(object, clips), [object, clips]);
  useEffect(() => () => player.dispose(), [player]);

  const morphs = useMemo(() => new MorphDriver(object), [object]);
  // What bind returns serves as the effect's cleanup, so old bindings are undone before new ones
  // are made.
  useEffect(() => morphs.bind(readMorphBindings(bindings)), [morphs, bindings]);
  const hasMorphs = morphs.names.length > 0;
  // A model without morphs has no use for the face take's clock and doesn't join it.
  useEffect(() => (hasMorphs ? takeClock.join() : undefined), [hasMorphs]);

  const springs = useSprings(object, asset.physicsConfig, showPhysicsDebug);

  useRedraw();
  useRedrawOn(useAnimationPlaybackStore);
  useRedrawOn(useBlendshapeClipStore);
  // The springs come last because they build upon the pose that the clip has just set. Running in
  // the models' slot puts the added morph weights ahead of the later weights slot.
  useMotion((seconds) => {
    const playback = useAnimationPlaybackStore.getState();
    // Only the model chosen for playback is moved by its clips, while morphs and springs run on
    // any model.
    if (isTarget) player.update(seconds, ownClip, playback);
    const weights = morphs.update(useBlendshapeClipStore.getState());
    // Without weights from a take this model adds nothing.
    if (weights) addMorphWeights(morphs.names, weights);
    const { enabled } = useMotionPreviewStore.getState();
    const isSwinging = springs.current?.update(seconds, currentHeadMotion(), enabled) ?? false;
    // True while something still moves by itself: swinging springs, or a clip that plays. A
    // playing state without clips doesn't count.
    return isSwinging || (isTarget && playback.isPlaying && clips.length > 0);
  }, frameOrder.models);
}

function useSprings(
  object: Object3D,
  config: ProjectAsset['physicsConfig'],
  areMarked: boolean,
): { readonly current: SpringPhysics | null } {
  // A ref, because the frame callback looks for the springs anew each time and they come and go in
  // effects.
  const springs = useRef<SpringPhysics | null>(null);
  // Has to stay ahead of the marker effect below: effects run in order, and the markers need the
  // springs built here.
  useEffect(() => {
    // Physics must be switched on explicitly; a missing config or setting builds nothing, and the
    // ref stays null.
    if (config?.enabled !== true) return;
    const built = new SpringPhysics(object, config);
    springs.current = built;
    return () => {
      // Emptied along with disposal, so no later frame updates springs that are gone.
      springs.current = null;
      built.dispose();
    };
  }, [object, config]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: new springs need new markers
  useEffect(() => springs.current?.showMarkers(areMarked), [object, config, areMarked]);
  return springs;
}

/** Timeline and playback bar list the clips of the one model that plays. */
function usePublishedClips(assetId: string, isTarget: boolean, clips: readonly NamedClip[]): void {
  useEffect(() => {
    console.log('[ModelPreview] Clip population check:', {
      assetId,
      isAnimationTarget: isTarget,
      animationsLength: clips.length,
      clipNames: clips.map(({ name }) => name),
    });
    // A model without clips leaves the published list as it was, rather than emptying it.
    if (!isTarget || clips.length === 0) return;
    // Keeps the order of the clips, so that an index means the same clip here and in the store.
    const published = clips.map(({ name, animation: { duration } }) => ({ name, duration }));
    console.log('[ModelPreview] Setting clips:', published);
    const { setClips, setTimelineVisible } = useAnimationPlaybackStore.getState();
    setClips(published);
    setTimelineVisible(true);
  }, [assetId, isTarget, clips]);
}
