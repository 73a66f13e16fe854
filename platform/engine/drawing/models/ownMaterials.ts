import type { Material, Mesh, Object3D, WebGLProgramParametersWithUniforms } from 'three';

/**
 * Gives a model copies of its materials: models of one file share theirs, from one filter to the next
 * too, and each may look different.
 */
export function takeOwnMaterials(model: Object3D): readonly Material[] {
  const copies = new Map<Material, Material>();
  const copy = (material: Material) => {
    const known = copies.get(material) ?? material.clone();
    copies.set(material, known);
    return known;
  };
  forEachMesh(model, (mesh) => {
    mesh.material = Array.isArray(mesh.material) ? mesh.material.map(copy) : copy(mesh.material);
  });
  return [...copies.values()];
}

export function forEachMesh(model: Object3D, visit: (mesh: Mesh) => void): void {
  model.traverse((part) => {
    if ((part as Mesh).isMesh) visit(part as Mesh);
  });
}

/** Changes the material's shaders on top of what others have changed. The name tells the change. */
export function changeShader(
  material: Material,
  name: string,
  change: (shader: WebGLProgramParametersWithUniforms) => void,
): void {
  const before = material.onBeforeCompile;
  const key = material.customProgramCacheKey();
  material.onBeforeCompile = (shader, renderer) => {
    before.call(material, shader, renderer);
    change(shader);
  };
  material.customProgramCacheKey = () => `${key} ${name}`;
}
