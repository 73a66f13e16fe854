/*
 * Lays the mask's artwork over the reference face, with either a plain material or the mask's own
 * shader. The geometry and materials are built while rendering, and the frame callback then fills
 * in picture, tint, opacity and time. Artwork comes from the open mask editor first, then from the
 * asset. The same texture may serve both materials, so its colour space is set to suit the one in
 * use.
 */
import { useLayoutEffect, useMemo, useRef } from 'react';
import {
  type BufferGeometry,
  Color,
  DoubleSide,
  FrontSide,
  type Mesh,
  MeshBasicMaterial,
  NoColorSpace,
  ShaderMaterial,
  SRGBColorSpace,
  type Texture,
  Vector2,
} from 'three';
import { finiteOr, nonEmptyStringOr, stringOr } from '../../../base/json';
import type { FaceMaskBlock } from '../../../document/filterManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import { buildFaceMeshGeometry, OvalGeometry } from '../../geometry/faceGeometries';
import { customMaskShader, maskSurfaceMode, maskUvMode, placeMaskArtwork } from '../../maskSurface';
import { useMotion, useRedraw } from '../redraw';
import { useDisposable } from '../useDisposable';
import { useAssetTexture, useLiveMaskTexture, useWhiteTexture } from './maskTextures';

interface FaceMaskOverlayProps {
  readonly config: FaceMaskBlock;
  readonly asset: ProjectAsset | undefined;
}

/** The filter's face mask on the reference face, as it lies on a tracked one. */
export function FaceMaskOverlay({ config, asset }: FaceMaskOverlayProps) {
  const mesh = useRef<Mesh>(null);
  const geometry = useMaskGeometry(config);
  const liveTexture = useLiveMaskTexture();
  const assetTexture = useAssetTexture(asset);
  const white = useWhiteTexture();
  const side = config.doubleSided === true ? DoubleSide : FrontSide;
  const shaderMaterial = useShaderMaterial(config, side);
  const plainMaterial = useDisposable(() => new MeshBasicMaterial(commonLook), []);

  // A missing or empty tint falls back to white, which leaves the artwork's colours as they are.
  const tint = useMemo(
    () => new Color(nonEmptyStringOr(config.tintColor, '#ffffff')),
    [config.tintColor],
  );
  const opacity = finiteOr(config.opacity, 1);

  useRedraw();
  useMotion((seconds, { size }) => {
    if (!mesh.current) return false;
    // Asked for in each frame, since a clip's current texture changes without a new render.
    const artwork: Texture | undefined = liveTexture ?? assetTexture();
    if (artwork) readColours(artwork, shaderMaterial ? NoColorSpace : SRGBColorSpace);
    // The plain material has nothing to show without artwork, while a shader may draw a picture
    // all by itself.
    mesh.current.visible = Boolean(artwork || shaderMaterial);
    if (shaderMaterial) {
      const { uTexture, uTint, uOpacity, uTime, uResolution } =
        shaderMaterial.uniforms as MaskUniforms;
      // A shader that multiplies by the texture still gets its full colour from white.
      uTexture.value = artwork ?? white;
      // Three holds the tint in linear values, but this shader's output goes to the screen
      // unconverted, so it needs sRGB ones.
      uTint.value.copyLinearToSRGB(tint);
      uOpacity.value = opacity;
      // Adds up the frames' seconds, so the time begins at 0 with each newly made material.
      uTime.value += seconds;
      uResolution.value.set(size.width, size.height);
    } else {
      plainMaterial.map = artwork ?? white;
      plainMaterial.color = tint;
      plainMaterial.opacity = opacity;
      plainMaterial.side = side;
    }
    // True only while the picture changes by itself, which the plain material's settings never do.
    return shaderMaterial !== null && runsOnTime(shaderMaterial);
  });
  // Hidden until its first frame: drawn before, the material would be compiled without a picture.
  return (
    <mesh
      ref={mesh}
      visible={false}
      geometry={geometry}
      material={shaderMaterial ?? plainMaterial}
    />
  );
}

/** A shader of the mask's own writes what it reads straight to the screen. */
function readColours(texture: Texture, colorSpace: string): void {
  // Leaving early matters, as this runs in each frame and would otherwise upload the texture again
  // and again.
  if (texture.colorSpace === colorSpace) return;
  texture.colorSpace = colorSpace;
  // One that still waits for its picture is uploaded once that is there.
  if (texture.version > 0) texture.needsUpdate = true;
}

/**
 * Searches the source text, so a mere mention of the name counts as well.
 */
const runsOnTime = ({ vertexShader, fragmentShader }: ShaderMaterial) =>
  `${vertexShader}${fragmentShader}`.includes('uTime');

const commonLook = {
  transparent: true,
  depthWrite: false,
  toneMapped: false,
  // The head has the same surface, and would show through in patches.
  polygonOffset: true,
  polygonOffsetFactor: -1,
  polygonOffsetUnits: -4,
} as const;

function useMaskGeometry(config: FaceMaskBlock): BufferGeometry {
  const isOval = maskSurfaceMode(config) === 'ovalCurved';
  const uvMode = maskUvMode(config);
  const geometry = useDisposable(
    () => (isOval ? OvalGeometry() : buildFaceMeshGeometry(uvMode)),
    [isOval, uvMode],
  );
  // A copy of the coordinates as built. Placing starts from these each time; starting from the
  // placed ones would add each move to the one before.
  const untouched = useMemo(() => Float32Array.from(geometry.attributes.uv!.array), [geometry]);
  const { position, rotation, scale, flipUvY } = config;
  // A layout effect, so that the artwork is in place before the browser paints the change.
  useLayoutEffect(() => {
    const uv = geometry.attributes.uv!;
    const place = { position, rotation, scale, flipUvY };
    placeMaskArtwork(untouched, uv.array as Float32Array, place);
    // Three uploads a changed attribute again only when told to.
    uv.needsUpdate = true;
  }, [geometry, untouched, position, rotation, scale, flipUvY]);
  return geometry;
}

interface MaskUniforms {
  readonly uTexture: { value: Texture | null };
  readonly uTint: { value: Color };
  readonly uOpacity: { value: number };
  readonly uTime: { value: number };
  readonly uResolution: { value: Vector2 };
  readonly [name: string]: { value: unknown };
}

/**
 * ShaderMaterial itself declares uv, position and the matrices used here. A fragment shader finds
 * the coordinates in vUv.
 */
const plainVertexShader = `varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/** Made anew only for other sources or sides, so that the shader's time runs on through all else. */
function useShaderMaterial(
  config: FaceMaskBlock,
  side: typeof FrontSide | typeof DoubleSide,
): ShaderMaterial | null {
  const fragmentShader = customMaskShader(config);
  const given = stringOr(config.vertexShader);
  // A vertex shader of nothing but spaces counts as none.
  const vertexShader = given.trim() === '' ? plainVertexShader : given;
  return useDisposable(() => {
    // Without a fragment shader there is no material, and the mask falls back to the plain one.
    if (fragmentShader === undefined) return null;
    console.log('[FaceMaskOverlay] compiling shader len', fragmentShader.length);
    // Starting values only: the frame callback writes to these objects, so a new tint or opacity
    // needs no new material.
    const uniforms: MaskUniforms = {
      uTexture: { value: null },
      uTint: { value: new Color() },
      uOpacity: { value: 1 },
      uTime: { value: 0 },
      uResolution: { value: new Vector2() },
    };
    return new ShaderMaterial({ ...commonLook, side, vertexShader, fragmentShader, uniforms });
  }, [vertexShader, fragmentShader, side]);
}
