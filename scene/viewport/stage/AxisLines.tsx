/*
 * Draws three lines from the parent's origin and puts a label on each. An entry's index in the
 * list decides its direction, so the order of the axes matters; labels double as React keys and
 * must differ.
 */
import { Line } from '@react-three/drei';
import type { Vec3 } from '../../../base/json';
import { SceneLabel } from './SceneLabel';

export interface LabelledAxis {
  readonly label: string;
  readonly colour: string;
}

interface AxisLinesProps {
  readonly length: number;
  readonly labelAt: number;
  /** In px. */
  readonly labelSize: number;
  /** X, Y and Z. */
  readonly axes: readonly LabelledAxis[];
}

/**
 * For axis 1 and length 5 this gives [0, 5, 0].
 */
const along = (axis: number, length: number): Vec3 =>
  [0, 1, 2].map((other) => (other === axis ? length : 0)) as unknown as Vec3;

/** Three coloured lines from the origin, each with its name. */
export const AxisLines = ({ length, labelAt, labelSize, axes }: AxisLinesProps) =>
  axes.map(({ label, colour }, axis) => (
    <group key={label}>
      <Line points={[[0, 0, 0], [...along(axis, length)]]} color={colour} lineWidth={2} />
      <SceneLabel
        centred
        position={along(axis, labelAt)}
        style={{ color: colour, fontSize: labelSize, fontWeight: 700 }}
      >
        {label}
      </SceneLabel>
    </group>
  ));
