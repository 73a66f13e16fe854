import { Html } from '@react-three/drei';
import type { CSSProperties, ReactNode } from 'react';
import type { Vec3 } from '../../../base/json';
import { classNames } from '../../../ui/controls/classNames';
import styles from './SceneLabel.module.css';

interface SceneLabelProps {
  readonly position: Vec3;
  readonly centred?: boolean;
  /** Shrinks with the distance from the camera. */
  readonly distanceFactor?: number;
  readonly className?: string;
  readonly style?: CSSProperties;
  readonly children: ReactNode;
}

/** A text that stands at a point of the scene and never gets in the pointer's way. */
export function SceneLabel(props: SceneLabelProps) {
  const { position, centred = false, distanceFactor, className, style, children } = props;
  return (
    <Html
      position={position as [number, number, number]}
      center={centred}
      distanceFactor={distanceFactor}
      zIndexRange={[10, 0]}
      wrapperClass={styles.layer}
    >
      <span className={classNames(styles.label, className)} style={style}>
        {children}
      </span>
    </Html>
  );
}
