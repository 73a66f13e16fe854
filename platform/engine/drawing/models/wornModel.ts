/*
 * Opens a model from a manifest entry, hangs it on a pin and moves it each frame. Opening loads
 * and prepares the object, nests it as pin, place and object, and builds the helpers that animate
 * it; the constructor then notes the rest position and turn. An update runs the animation first
 * and places the model last, since placing needs a face pose and the animation does not. The
 * loaded scene goes to the setup's files with a disposer of its own, so disposing here frees just
 * what was made for this one model.
 */
import {
  Euler,
  Group,
  type Material,
  MathUtils,
  type MeshStandardMaterial,
  type Object3D,
  Quaternion,
  Vector3,
} from 'three';
import {
  asList,
  asObject,
  finiteOr,
  type JsonObject,
  stringOr,
  type Vec3,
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
import { disposeModel, loadModel } from '../../../../scene/rig/loadModel';
import { readMorphBindings } from '../../../../scene/rig/morphBindings';
import { MorphDriver } from '../../../../scene/rig/morphDriver';
import { placeModel } from '../../../../scene/rig/placement';
import { disposeSkeletons, prepareModel } from '../../../../scene/rig/prepareModel';
import { SpringPhysics } from '../../../../scene/rig/springPhysics';
import type { FilterSetup } from '../filterSetup';
import type { Frame } from '../frame';
import type { FaceReading } from '../sight/faceReading';
import { environmentMap, hasEnvironment } from './environment';
import type { HeadMovement } from './headMovement';
import { MaterialEffects } from './materialEffects';
import { ModelClip } from './modelClip';
import { takeOwnMaterials } from './ownMaterials';
import { Shine } from './shine';
import { SkinGlue } from './skinGlue';

/** A 3D object on its pin, with all that moves in it. */
export class WornModel {
  /**
   * Each update starts again from this rest position; adding to the live one would let the model
   * drift away.
   */
  private readonly pinPlace: Vector3;
  /**
   * The entry's own rotation, kept because a turn gain overwrites the quaternion of the place
   * group.
   */
  private readonly placeTurn: Quaternion;

  private constructor(
    readonly pin: Group,
    /** Within the pin. */
    private readonly place: Group,
    /** How much of the head's turns it takes along, when not all. */
    private readonly turnGain: Vec3 | null,
    readonly isOccluded: boolean,
    /** Undefined for what the head carries. */
    readonly handAnchor: unknown,
    /** Follows the skin in every part, or in one piece with some points of the face. */
    private readonly followed: SkinGlue | readonly number[],
    private readonly materials: readonly Material[],
    private readonly effects: MaterialEffects,
    private readonly shine: Shine | null,
    private readonly clip: ModelClip,
    private readonly morphs: MorphDriver | null,
    private readonly springs: SpringPhysics | null,
  ) {
    this.pinPlace = pin.position.clone();
    this.placeTurn = place.quaternion.clone();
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
    const materials = takeOwnMaterials(object);
    const effects = new MaterialEffects(object, entry.material, setup.triggers, pointer);
    const shine = reflect(setup, materials, pointer);
    const order = finiteOr(entry.renderOrder, 0);
    // In three.js a mesh does not take over the renderOrder of its parent, so every part has to
    // carry the number itself.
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
    // Both groups must be in place before the constructor call below: SkinGlue measures the
    // model's corners against the face where they stand now, and the constructor copies the pin's
    // position as its rest.
    pin.add(place);
    const isGlued = handAnchor === undefined && asObject(anchor).glue === true;
    const followed = followedPoints(anchor);
    const { triggers } = setup;
    // Arguments are evaluated in order, so SkinGlue has swapped the meshes' geometries for clones
    // before the clip, the morphs and the springs are built on the object. A glued entry without
    // points to follow gets the empty list instead and stays still on its pin.
    return new WornModel(
      pin,
      place,
      readTurnGain(entry),
      entry.faceOcclusion !== false,
      handAnchor,
      isGlued && followed.length > 0 ? new SkinGlue(pin, materials) : followed,
      materials,
      effects,
      shine,
      new ModelClip(object, loaded.clips, entry.animation, triggers, pointer),
      openMorphs(setup, entry, object),
      openSprings(entry, object),
    );
  }

  update(frame: Frame, movement: HeadMovement): void {
    const { face, seconds, signals, step } = frame;
    this.shine?.update(frame);
    this.effects.update(seconds);
    this.clip.update(step);
    this.morphs?.update({ driveMode: 'clip', scores: signals.all(), manualWeights: {} });
    // A long gap between frames counts as 0.05 seconds at most: a step of 0.2 after a stall moves
    // the springs by 0.05, which keeps them from leaping.
    this.springs?.update(Math.min(step, 0.05), movement, true);
    const { followed, pin, pinPlace } = this;
    // Without a face the animation above still runs, while the pin and the place keep their last
    // position and turn.
    if (!face.pose) return;
    if (this.turnGain) {
      const turn = gainedTurn(face, this.turnGain);
      // The product applies the entry's own rotation first and the correction for the head's turn
      // after it.
      this.place.quaternion.copy(turn).multiply(this.placeTurn);
    }
    if (followed instanceof SkinGlue) {
      followed.follow(face.pose);
      // The glue moves the corners in the vertex shader; shifting the pin as well would count the
      // skin's movement twice.
      return;
    }
    pin.position.copy(pinPlace);
    // Adds the mean movement of the points. If three points moved up by 0.3, 0.6 and 0, the pin
    // rises by 0.1 + 0.2 + 0 = 0.3. With no points the loop never runs, so there is no division by
    // zero.
    for (const point of followed) {
      const moved = face.pose.placeOnHead(point).sub(canonicalPlace(point));
      pin.position.addScaledVector(moved, 1 / followed.length);
    }
  }

  dispose(): void {
    for (const material of this.materials) material.dispose();
    if (this.followed instanceof SkinGlue) this.followed.dispose();
    disposeSkeletons(this.pin);
  }
}

const canonicalPlace = (point: number) => new Vector3(...CANONICAL_FACE_VERTICES[point]!);

/**
 * Picks the points of the face that carry the pin. Switching following off beats everything, then
 * a known preset beats a triangle, and a triangle beats a single vertex. An empty list means that
 * the model moves with the head alone.
 */
function followedPoints(anchor: unknown): readonly number[] {
  const { follow, vertex, triangle } = asObject(anchor);
  if (follow === false) return [];
  const preset = FACE_ANCHOR_PRESETS.find(({ id }) => id === anchorPresetId(anchor));
  if (preset) return preset.vertices ?? [];
  // The triangle list is flat, with three entries to a triangle: index 5 gives the entries 15, 16
  // and 17. A missing index becomes -3 and falls through to the vertex, while one past the end
  // yields an empty slice.
  const corners = finiteOr(asObject(triangle).index, -1) * 3;
  if (corners >= 0) return CANONICAL_FACE_TRIANGLES.slice(corners, corners + 3);
  return typeof vertex === 'number' && CANONICAL_FACE_VERTICES[vertex] ? [vertex] : [];
}

/** A game can have its props turn more or less than the head that carries them. */
function readTurnGain({ gameWorld, headAnchor }: ManifestAssetEntry): Vec3 | null {
  if (gameWorld !== true) return null;
  const { followRotation, rotationGain } = asObject(headAnchor);
  // Switching rotation off wins over any gain that the entry states as well.
  const gain = followRotation === false ? [0, 0, 0] : rotationGain;
  const [pitch, yaw, roll] = vec3Or(gain, [1, 1, 1]);
  // A gain of one on each axis changes nothing, so null spares the work in every update and leaves
  // the place at its rest turn.
  return pitch === 1 && yaw === 1 && roll === 1 ? null : [pitch, yaw, roll];
}

/** Seen from the head, which has made the whole turn already. */
function gainedTurn({ pose, turns }: FaceReading, gain: Vec3): Quaternion {
  // The angles are in degrees, in the order pitch, yaw, roll. A yaw of 40 with a gain of 0.5 asks
  // for 20.
  const [x, y, z] = turns.map((angle, axis) => MathUtils.degToRad(angle * gain[axis]!));
  const wanted = new Quaternion().setFromEuler(new Euler(x, y, z, 'YXZ'));
  // Undoes the head's turn and then applies the wanted one, so a gain of zero cancels the head's
  // rotation. The caller has made sure that there is a pose.
  return new Quaternion().setFromRotationMatrix(pose!.matrix).invert().multiply(wanted);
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
    // The first joint's figures stand for the whole chain. The empty default covers a chain
    // without joints, and a joint given as a bare name has no figures, so the fallbacks give 0.65
    // * 30 = 19.5 and 0.4 * 10 = 4.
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

/** Gives each material what the filter, or the model itself, has it mirror. */
function reflect(
  setup: FilterSetup,
  materials: readonly Material[],
  pointer: string,
): Shine | null {
  const { manifest } = setup.files.contents;
  const { iblEnabled, environment, iblIntensity, ...more } = readModelReflection(manifest, pointer);
  if (iblEnabled && !hasEnvironment(environment)) {
    setup.report({ pointer, reason: 'without its imported surroundings' });
  }
  const envMap = iblEnabled ? environmentMap(setup.three, environment) : null;
  const metallic = more.matcapEnabled ? more.matcapStrength : 0;
  const live = more.liveReflectEnabled ? more.envReflect : 0;
  // With both strengths at zero there is no Shine, and the materials' shaders stay as they are.
  const shine = metallic > 0 || live > 0 ? new Shine(metallic, live) : null;
  for (const material of materials) {
    // The spliced code reads metalnessFactor, which three.js declares in the shader of standard
    // materials, physical ones included, but not in that of basic ones.
    if (!(material as MeshStandardMaterial).isMeshStandardMaterial) continue;
    Object.assign(material, { envMap, envMapIntensity: iblIntensity });
    shine?.polish(material);
  }
  return shine;
}
