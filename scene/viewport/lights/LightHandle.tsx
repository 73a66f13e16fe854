/*
 * Draws one light as a ball on a sphere around the head, with a dashed line to the middle, a cone
 * on that line while the light is on, a ring and a label. The direction gives the place, and the
 * intensity gives size and opacity through one shared strength. The handlers from useLightDrag sit
 * on the ball alone. Dragging comes back as a new direction from the parent, so nothing about the
 * place is kept here.
 */
import { Billboard, Line } from '@react-three/drei';
import { DoubleSide, Quaternion, Vector3 } from 'three';
import type { Vec3 } from '../../../base/json';
import { useLightsEditorStore } from '../../panels/lighting/lightsEditorStore';
import { SceneLabel } from '../stage/SceneLabel';
import styles from '../stage/SceneLabel.module.css';
import { handleStrength, lightHandleRadius } from './handleGeometry';
import { useLightDrag } from './useLightDrag';

interface LightHandleProps {
  readonly id: string;
  readonly label: string;
  /** Where the light comes from, seen from the head. */
  readonly direction: Vec3;
  readonly intensity: number;
  readonly off: boolean;
  readonly colour: string;
}

/**
 * Without the depth test a handle behind the head still shows through it.
 */
const onTop = { depthTest: false, toneMapped: false, transparent: true } as const;
/**
 * A cone's tip points along +Y by default, so turning this axis onto the reversed direction aims
 * the tip at the head.
 */
const up = new Vector3(0, 1, 0);

/** Shows where a light stands, and moves it around the head. */
export function LightHandle({ id, label, direction, intensity, off, colour }: LightHandleProps) {
  const isSelected = useLightsEditorStore((editor) => editor.selectedId === id);
  const drag = useLightDrag(id);
  // Scaled to length 1 first, so that a stored direction of any other length still puts the handle
  // on the sphere.
  const unit = new Vector3(...direction).normalize();
  const place = unit.clone().multiplyScalar(lightHandleRadius).toArray();
  const strength = handleStrength(intensity);
  // Intensity 2 gives strength 0.5 and a radius of 1.45; from 4 up the radius stays at 2.
  const radius = 0.9 + 1.1 * strength;
  return (
    <>
      <Line
        points={[place, [0, 0, 0]]}
        color={colour}
        dashed
        dashSize={1}
        gapSize={0.7}
        lineWidth={isSelected ? 2 : 1}
        transparent
        opacity={off ? 0.2 : 0.35 + 0.6 * strength}
      />
      {!off && (
        <mesh
          position={unit.clone().multiplyScalar(0.45 * lightHandleRadius)}
          quaternion={new Quaternion().setFromUnitVectors(up, unit.clone().negate())}
        >
          <coneGeometry args={[0.7, 1.8, 16]} />
          <meshBasicMaterial
            color={colour}
            transparent
            opacity={0.4 + 0.6 * strength}
            toneMapped={false}
          />
        </mesh>
      )}
      <group position={place}>
        <mesh renderOrder={1000} scale={isSelected ? 1.2 : 1} {...drag}>
          <sphereGeometry args={[radius, 24, 16]} />
          <meshBasicMaterial {...onTop} color={colour} opacity={off ? 0.35 : 1} />
        </mesh>
        <Billboard>
          <mesh renderOrder={1000} raycast={ignorePointer}>
            <ringGeometry args={[radius + 1, radius + 1.25, 32]} />
            <meshBasicMaterial
              {...onTop}
              color={colour}
              side={DoubleSide}
              opacity={isSelected ? 0.9 : 0.4}
            />
          </mesh>
        </Billboard>
        <SceneLabel centred position={[0, 0, 0]} className={styles.light}>
          {label} · {off ? 'off' : intensity.toFixed(2)}
        </SceneLabel>
      </group>
    </>
  );
}

/**
 * Adds no hit, so the ring around the ball takes neither presses nor clicks from what lies under
 * it.
 */
const ignorePointer = () => null;
