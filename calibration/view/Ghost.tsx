import type { BufferGeometry, Side } from 'three';
import { useDisposable } from '../../scene/viewport/useDisposable';

interface GhostProps {
  /** Must stay the same function for as long as the shape does. */
  readonly build: () => BufferGeometry | null;
  readonly colour: string;
  readonly opacity: number;
  readonly side: Side;
  readonly roughness?: number;
  /** Before everything else, so that the asset shows through. */
  readonly isFirst?: boolean;
}

/** A translucent part of the body. */
export function Ghost({ build, colour, opacity, side, roughness = 1, isFirst }: GhostProps) {
  const geometry = useDisposable(build, [build]);
  if (!geometry) return null;
  return (
    <mesh geometry={geometry} renderOrder={isFirst ? -1 : 0}>
      {/* A material can't change its side once it has been drawn. One pass does: all is one colour. */}
      <meshStandardMaterial
        key={side}
        transparent
        forceSinglePass
        color={colour}
        opacity={opacity}
        side={side}
        roughness={roughness}
        metalness={0}
        depthWrite={false}
      />
    </mesh>
  );
}
