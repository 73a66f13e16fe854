/*
 * Opens the 3D models that a filter lists and draws them over the picture in each frame.
 * openModels loads the entries side by side, reports those it can't use and hands the rest to one
 * ModelStage. The stage sorts them into scenes that move together, and for each frame updates the
 * models, places the scenes on head or hand, renders them and paints the result. The stage owns
 * the models and the hand shapes, and frees them in dispose.
 */
import { PerspectiveCamera } from 'three';
import { asObject } from '../../../../base/json';
import type { ManifestAssetEntry } from '../../../../document/filterManifest';
import { listAssetEntries } from '../../../../document/manifest/assetKeys';
import {
  modelsWithLegacyLighting,
  stripLegacyModelLighting,
} from '../../../../document/manifest/legacyModelLighting';
import { readLighting } from '../../../../document/manifest/lighting';
import { joinPointer } from '../../../../document/manifest/pointer';
import type { FilterSetup } from '../filterSetup';
import type { Frame, Stage } from '../frame';
import { cameraProjection } from '../sight/headPose';
import { placeOnHand } from './handSegment';
import { HeadMovement } from './headMovement';
import { buildScene, type CarriedScene } from './modelScene';
import { WornModel } from './wornModel';

/** The 3D objects on head and hand. */
export async function openModels(setup: FilterSetup): Promise<Stage[]> {
  const { manifest } = setup.files.contents;
  const entries = listAssetEntries(manifest).filter(
    ([, { type, enabled }]) => type === 'model3d' && enabled !== false,
  );
  const litAlone = modelsWithLegacyLighting(stripLegacyModelLighting(manifest, true));
  const opened = entries.map(async ([key, entry]) => {
    const pointer = joinPointer('/assets', key);
    // Only a report: the model is still opened.
    if (litAlone.includes(key)) setup.report({ pointer, reason: 'without its own lighting' });
    const { enabled, mode } = asObject(entry.headAnchor);
    const isOnHead = enabled === true && mode !== 'reference';
    // A head anchor that merely serves as a reference doesn't count as a place, so such a model is
    // left out.
    if (entry.gameWorld === true && !isOnHead) {
      setup.report({ pointer, reason: 'only its script knows where it is' });
      return null;
    }
    try {
      // The await matters: without it a failure would get past this catch and make Promise.all
      // reject, losing the other models too.
      return await WornModel.open(setup, entry as ManifestAssetEntry, pointer);
    } catch (error) {
      setup.reportFailure(pointer, error);
      return null;
    }
  });
  const models = (await Promise.all(opened)).filter((model) => model !== null);
  // Without models there is no stage, so the filter does no 3D work in its frames.
  return models.length > 0 ? [new ModelStage(setup, models)] : [];
}

class ModelStage implements Stage {
  private readonly camera = new PerspectiveCamera();
  private readonly scenes: readonly CarriedScene[];
  private readonly toneMapping;
  private readonly movement = new HeadMovement();

  constructor(
    private readonly setup: FilterSetup,
    private readonly models: readonly WornModel[],
  ) {
    const { manifest } = setup.files.contents;
    this.toneMapping = readLighting(manifest).toneMapping;
    // What the head can't hide is drawn last, over everything else.
    const onHead = models.filter(({ handAnchor }) => handAnchor === undefined);
    // buildScene reads the anchor and the occlusion from a group's first model, so a group must
    // agree on both. Hand models stand alone because each has its own anchor: two occluded hats,
    // open glasses and a ring make three scenes.
    const groups = [
      onHead.filter(({ isOccluded }) => isOccluded),
      onHead.filter(({ isOccluded }) => !isOccluded),
      ...models.filter((model) => !onHead.includes(model)).map((model) => [model]),
    ];
    this.scenes = groups
      .filter((group) => group.length > 0)
      .map((group) => buildScene(manifest, group));
  }

  draw(frame: Frame): void {
    const { face, hand, composite } = frame;
    // Comes before the models, which read the speeds, and also runs without a face, so that the
    // old pose is forgotten.
    this.movement.update(face.pose?.matrix ?? null, frame.step);
    for (const model of this.models) model.update(frame, this.movement);
    const { picture } = composite;
    const { width, height } = picture;
    const shown = this.scenes.flatMap(({ scene, carrier, handAnchor, handShape }) => {
      const isOnHand = handAnchor !== undefined;
      // Scenes whose hand or face isn't seen are left out of this frame.
      if (isOnHand ? !hand.isTracked : !face.pose) return [];
      // The carrier doesn't update its matrix by itself, so what is copied here stays.
      carrier.matrix.copy(
        isOnHand ? placeOnHand(handAnchor, hand, width, height) : face.pose!.matrix,
      );
      handShape?.follow(hand, width, height);
      return [scene];
    });
    if (shown.length === 0) return;
    this.camera.projectionMatrix.copy(cameraProjection(width / height));
    // The projection is set directly, so three.js doesn't work out its inverse.
    this.camera.projectionMatrixInverse.copy(this.camera.projectionMatrix).invert();
    const drawn = this.setup.three.draw(shown, this.camera, picture, this.toneMapping);
    // 3D pictures have their bottom row first.
    const box = { centreX: width / 2, centreY: height / 2, width, height: -height };
    // The negative height turns the picture over.
    this.setup.painter.paint(picture, drawn, box);
  }

  dispose(): void {
    // The head occluder's geometry and the occluding materials are shared between scenes and are
    // not freed here.
    for (const model of this.models) model.dispose();
    for (const { handShape } of this.scenes) handShape?.dispose();
  }
}
