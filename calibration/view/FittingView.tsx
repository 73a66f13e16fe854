/*
 * Shows the ghost, passed in as children, together with the asset in one 3D scene, and lets the
 * asset be moved by handles or by keyboard. Both ways work on the same group in the same mode and
 * report through the same onChange. The canvas draws on demand, so a change made directly to a
 * three object appears once a frame is requested.
 */
import { GizmoHelper, GizmoViewport, Grid, OrbitControls } from '@react-three/drei';
import { Canvas } from '@react-three/fiber';
import type { KeyboardEvent, ReactNode } from 'react';
import type { Vec3 } from '../../base/json';
import type { GizmoMode } from '../../scene/viewport/viewportStore';
import { nudgeAsset } from '../asset/nudgeAsset';
import type { FittedAsset } from '../asset/useAssetFitting';
import styles from './FittingView.module.css';
import { GizmoAsset } from './GizmoAsset';

/** What is fitted, and what its handles do. */
export interface FittingProps {
  readonly asset: FittedAsset | null;
  readonly mode: GizmoMode;
  /** With every step of a drag. */
  readonly onChange: () => void;
}

interface FittingViewProps extends FittingProps {
  /** Length of what is shown, in metres; the guides are as large as it needs. */
  readonly size: number;
  readonly centre: Vec3;
  readonly floorHeight: number;
  /** The part of the body. */
  readonly children: ReactNode;
}

/**
 * In metres, about 0.45 m from the origin whatever the size shown. The near plane of 1 mm lets the
 * user zoom in closely before surfaces are cut away. The position is readonly here, hence the copy
 * handed to the canvas.
 */
const camera = { position: [0.28, 0.22, 0.28], fov: 45, near: 0.001, far: 10 } as const;

/**
 * Used twice: in the label for screen readers and in the visible line, which is hidden from them
 * so that it isn't read out again.
 */
const keyHint =
  'Arrow keys and Page Up or Down move, turn or resize along the axes; with Shift, ten times as far.';

/** Light, floor and camera around a ghost and the asset that is fitted onto it. */
export function FittingView(props: FittingViewProps) {
  const { size, centre, floorHeight, asset, mode, onChange, children } = props;
  const nudge = (event: KeyboardEvent) => {
    // The nudge itself happens in this condition. A key that it turns down keeps its normal effect
    // in the browser and reports no change.
    if (!asset || !nudgeAsset(asset.group, mode, event)) return;
    // Otherwise the arrow and page keys would scroll the page as well.
    event.preventDefault();
    onChange();
  };
  // Without an asset the view leaves the tab order, since keys would have nothing to move. The
  // guides follow the size: at 0.3 m the grid is 0.9 m wide and the axes are 0.15 m long.
  return (
    <div
      role="application"
      aria-label={`3D view. ${keyHint}`}
      tabIndex={asset ? 0 : -1}
      className={styles.view}
      onKeyDown={nudge}
    >
      <Canvas flat frameloop="demand" camera={{ ...camera, position: [...camera.position] }}>
        <color attach="background" args={['#12151c']} />
        <ambientLight intensity={0.8} />
        <directionalLight position={[0.3, 0.6, 0.5]} intensity={1.1} />
        <directionalLight position={[-0.4, 0.3, -0.5]} intensity={0.5} />
        {children}
        {asset && <GizmoAsset group={asset.group} mode={mode} onChange={onChange} />}
        <Grid
          args={[3 * size, 3 * size]}
          position={[0, floorHeight, 0]}
          cellSize={0.02}
          cellThickness={0.5}
          cellColor="#2b3345"
          sectionSize={0.1}
          sectionThickness={1}
          sectionColor="#465069"
          fadeDistance={5 * size}
        />
        <axesHelper key={size} args={[0.5 * size]} />
        <OrbitControls makeDefault enableDamping={false} target={[...centre]} />
        <GizmoHelper alignment="bottom-right" margin={[70, 70]}>
          <GizmoViewport labelColor="white" />
        </GizmoHelper>
      </Canvas>
      <p aria-hidden className={styles.keys}>
        {keyHint}
      </p>
    </div>
  );
}
