/*
 * Renders the reference face and head from geometries that are built once per mounted component
 * and handed to useDisposable. The skin is always blended and visible from both sides, while the
 * head switches between a solid and a see-through form by its opacity.
 */
import { DoubleSide, FrontSide } from 'three';
import { buildFaceMeshGeometry, buildHeadOccluderGeometry } from '../../geometry/faceGeometries';
import { takesClicks } from '../clicks';
import { useDisposable } from '../useDisposable';

interface FaceMeshSurfaceProps {
  readonly visible?: boolean;
  readonly wireframe?: boolean;
  readonly opacity?: number;
  readonly color?: string;
}

/** The tracked face as a translucent skin. */
export function FaceMeshSurface(props: FaceMeshSurfaceProps) {
  const { visible = true, wireframe = false, opacity = 0.6, color = '#aaaaaa' } = props;
  const geometry = useDisposable(buildFaceMeshGeometry, []);
  return (
    <mesh visible={visible} geometry={geometry}>
      <meshStandardMaterial
        transparent
        side={DoubleSide}
        wireframe={wireframe}
        opacity={opacity}
        color={color}
      />
    </mesh>
  );
}

interface HeadOccluderProps {
  readonly visible?: boolean;
  readonly opacity?: number;
  readonly color?: string;
}

/** The whole head: hides whatever of a model lies inside or behind it. */
export function HeadOccluder({
  visible = true,
  opacity = 1,
  color = '#aaaaaa',
}: HeadOccluderProps) {
  const geometry = useDisposable(buildHeadOccluderGeometry, []);
  // From opacity 1 up the head writes depth and so covers what is behind it; at 0.5 it is blended
  // and covers nothing. The material's key changes with this, so that a new material is made
  // instead of switching the old one.
  const isSolid = opacity >= 1;
  return (
    <mesh visible={visible} geometry={geometry} {...(visible && isSolid && takesClicks())}>
      <meshStandardMaterial
        key={String(isSolid)}
        color={color}
        opacity={opacity}
        transparent={!isSolid}
        depthWrite={isSolid}
        side={isSolid ? FrontSide : DoubleSide}
      />
    </mesh>
  );
}
