import { BufferAttribute, BufferGeometry, DoubleSide, Mesh, MeshBasicMaterial } from 'three';
import { handCorners, handTriangles } from '../sight/handMesh';
import type { HandReading } from '../sight/handReading';
import { focalLengthFor } from '../sight/headPose';

/** Leaves its depth and no colour, so that nothing shows behind it. */
const material = new MeshBasicMaterial({ colorWrite: false, side: DoubleSide });

/** A hand that is seen before a face is nearer than all that the head wears. */
const distance = 5;

/** The hand's outline, right in front of the camera. */
export class HandShape {
  readonly mesh = new Mesh(new BufferGeometry(), material);

  constructor() {
    this.mesh.geometry.setIndex([...handTriangles]);
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = Number.NEGATIVE_INFINITY;
  }

  follow(hand: HandReading, width: number, height: number): void {
    this.mesh.visible = hand.isTracked;
    if (!hand.isTracked) return;
    const corners = handCorners(hand.points, width / height, 1);
    const scale = distance / focalLengthFor(height);
    for (let at = 0; at < corners.length; at += 3) {
      corners[at] = (corners[at]! - 0.5) * width * scale;
      corners[at + 1] = (0.5 - corners[at + 1]!) * height * scale;
      corners[at + 2] = -distance;
    }
    const { geometry } = this.mesh;
    const places = geometry.getAttribute('position') as BufferAttribute | undefined;
    if (places) places.copyArray(corners).needsUpdate = true;
    else geometry.setAttribute('position', new BufferAttribute(corners, 3));
  }

  dispose(): void {
    this.mesh.geometry.dispose();
  }
}
