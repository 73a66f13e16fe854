/*
 * Shows the mask on a 3D face that can be painted, orbited and lit. The same geometry is drawn up
 * to three times: the plain face, the paint, and a shading pass that darkens the paint. Painting
 * and orbiting share the left button, which works because the paint surface catches a press on the
 * face before the camera controls get it. The canvas draws on demand, so whatever changes the
 * picture has to ask for a frame.
 */
import { OrbitControls } from '@react-three/drei';
import { Canvas } from '@react-three/fiber';
import { useMemo, useRef, useState } from 'react';
import {
  AddEquation,
  CustomBlending,
  DoubleSide,
  DstColorFactor,
  OneFactor,
  OneMinusSrcAlphaFactor,
  ZeroFactor,
} from 'three';
import { buildFaceMeshGeometry } from '../../scene/geometry/faceGeometries';
import { Button } from '../../ui/controls/Button';
import { IconButton } from '../../ui/controls/IconButton';
import { Slider } from '../../ui/controls/Slider';
import { useCssVariables } from '../../ui/theme/cssVariables';
import { isBrushTool } from '../mask/maskBrush';
import { paintObstacle, useMaskEditor } from '../mask/maskEditor';
import { MaskPaintSurface } from './MaskPaintSurface';
import styles from './MaskViews.module.css';
import { MaskResetIcon } from './maskIcons';

/**
 * Defined once, so that the hook gets the same array on each render.
 */
const surfaceColour = ['--edge-2'] as const;
const backdrops = ['var(--stage)', 'var(--well)', 'var(--card)'];
/**
 * Takes the place of a mesh's own ray test and reports no hit, so the face below and the shading
 * above stay out of picking.
 */
const pickNothing = () => null;

/** The mask on the canonical face. */
export function MaskFaceView({ resetNonce }: { readonly resetNonce: number }) {
  // Wraps the canvas, so that the paint surface can listen one level above it.
  const viewRef = useRef<HTMLDivElement>(null);
  // Part of the canvas's key, together with the parent's nonce. A change in either, such as from
  // "2-0" to "2-1", mounts a new canvas with the camera at its start.
  const [resets, setResets] = useState(0);
  // Keeps the view marked as painting until the stroke ends, even if the tool changes in the
  // middle.
  const [isStroking, setStroking] = useState(false);
  const [isShadingOpen, setShadingOpen] = useState(false);
  // Serves as the opacity of the shading pass. At 0 that pass isn't drawn at all.
  const [shading, setShading] = useState(0.55);
  const [backdrop, setBackdrop] = useState(0);
  const paints = useMaskEditor(({ tool }) => isBrushTool(tool));
  // A text that says why painting is held up, shown in place of the hint, or nothing when painting
  // can go ahead.
  const obstacle = useMaskEditor(paintObstacle);

  // The light intensities carry a factor of π because the diffuse shading in three.js divides by
  // it. The flat setting turns tone mapping off, which would shift the colours.
  return (
    <div
      ref={viewRef}
      data-paints={paints || isStroking || undefined}
      className={styles.view}
      style={{ background: backdrops[backdrop] }}
    >
      <Canvas
        key={`${resetNonce}-${resets}`}
        role="img"
        aria-label="The mask on the face"
        frameloop="demand"
        flat
        gl={{ antialias: true, alpha: true }}
        camera={{ fov: 40, near: 0.1, far: 500, position: [0, 0, 46] }}
        className={styles.scene}
        onContextMenu={(event) => event.preventDefault()}
      >
        <ambientLight intensity={0.42 * Math.PI} />
        <directionalLight position={[14, 12, 20]} intensity={1.05 * Math.PI} />
        <directionalLight position={[-16, 2, 12]} intensity={0.38 * Math.PI} />
        <directionalLight position={[0, 10, -16]} intensity={0.55 * Math.PI} />
        <FaceSurfaces shading={shading} viewRef={viewRef} onStrokeChange={setStroking} />
        <OrbitControls
          makeDefault
          enableDamping={false}
          minDistance={10}
          maxDistance={200}
          zoomSpeed={0.9}
        />
      </Canvas>
      <span className={styles.topLabel}>
        {paints
          ? (obstacle ?? 'Drag on the face to paint · Alt-drag, or drag empty space, to orbit')
          : 'Drag to orbit · right-drag pans · wheel zooms'}
      </span>
      <div className={styles.viewControls}>
        {isShadingOpen && (
          <Slider
            aria-label="Lighting over the painted surface. Drop to zero to judge exact colours."
            title="Lighting over the painted surface. Drop to zero to judge exact colours."
            min={0}
            max={0.85}
            step={0.05}
            value={shading}
            onChange={setShading}
            format={(value) => value.toFixed(2)}
            className={styles.shading}
          />
        )}
        {isShadingOpen && <output className={styles.shadingValue}>{shading.toFixed(2)}</output>}
        <Button aria-pressed={isShadingOpen} onClick={() => setShadingOpen(!isShadingOpen)}>
          Shading
        </Button>
        <Button onClick={() => setBackdrop((backdrop + 1) % backdrops.length)}>Backdrop</Button>
        <IconButton
          label="Reset the camera"
          title="Reset the camera"
          onClick={() => setResets(resets + 1)}
        >
          <MaskResetIcon />
        </IconButton>
      </div>
    </div>
  );
}

interface FaceSurfacesProps {
  readonly shading: number;
  readonly viewRef: React.RefObject<HTMLDivElement | null>;
  readonly onStrokeChange: (isStroking: boolean) => void;
}

/** The face under the paint, the paint, and the light over it. */
function FaceSurfaces({ shading, viewRef, onStrokeChange }: FaceSurfacesProps) {
  // Built once and shared by all the meshes, so that they match point for point. Only their depth
  // differs: -0.05 for the face, 0 for the paint and 0.02 for the shading, which keeps them from
  // flickering through each other.
  const geometry = useMemo(() => buildFaceMeshGeometry('canonical'), []);
  // The material needs a real colour, as WebGL can't resolve a CSS variable.
  const colour = useCssVariables(surfaceColour)['--edge-2'];
  // The shading has to be drawn last, since it multiplies what is already there. With opacity a
  // and light l, the blend gives paint × (l × a + 1 - a). At an opacity of 0.55 and a light of 0.4
  // the factor is 0.22 + 0.45 = 0.67, so a channel of 0.8 drops to about 0.54.
  return (
    <>
      <mesh geometry={geometry} position={[0, 0, -0.05]} raycast={pickNothing}>
        <meshStandardMaterial color={colour} roughness={0.62} metalness={0.02} side={DoubleSide} />
      </mesh>
      <MaskPaintSurface geometry={geometry} viewRef={viewRef} onStrokeChange={onStrokeChange} />
      {shading > 0 && (
        <mesh geometry={geometry} position={[0, 0, 0.02]} renderOrder={2} raycast={pickNothing}>
          {/*
            Darkens the paint as light falls off, and leaves the view's transparency alone. The grey
            makes up for the lights, so that the brightest spot shows the paint as it is.
          */}
          <meshStandardMaterial
            color="#d8d8d8"
            roughness={0.55}
            metalness={0}
            side={DoubleSide}
            transparent
            premultipliedAlpha
            opacity={shading}
            depthWrite={false}
            blending={CustomBlending}
            blendEquation={AddEquation}
            blendSrc={DstColorFactor}
            blendDst={OneMinusSrcAlphaFactor}
            blendSrcAlpha={ZeroFactor}
            blendDstAlpha={OneFactor}
          />
        </mesh>
      )}
    </>
  );
}
