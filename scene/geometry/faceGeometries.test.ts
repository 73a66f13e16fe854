/*
 * Checks the two UV layouts of the face mesh, and the size, direction and first log line of the
 * oval fan.
 */
import { expect, it, vi } from 'vitest';
import { buildFaceMeshGeometry, OvalGeometry } from './faceGeometries';

const uvAt = (geometry: ReturnType<typeof buildFaceMeshGeometry>, vertex: number) => {
  const uv = geometry.getAttribute('uv');
  return [uv.getX(vertex), uv.getY(vertex)].map((value) => Number(value.toFixed(5)));
};

it('maps the face by its published layout, or flat from the front', () => {
  const [canonical, generated] = [buildFaceMeshGeometry('canonical'), buildFaceMeshGeometry()];
  expect([10, 152].map((vertex) => uvAt(canonical, vertex))).toEqual([
    [0.50002, 0.10705],
    [0.49998, 0.95445],
  ]);
  // Vertices 10 and 152 lie at the top and bottom bounds, so v falls from 1 to 0 here, while the
  // canonical v rises.
  expect([10, 152, 1].map((vertex) => uvAt(generated, vertex))).toEqual([
    [0.5, 1],
    [0.5, 0],
    [0.5, 0.46852],
  ]);
});

it('spans the oval with a flat fan that faces the front', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const oval = OvalGeometry();
  expect(log.mock.calls[0]).toEqual(['[OvalGeometry] Using AVERAGE Z:', '0.96', 'cm']);
  expect(oval.index!.count).toBe(36 * 3);
  const normals = oval.getAttribute('normal');
  // Normals follow the winding, so a reversed fan would give −1.
  for (let i = 0; i < normals.count; i++) expect(normals.getZ(i)).toBeCloseTo(1);
  // The ring takes indices 0 to 35, which makes 36 the centre.
  expect(uvAt(oval, 36)).toEqual([0.5, 0.5]);
  log.mockRestore();
});
