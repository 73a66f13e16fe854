import { memo, useCallback } from 'react';
import { BackSide, FrontSide } from 'three';
import type { GizmoMode } from '../scene/viewport/viewportStore';
import type { FittedAsset } from './asset/useAssetFitting';
import { type OccluderProfile, occluderCentre, occluderLargestExtent } from './meshes/footMeshes';
import type { TryOnTargetSpec } from './tryOnTargets';
import { FittingView } from './view/FittingView';
import { Ghost } from './view/Ghost';
import { GizmoAsset } from './view/GizmoAsset';

export type GhostView = 'occluder' | 'foot' | 'both';

interface TryOnAlignSceneProps {
  readonly target: TryOnTargetSpec;
  readonly asset: FittedAsset | null;
  readonly mode: GizmoMode;
  /** The left side. */
  readonly mirror: boolean;
  readonly ghostView: GhostView;
  readonly profile: OccluderProfile;
  readonly onChange: () => void;
}

/** A drag changes the numbers beside the scene many times a second, and nothing in here. */
export const TryOnAlignScene = memo((props: TryOnAlignSceneProps) => {
  const { target, asset, mode, mirror, profile, onChange } = props;
  const ghostView = target.buildOccluder ? props.ghostView : 'foot';
  const isOccluderAlone = ghostView === 'occluder';
  const size = isOccluderAlone ? occluderLargestExtent(profile) : target.refLenMetres();
  const centre = isOccluderAlone ? occluderCentre(profile, mirror) : target.centre();
  return (
    <FittingView size={size} centre={centre} floorHeight={centre[1] - 0.4 * size}>
      {!isOccluderAlone && <TargetReferenceGhost target={target} mirror={mirror} />}
      {ghostView !== 'foot' && (
        <TargetOccluderGhost target={target} profile={profile} mirror={mirror} />
      )}
      {asset && <GizmoAsset group={asset.group} mode={mode} onChange={onChange} />}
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
  const { buildOccluder } = target;
  const build = useCallback(
    () => buildOccluder?.(profile, mirror) ?? null,
    [buildOccluder, profile, mirror],
  );
  return <Ghost build={build} colour="#6ea8ff" opacity={0.3} side={outside(mirror)} />;
}
