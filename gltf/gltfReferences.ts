/*
 * Knows each place in a glTF document where an accessor or a buffer view is referred to by index,
 * and rebuilds the document with those indices passed through a callback. The same walk serves to
 * collect references, with a callback that returns its argument, and to renumber them. This is
 * complete only for known extensions, so `hasKnownExtensionsOnly` has to be asked before any entry
 * is removed. Objects on the way are copied, not changed.
 */
import { isObject } from '../base/json';
import type { GltfDocument } from './glbJson';
import { listOf } from './readGltf';

/** Gives the new index for an old one. */
type MapIndex = (index: number) => number;

/** Extensions that refer to no accessor, buffer view or byte, by the start of their names. */
const plainExtensions = [
  'EXT_texture_',
  'FB_ngon_encoding',
  'KHR_animation_pointer',
  'KHR_lights_punctual',
  'KHR_materials_',
  'KHR_mesh_quantization',
  'KHR_node_visibility',
  'KHR_texture_',
  'KHR_xmp_json_ld',
  'VRM',
];

/** Extensions whose references the functions below know. */
const mappedExtensions = [
  'EXT_mesh_gpu_instancing',
  'EXT_meshopt_compression',
  'KHR_draco_mesh_compression',
];

/** False when the document holds an extension that may refer to data in ways unknown here. */
export function hasKnownExtensionsOnly(value: unknown): boolean {
  // A list that starts with a number is taken for plain numbers and not walked, which spares long
  // lists of weights or joints.
  if (Array.isArray(value)) {
    return typeof value[0] === 'number' || value.every(hasKnownExtensionsOnly);
  }
  if (!isObject(value)) return true;
  // Looks for `extensions` at every depth, since nodes, primitives, views and even extensions can
  // carry their own.
  const { extensions } = value;
  const names = isObject(extensions) ? Object.keys(extensions) : [];
  // One unknown name anywhere makes the whole result false. `KHR_materials_unlit` passes by its
  // start, `EXT_meshopt_compression` by its full name.
  return (
    names.every(
      (name) =>
        mappedExtensions.includes(name) || plainExtensions.some((start) => name.startsWith(start)),
    ) && Object.values(value).every(hasKnownExtensionsOnly)
  );
}

/**
 * Changes one index in a copy. Without a number there, the item itself comes back, so an absent
 * member isn't added and a null item passes through.
 */
const mapMember = <Item extends object>(item: Item, member: keyof Item, map: MapIndex): Item => {
  const index = item?.[member];
  return typeof index === 'number' ? { ...item, [member]: map(index) } : item;
};

/**
 * For records of name to index, such as `{ POSITION: 3, NORMAL: 4 }`. Values that aren't numbers
 * stay, and so does anything that isn't a record.
 */
const mapValues = (record: unknown, map: MapIndex) =>
  isObject(record)
    ? Object.fromEntries(
        Object.entries(record).map(([name, index]) => [
          name,
          typeof index === 'number' ? map(index) : index,
        ]),
      )
    : record;

/** Edits one extension of an object that carries it. */
function mapExtension<Item extends { readonly [member: string]: unknown }>(
  item: Item,
  name: string,
  edit: (extension: Readonly<Record<string, unknown>>) => object,
): Item {
  const extensions = item?.extensions;
  const extension = isObject(extensions) ? extensions[name] : undefined;
  // Other extensions of the item are carried over; an item without this one is returned as it is.
  return isObject(extension)
    ? { ...item, extensions: { ...(extensions as object), [name]: edit(extension) } }
    : item;
}

/**
 * An absent list stays absent, so mapping doesn't put empty lists into the document, which glTF
 * forbids.
 */
const mapList = <Item>(list: readonly Item[] | undefined, edit: (item: Item) => Item) =>
  list && listOf(list).map(edit);

/** The document with every reference to an accessor changed. */
export const mapAccessorReferences = (json: GltfDocument, map: MapIndex): GltfDocument => ({
  ...json,
  meshes: mapList(json.meshes, (mesh) => ({
    ...mesh,
    primitives: mapList(mesh?.primitives, (primitive) => ({
      ...mapMember(primitive, 'indices', map),
      attributes: mapValues(primitive?.attributes, map) as Record<string, number>,
      targets: mapList(
        primitive?.targets,
        (target) => mapValues(target, map) as Record<string, number>,
      ),
    })),
  })),
  skins: mapList(json.skins, (skin) => mapMember(skin, 'inverseBindMatrices', map)),
  animations: mapList(json.animations, (clip) => ({
    ...clip,
    samplers: mapList(clip?.samplers, (sampler) =>
      mapMember(mapMember(sampler, 'input', map), 'output', map),
    ),
  })),
  nodes: mapList(json.nodes, (node) =>
    mapExtension(node, 'EXT_mesh_gpu_instancing', (instancing) => ({
      ...instancing,
      attributes: mapValues(instancing.attributes, map),
    })),
  ),
});

/** The document with every reference to a buffer view changed. */
export const mapViewReferences = (json: GltfDocument, map: MapIndex): GltfDocument => ({
  ...json,
  accessors: mapList(json.accessors, (accessor) => ({
    ...mapMember(accessor, 'bufferView', map),
    sparse: accessor?.sparse && {
      ...accessor.sparse,
      indices: accessor.sparse.indices && mapMember(accessor.sparse.indices, 'bufferView', map),
      values: accessor.sparse.values && mapMember(accessor.sparse.values, 'bufferView', map),
    },
  })),
  images: mapList(json.images, (image) => mapMember(image, 'bufferView', map)),
  meshes: mapList(json.meshes, (mesh) => ({
    ...mesh,
    primitives: mapList(mesh?.primitives, (primitive) =>
      mapExtension(primitive, 'KHR_draco_mesh_compression', (draco) =>
        mapMember(draco, 'bufferView', map),
      ),
    ),
  })),
});
