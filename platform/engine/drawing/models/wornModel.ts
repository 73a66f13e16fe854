import { Group, type Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from 'three';
import {
  asList,
  asObject,
  finiteOr,
  type JsonObject,
  stringOr,
  vec3Or,
} from '../../../../base/json';
import type { ManifestAssetEntry } from '../../../../document/filterManifest';
import { isHandAnchored } from '../../../../document/manifest/anchors';
import {
  anchorPresetId,
  FACE_ANCHOR_PRESETS,
} from '../../../../document/manifest/faceAnchorPresets';
import { readEntryScale } from '../../../../document/manifest/modelEntries';
import { readModelReflection } from '../../../../document/manifest/reflection';
import {
  CANONICAL_FACE_TRIANGLES,
  CANONICAL_FACE_VERTICES,
} from '../../../../scene/geometry/canonicalFaceMesh';
import { pinPlacement } from '../../../../scene/geometry/pinPlacement';
import { readMorphBindings } from '../../../../scene/panels/blendshapes/morphBindings';
import { disposeModel, loadModel } from '../../../../scene/viewport/models/loadModel';
import { MorphDriver } from '../../../../scene/viewport/models/morphDriver';
import { placeModel } from '../../../../scene/viewport/models/placement';
import { prepareModel } from '../../../../scene/viewport/models/prepareModel';
import { SpringPhysics } from '../../../../scene/viewport/models/springPhysics';
import type { FilterSetup } from '../filterSetup';
import type { Frame } from '../frame';
import { environmentMap, hasEnvironment } from './environment';
import type { HeadMovement } from './headMovement';
import { MaterialEffects } from './materialEffects';
import { ModelClip } from './modelClip';

/** A 3D object on its pin, with all that moves in it. */
export class WornModel {
  private readonly pinPlace: Vector3;

  private constructor(
    readonly pin: Group,
    readonly isOccluded: boolean,
    /** Undefined for what the head carries. */
    readonly handAnchor: unknown,
    /** The points of the face that carry the pin along. */
    private readonly followed: readonly number[],
    private readonly effects: MaterialEffects,
    private readonly clip: ModelClip,
    private readonly morphs: MorphDriver | null,
    private readonly springs: SpringPhysics | null,
  ) {
    this.pinPlace = pin.position.clone();
  }

  static async open(
    setup: FilterSetup,
    entry: ManifestAssetEntry,
    pointer: string,
  ): Promise<WornModel> {
    const bytes = setup.files.bytes(stringOr(entry.file));
    const loaded = await setup.files.part(
      'model',
      bytes,
      () => loadModel(bytes),
      ({ scene }) => disposeModel(scene),
    );
    const { object } = prepareModel(loaded.scene, {});
    const effects = new MaterialEffects(object, entry.material, setup.triggers, pointer);
    reflect(setup, object, pointer);
    const order = finiteOr(entry.renderOrder, 0);
    object.traverse((part) => {
      part.renderOrder = order;
    });

    const handAnchor = isHandAnchored(entry) ? entry.handAnchor : undefined;
    // The hand carries a model without a pin of its own.
    const anchor = handAnchor === undefined ? entry.faceAnchor : 'canonical';
    const { position, orientation, offsets } = pinPlacement(anchor);
    const pin = new Group();
    pin.position.set(...position);
    if (orientation) pin.quaternion.copy(orientation);
    if (asObject(anchor).glue === true) {
      setup.report({ pointer, reason: 'it moves as one piece, not with the skin' });
    }
    const place = new Group();
    placeModel(
      place,
      {
        position: vec3Or(entry.position, [0, 0, 0]),
        rotation: vec3Or(entry.rotation, [0, 0, 0]),
        scale: readEntryScale(entry),
      },
      offsets,
    );
    place.add(object);
    pin.add(place);
    const { triggers } = setup;
    return new WornModel(
      pin,
      entry.faceOcclusion !== false,
      handAnchor,
      followedPoints(anchor),
      effects,
      new ModelClip(object, loaded.clips, entry.animation, triggers, pointer),
      openMorphs(setup, entry, object),
      openSprings(entry, object),
    );
  }

  update({ face, seconds, signals, step }: Frame, movement: HeadMovement): void {
    this.effects.update(seconds);
    this.clip.update(step);
    this.morphs?.update({ driveMode: 'clip', scores: signals.all(), manualWeights: {} });
    this.springs?.update(Math.min(step, 0.05), movement, true);
    const { followed, pin, pinPlace } = this;
    if (!face.pose || followed.length === 0) return;
    pin.position.copy(pinPlace);
    for (const point of followed) {
      const moved = face.pose.placeOnHead(point).sub(canonicalPlace(point));
      pin.position.addScaledVector(moved, 1 / followed.length);
    }
  }

  dispose(): void {
    this.effects.dispose();
  }
}

const canonicalPlace = (point: number) => new Vector3(...CANONICAL_FACE_VERTICES[point]!);

function followedPoints(anchor: unknown): readonly number[] {
  const { follow, vertex, triangle } = asObject(anchor);
  if (follow === false) return [];
  const preset = FACE_ANCHOR_PRESETS.find(({ id }) => id === anchorPresetId(anchor));
  if (preset) return preset.vertices ?? [];
  const corners = finiteOr(asObject(triangle).index, -1) * 3;
  if (corners >= 0) return CANONICAL_FACE_TRIANGLES.slice(corners, corners + 3);
  return typeof vertex === 'number' && CANONICAL_FACE_VERTICES[vertex] ? [vertex] : [];
}

/** Without the filter's flag no phone reads the expressions that would move them. */
function openMorphs(
  { files }: FilterSetup,
  { blendshapes }: ManifestAssetEntry,
  model: Object3D,
): MorphDriver | null {
  if (asObject(files.contents.manifest.metadata).blendshapesRequired !== true) return null;
  const morphs = new MorphDriver(model);
  if (morphs.names.length === 0) return null;
  morphs.bind(readMorphBindings(blendshapes));
  return morphs;
}

function openSprings({ springBones }: ManifestAssetEntry, model: Object3D): SpringPhysics | null {
  const { enabled, chains, driverScale } = asObject(springBones);
  if (enabled !== true) return null;
  const boneGroups = asList(chains).map((chain) => {
    const joints = asList(asObject(chain).joints).map((joint) =>
      typeof joint === 'string' ? { bone: joint } : asObject(joint),
    );
    const [{ stiffness, dragForce } = {}] = joints as JsonObject[];
    return {
      bones: joints.map(({ bone }) => bone),
      limit: asObject(chain).limit,
      // The chains' own figures count in parts of a frame, the springs in seconds.
      stiffness: finiteOr(stiffness, 0.65) * 30,
      damping: finiteOr(dragForce, 0.4) * 10,
    };
  });
  return new SpringPhysics(model, { boneGroups, wind: finiteOr(driverScale, 1) * 0.3 });
}

/** Gives each material the surroundings that the filter, or the model itself, asks for. */
function reflect(setup: FilterSetup, model: Object3D, pointer: string): void {
  const { manifest } = setup.files.contents;
  const reflection = readModelReflection(manifest, pointer);
  const { iblEnabled, environment, iblIntensity, matcapStrength, envReflect } = reflection;
  const missing = [
    iblEnabled && !hasEnvironment(environment) && 'its imported surroundings',
    reflection.matcapEnabled && matcapStrength > 0 && 'its metallic shine',
    reflection.liveReflectEnabled && envReflect > 0 && 'the camera’s reflection',
  ].filter(Boolean);
  if (missing.length > 0) setup.report({ pointer, reason: `without ${missing.join(' and ')}` });
  const envMap = iblEnabled ? environmentMap(setup.three, environment) : null;
  model.traverse((part) => {
    for (const material of [(part as Mesh).material ?? []].flat() as MeshStandardMaterial[]) {
      if (material.isMeshStandardMaterial)
        Object.assign(material, { envMap, envMapIntensity: iblIntensity });
    }
  });
}
