import {
  DataTexture,
  Float32BufferAttribute,
  FloatType,
  type IUniform,
  type Material,
  Matrix3,
  type Mesh,
  type Object3D,
  RGBAFormat,
  Vector3,
} from 'three';
import { CANONICAL_FACE_VERTICES } from '../../../../scene/geometry/canonicalFaceMesh';
import type { HeadPose } from '../sight/headPose';
import { changeShader, forEachMesh } from './ownMaterials';

const pointCount = CANONICAL_FACE_VERTICES.length;
const canonicalPoints = CANONICAL_FACE_VERTICES.map((place) => new Vector3(...place));
/** Points of the face that carry a corner of the model along; their numbers fit one attribute. */
const carriers = 4;

/** Stretches a model with the skin that it lies on. */
export class SkinGlue {
  /** How far each point of the face has moved on the head, in centimetres. */
  private readonly moves = new Float32Array(pointCount * 4);
  private readonly texture = new DataTexture(this.moves, pointCount, 1, RGBAFormat, FloatType);
  private readonly uniforms: Record<string, IUniform> = {
    glueMoves: { value: this.texture },
    glueTurn: { value: new Matrix3() },
  };
  private readonly geometries: { dispose(): void }[] = [];

  /** The model must be in its place on the head, with the materials its own. */
  constructor(model: Object3D, materials: readonly Material[]) {
    model.updateWorldMatrix(true, true);
    forEachMesh(model, (mesh) => {
      mesh.geometry = mesh.geometry.clone();
      this.geometries.push(mesh.geometry);
      bindToFace(mesh);
    });
    for (const material of materials) {
      changeShader(material, 'glue', (shader) => {
        Object.assign(shader.uniforms, this.uniforms);
        shader.vertexShader = shader.vertexShader
          .replace('#include <common>', `#include <common>\n${names}`)
          .replace('#include <project_vertex>', `#include <project_vertex>\n${body}`);
      });
    }
  }

  follow(pose: HeadPose): void {
    canonicalPoints.forEach((place, point) => {
      pose
        .placeOnHead(point)
        .sub(place)
        .toArray(this.moves, point * 4);
    });
    this.texture.needsUpdate = true;
    (this.uniforms.glueTurn!.value as Matrix3).setFromMatrix4(pose.matrix);
  }

  dispose(): void {
    this.texture.dispose();
    for (const geometry of this.geometries) geometry.dispose();
  }
}

/** Notes for each corner the nearest points of the face, and how much each of them counts. */
function bindToFace(mesh: Mesh): void {
  const { geometry } = mesh;
  const count = geometry.getAttribute('position')?.count ?? 0;
  const points = new Float32Array(count * carriers);
  const shares = new Float32Array(count * carriers);
  const place = new Vector3();
  for (let corner = 0; corner < count; corner += 1) {
    mesh.getVertexPosition(corner, place).applyMatrix4(mesh.matrixWorld);
    const near = nearestPoints(place);
    // The first one left out counts nothing, so that neighbours never part.
    const reach = near[carriers]!.distance;
    const weights = near
      .slice(0, carriers)
      .map(({ distance }) => ((reach - distance) / Math.max(distance, 0.001)) ** 2);
    const sum = weights.reduce((total, weight) => total + weight, 0);
    weights.forEach((weight, at) => {
      points[corner * carriers + at] = near[at]!.point;
      shares[corner * carriers + at] = sum > 0 ? weight / sum : 1 / carriers;
    });
  }
  geometry.setAttribute('gluePoints', new Float32BufferAttribute(points, carriers));
  geometry.setAttribute('glueShares', new Float32BufferAttribute(shares, carriers));
}

/** One more than carry the corner, the nearest first. */
function nearestPoints(place: Vector3) {
  const near: { point: number; distance: number }[] = [];
  canonicalPoints.forEach((canonical, point) => {
    const distance = canonical.distanceTo(place);
    if (near.length > carriers && distance >= near[carriers]!.distance) return;
    const at = near.findIndex((other) => other.distance > distance);
    near.splice(at < 0 ? near.length : at, 0, { point, distance });
    if (near.length > carriers + 1) near.pop();
  });
  return near;
}

const names = `
uniform highp sampler2D glueMoves;
uniform mat3 glueTurn;
attribute vec4 gluePoints;
attribute vec4 glueShares;`;

const body = `
vec3 glueMove = vec3(0.0);
for (int i = 0; i < ${carriers}; i++) {
  glueMove += texelFetch(glueMoves, ivec2(int(gluePoints[i] + 0.5), 0), 0).xyz * glueShares[i];
}
mvPosition.xyz += glueTurn * glueMove;
gl_Position = projectionMatrix * mvPosition;`;
