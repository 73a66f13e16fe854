/*
 * Draws the fitting view for a try-on target, with its reference shape, its occluder or both as
 * translucent ghosts. The chosen ghost view also decides the framing: the occluder alone is framed
 * by its own extent and centre, anything else by the target's.
 */
import { memo, useCallback } from 'react';
import { BackSide, FrontSide } from 'three';
import { type OccluderProfile, occluderCentre, occluderLargestExtent } from './meshes/footMeshes';
import type { TryOnTargetSpec } from './tryOnTargets';
import { type FittingProps, FittingView } from './view/FittingView';
import { Ghost } from './view/Ghost';

export type GhostView = 'occluder' | 'foot' | 'both';

interface TryOnAlignSceneProps extends FittingProps {
  readonly target: TryOnTargetSpec;
  /** The left side. */
  readonly mirror: boolean;
  readonly ghostView: GhostView;
  readonly profile: OccluderProfile;
}

/** A drag changes the numbers beside the scene many times a second, and nothing in here. */
export const TryOnAlignScene = memo((props: TryOnAlignSceneProps) => {
  const { target, asset, mode, mirror, profile, onChange } = props;
  // A target without an occluder shows its reference whatever was chosen; otherwise a choice of
  // 'occluder' left from another target would leave the scene without a ghost.
  const ghostView = target.buildOccluder ? props.ghostView : 'foot';
  const isOccluderAlone = ghostView === 'occluder';
  const size = isOccluderAlone ? occluderLargestExtent(profile) : target.refLenMetres();
  // The floor below follows from these two: with a size of 0.25 and a centre at height 0.1 it lies
  // at 0.1 - 0.4 * 0.25 = 0.
  const centre = isOccluderAlone ? occluderCentre(profile, mirror) : target.centre();
  return (
    <FittingView
      size={size}
      centre={centre}
      floorHeight={centre[1] - 0.4 * size}
      asset={asset}
      mode={mode}
      onChange={onChange}
    >
      {!isOccluderAlone && <TargetReferenceGhost target={target} mirror={mirror} />}
      {ghostView !== 'foot' && (
        <TargetOccluderGhost target={target} profile={profile} mirror={mirror} />
      )}
    </FittingView>
  );
});

interface GhostProps {
  readonly target: TryOnTargetSpec;
  readonly mirror: boolean;
}

/** Mirrored triangles are wound the other way round, so their back is what looks outwards. */
const outside = (mirror: boolean) => (mirror ? BackSide : FrontSide);

function TargetReferenceGhost({ target, mirror }: GhostProps) {
  // Both values are dependencies, because another target brings another shape even when the side
  // stays the same.
  const build = useCallback(() => target.buildReference(mirror), [target, mirror]);
  return (
    <Ghost
      isFirst
      build={build}
      colour="#d8b08c"
      opacity={0.45}
      roughness={0.8}
      side={outside(mirror)}
    />
  );
}

function TargetOccluderGhost(props: GhostProps & { readonly profile: OccluderProfile }) {
  const { target, profile, mirror } = props;
  // Taken off the target so that the callback depends on the function alone. It is therefore
  // called without its target and must not rely on `this`.
  const { buildOccluder } = target;
  const build = useCallback(
    () => buildOccluder?.(profile, mirror) ?? null,
    [buildOccluder, profile, mirror],
  );
  return <Ghost build={build} colour="#6ea8ff" opacity={0.3} side={outside(mirror)} />;
}
