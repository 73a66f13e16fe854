import { type Ray, Sphere, Vector3 } from 'three';
import type { Vec3 } from '../../../base/json';
import { lightHandleRadius, roundDirection } from './handleGeometry';

const handles = new Sphere(new Vector3(), lightHandleRadius);

/** Where on the handles' sphere a ray points. */
export function pickHandleDirection(ray: Ray): Vec3 {
  const place = new Vector3();
  // A ray that misses the sphere counts where it comes closest to the head.
  if (!ray.intersectSphere(handles, place)) ray.closestPointToPoint(handles.center, place);
  return roundDirection(place.normalize().toArray());
}
