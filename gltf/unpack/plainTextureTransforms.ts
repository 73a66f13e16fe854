import { asList, asObject, finiteOr, isObject, isSameJson, type JsonObject } from '../../base/json';
import type { GltfDocument, GltfPrimitive } from '../glbJson';
import { objectsOf } from '../readGltf';
import type { ModelParts } from './modelParts';
import { readNumbers } from './widenNumbers';

export const textureTransform = 'KHR_texture_transform';

/** How a material's textures lie on its surface. */
interface Placement {
  readonly texCoord: number;
  readonly offset: readonly number[];
  readonly scale: readonly number[];
}

/**
 * Packed models keep texture coordinates as whole numbers and have each material scale them back.
 * Here the coordinates themselves are scaled, so that no program needs to know of that.
 */
export function plainTextureTransforms(json: GltfDocument, parts: ModelParts): GltfDocument {
  // Variants show one shape in several materials.
  if (asObject(json.extensions).KHR_materials_variants) return json;
  const placements = objectsOf(json.materials).map(commonPlacement);
  const moved = new Map<string, number>();
  const place = (primitive: GltfPrimitive): GltfPrimitive => {
    const material = finiteOr(primitive.material, -1);
    const placement = placements[material];
    const name = `TEXCOORD_${placement?.texCoord}`;
    const index = primitive.attributes?.[name];
    const accessor = parts.accessors[index ?? -1];
    if (!placement || index === undefined || !accessor) return primitive;
    const { offset, scale } = placement;
    const isInPlace = offset.every((value) => value === 0) && scale.every((value) => value === 1);
    if (isInPlace) return primitive;
    const key = `${index} ${material}`;
    if (!moved.has(key)) {
      const values = readNumbers(accessor, parts).map(
        (value, i) => offset[i % 2]! + scale[i % 2]! * value,
      );
      const { min, max, ...rest } = accessor;
      moved.set(key, parts.add(rest, new Uint8Array(values.buffer)));
    }
    return { ...primitive, attributes: { ...primitive.attributes, [name]: moved.get(key)! } };
  };
  return {
    ...json,
    materials:
      json.materials &&
      objectsOf(json.materials).map((material, index) =>
        placements[index] ? (withoutTransforms(material) as JsonObject) : material,
      ),
    meshes: objectsOf(json.meshes).map((mesh) => ({
      ...mesh,
      primitives: objectsOf(mesh.primitives).map(place),
    })),
  };
}

/** None where the textures lie differently, or are turned: the material keeps its say there. */
function commonPlacement(material: JsonObject): Placement | undefined {
  const textures = texturesIn(material).map((texture) => {
    const transform = asObject(asObject(texture.extensions)[textureTransform]);
    const texCoord = texture.texCoord ?? 0;
    // A transform may choose other coordinates than its texture; such a one is no plain placement.
    return { ...transform, texCoord: (transform.texCoord ?? texCoord) === texCoord && texCoord };
  });
  const [first] = textures;
  if (!first || !textures.every((other) => isSameJson(other, first))) return undefined;
  const { texCoord, offset = [0, 0], scale = [1, 1], rotation = 0 } = first as JsonObject;
  const numbers = [texCoord, ...asList(offset), ...asList(scale)];
  if (rotation !== 0 || numbers.length !== 5 || !numbers.every(Number.isFinite)) return undefined;
  const [set, ...placement] = numbers as readonly number[];
  return { texCoord: set!, offset: placement.slice(0, 2), scale: placement.slice(2) };
}

/** Whatever names a texture by its number, in extensions, too. */
function texturesIn(value: unknown): readonly JsonObject[] {
  if (!isObject(value)) return [];
  return typeof value.index === 'number' ? [value] : Object.values(value).flatMap(texturesIn);
}

function withoutTransforms(value: unknown): unknown {
  if (!isObject(value)) return value;
  const { [textureTransform]: _, ...rest } = value;
  return Object.fromEntries(
    Object.entries(rest).map(([name, member]) => [name, withoutTransforms(member)]),
  );
}
