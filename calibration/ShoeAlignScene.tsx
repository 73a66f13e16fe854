/*
 * Draws the shoe fitting view around a translucent reference foot, with a second ghost for the
 * occluder when it is asked for. The view's size and centre come from the reference foot alone, so
 * neither mirroring nor the occluder toggle changes the framing.
 */
import { memo, useCallback } from 'react';
import { DoubleSide } from 'three';
import {
  buildFootReference,
  buildOccluder,
  footReferenceCentre,
  footReferenceLength,
} from './meshes/footMeshes';
import { type FittingProps, FittingView } from './view/FittingView';
import { Ghost } from './view/Ghost';

interface ShoeAlignSceneProps extends FittingProps {
  /** The left foot. */
  readonly mirror: boolean;
  readonly showOccluder: boolean;
}

/** Just under the sole. */
const floorHeight = -0.033;

/** A drag changes the numbers beside the scene many times a second, and nothing in here. */
export const ShoeAlignScene = memo((props: ShoeAlignSceneProps) => {
  const { asset, mode, mirror, showOccluder, onChange } = props;
  return (
    <FittingView
      size={footReferenceLength()}
      centre={footReferenceCentre()}
      floorHeight={floorHeight}
      asset={asset}
      mode={mode}
      onChange={onChange}
    >
      <GhostFoot mirror={mirror} />
      {showOccluder && <GhostOccluder mirror={mirror} />}
    </FittingView>
  );
});

function GhostFoot({ mirror }: { readonly mirror: boolean }) {
  // The builder keeps its identity until `mirror` changes, so a render for another reason hands
  // the ghost the same function.
  const build = useCallback(() => buildFootReference(mirror), [mirror]);
  return (
    <Ghost
      isFirst
      build={build}
      colour="#d8a48a"
      opacity={0.28}
      roughness={0.9}
      side={DoubleSide}
    />
  );
}

function GhostOccluder({ mirror }: { readonly mirror: boolean }) {
  const build = useCallback(() => buildOccluder('standard', mirror), [mirror]);
  // Green marks the left side and blue the right, so the occluder also tells which foot is shown.
  const colour = mirror ? '#3ad17a' : '#3a86ff';
  return <Ghost build={build} colour={colour} opacity={0.3} side={DoubleSide} />;
}
