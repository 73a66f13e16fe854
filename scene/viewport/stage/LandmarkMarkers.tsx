/*
 * Marks points of the canonical face on stage, either a few named landmarks or every vertex with
 * its number, and draws a set of axes at the nose tip. Positions come from fixed geometry rather
 * than from live tracking, so the markers move only with a parent.
 */
import type { Vec3 } from '../../../base/json';
import { classNames } from '../../../ui/controls/classNames';
import { CANONICAL_FACE_VERTICES } from '../../geometry/canonicalFaceMesh';
import { KEY_LANDMARKS, landmarkPosition } from '../../geometry/faceLandmarks';
import { useRedraw } from '../redraw';
import { useViewportStore } from '../viewportStore';
import { AxisLines } from './AxisLines';
import { SceneLabel } from './SceneLabel';
import styles from './SceneLabel.module.css';

/**
 * Keeping the keys literal lets the compiler check each against KEY_LANDMARKS, so a misspelt
 * landmark fails to build.
 */
export const KEY_LANDMARK_MARKERS = [
  { key: 'NOSE_TIP', label: 'Nose Tip', colour: '#ff0000' },
  { key: 'NOSE_BRIDGE', label: 'Nose Bridge', colour: '#ff6600' },
  { key: 'FOREHEAD', label: 'Forehead', colour: '#00ff00' },
  { key: 'CHIN', label: 'Chin', colour: '#ffff00' },
  { key: 'LEFT_EYE_INNER', label: 'L Eye', colour: '#0066ff' },
  { key: 'RIGHT_EYE_INNER', label: 'R Eye', colour: '#0066ff' },
] as const satisfies readonly {
  readonly key: keyof typeof KEY_LANDMARKS;
  readonly label: string;
  readonly colour: string;
}[];

interface LandmarkMarkersProps {
  readonly visible?: boolean;
  /** All landmarks with their numbers, instead of the six that have names. */
  readonly showLabels?: boolean;
}

/**
 * Being hidden wins over showLabels.
 */
export function LandmarkMarkers({ visible = true, showLabels = false }: LandmarkMarkersProps) {
  if (!visible) return null;
  if (!showLabels) {
    return KEY_LANDMARK_MARKERS.map(({ key, label, colour }) => (
      <group key={key} position={[...landmarkPosition(KEY_LANDMARKS[key])!]}>
        <mesh>
          <sphereGeometry args={[0.3, 16, 16]} />
          <meshBasicMaterial color={colour} />
        </mesh>
        <MarkerLabel offset={1}>{label}</MarkerLabel>
      </group>
    ));
  }
  // The index serves as key because the vertices are never reordered, and it is also the number
  // shown. Spheres have half the radius of the named ones, as there are far more of them.
  return CANONICAL_FACE_VERTICES.map((vertex, index) => (
    <group key={index} position={[...vertex]}>
      <mesh>
        <sphereGeometry args={[0.15, 8, 8]} />
        <meshBasicMaterial transparent color="#00ffff" opacity={0.8} />
      </mesh>
      <MarkerLabel offset={0.5} className={styles.number}>
        {index}
      </MarkerLabel>
    </group>
  ));
}

interface MarkerLabelProps {
  readonly offset: number;
  readonly className?: string;
  readonly children: string | number;
}

const MarkerLabel = ({ offset, className, children }: MarkerLabelProps) => (
  <SceneLabel
    position={[offset, 0, 0]}
    distanceFactor={15}
    className={classNames(styles.backed, className)}
  >
    {children}
  </SceneLabel>
);

/**
 * Worked out once, when the module loads; the origin steps in if the landmark has no position.
 */
const noseTip: Vec3 = landmarkPosition(KEY_LANDMARKS.NOSE_TIP) ?? [0, 0, 0];

/**
 * Order counts: AxisLines gives the first entry x, the second y and the third z.
 */
const faceAxes = [
  { label: 'Face X', colour: '#ff0000' },
  { label: 'Face Y', colour: '#00ff00' },
  { label: 'Face Z', colour: '#0088ff' },
];

/** How the tracked face is turned, shown at the nose tip. */
export function FaceTransformAxes() {
  const isShown = useViewportStore((view) => view.showFaceTransform);
  // Has to come before the early return, for hooks must run in the same order each time, and
  // because the render that removes the axes needs a redraw too: the renderer doesn't notice
  // objects that are taken away.
  useRedraw();
  if (!isShown) return null;
  return (
    <group position={[...noseTip]}>
      <AxisLines length={5} labelAt={5.5} labelSize={10} axes={faceAxes} />
      <mesh>
        <sphereGeometry args={[0.2, 16, 16]} />
        <meshBasicMaterial color="#ffffff" />
      </mesh>
    </group>
  );
}
