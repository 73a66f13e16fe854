import { AmbientLight, DirectionalLight, Group, Mesh, MeshBasicMaterial, Scene } from 'three';
import { asObject, isObject, type JsonObject } from '../../../../base/json';
import type { FilterManifest } from '../../../../document/filterManifest';
import { listLights, readLighting } from '../../../../document/manifest/lighting';
import { buildHeadOccluderGeometry } from '../../../../scene/geometry/faceGeometries';
import { lightColour, lightIntensity } from '../../../../scene/lightColour';
import { HandShape } from './handShape';
import type { WornModel } from './wornModel';

const occluderGeometry = buildHeadOccluderGeometry();
const occluderMaterial = new MeshBasicMaterial({ colorWrite: false });

/** What shows a surface in its own colour, where filters say 1. */
const fullLight = Math.PI;

/** Models that move together. */
export interface CarriedScene {
  readonly scene: Scene;
  readonly carrier: Group;
  readonly handAnchor: unknown;
  /** Hides what lies behind the hand; null when the filter doesn't ask for it. */
  readonly handShape: HandShape | null;
}

export function buildScene(manifest: FilterManifest, models: readonly WornModel[]): CarriedScene {
  const scene = new Scene();
  const carrier = new Group();
  carrier.matrixAutoUpdate = false;
  carrier.add(...models.map(({ pin }) => pin));
  const [{ handAnchor, isOccluded } = {}] = models;
  if (isOccluded && handAnchor === undefined) {
    const occluder = new Mesh(occluderGeometry, occluderMaterial);
    occluder.frustumCulled = false;
    occluder.renderOrder = Number.NEGATIVE_INFINITY;
    carrier.add(occluder);
  }
  scene.add(carrier, ...buildLights(manifest));
  const isHidden = handAnchor === undefined && hidesBehindHand(asObject(manifest.metadata));
  const handShape = isHidden ? new HandShape() : null;
  if (handShape) scene.add(handShape.mesh);
  return { scene, carrier, handAnchor, handShape };
}

/** What lies on the hand hides as the bare hand does, unless its author says otherwise. */
function hidesBehindHand({ handSurface, ...flags }: JsonObject): boolean {
  const { enabled, surfaceOcclusion } = asObject(handSurface);
  const hasSurface =
    isObject(handSurface) || flags.handSurfaceRequired === true || flags.handUVRequired === true;
  const isSurfaceSolid = hasSurface && enabled !== false && surfaceOcclusion !== false;
  return flags.handOcclusionRequired === true || isSurfaceSolid;
}

/** The scene's lights, which don't turn with the head. */
function buildLights(manifest: FilterManifest) {
  // The surroundings that models mirror give the even light instead, once they are asked for.
  const hasSurroundings = asObject(manifest.reflection).iblEnabled === true;
  const evenLight = hasSurroundings ? 0 : readLighting(manifest).ambientIntensity;
  const ambient = new AmbientLight(0xffffff, evenLight * fullLight);
  const lights = listLights(manifest)
    .filter(({ enabled }) => enabled)
    .map(({ direction, intensity, distance, color, temperatureK }) => {
      const strength = lightIntensity(intensity, distance);
      const light = new DirectionalLight(lightColour(color, temperatureK), strength * fullLight);
      light.position.set(...direction);
      return light;
    });
  return [ambient, ...lights];
}
