/*
 * Finds the expressions that a VRM 0.x model lists and gives their names to morph targets that
 * have none. Each target first gets a name, its own or a placeholder with its number; expressions
 * then replace only names that begin with morph_. A new GLB is written if at least one name
 * changed, and otherwise the input goes back.
 */
import { asList, asObject, finiteOr } from '../base/json';
import type { GltfDocument, GltfMesh } from './glbJson';
import { listOf, morphTargetCount, morphTargetNames, openGlb } from './readGltf';
import { writeGlb } from './writeGlb';

/** A VRM 0.x expression: the morph targets that it moves. */
interface VrmExpressionGroup {
  readonly name?: string;
  readonly presetName?: string;
  readonly binds?: readonly { readonly mesh?: number; readonly index?: number }[];
}

export function vrmExpressionGroups(json: GltfDocument): readonly VrmExpressionGroup[] {
  const master = asObject(asObject(asObject(json.extensions).VRM).blendShapeMaster);
  return asList(master.blendShapeGroups).map(asObject);
}

/**
 * Keys are in lower case, because the name is lowered before it is looked up.
 */
const arkitNames: ReadonlyMap<string, string> = new Map([
  ['blink_l', 'eyeBlinkLeft'],
  ['blink l', 'eyeBlinkLeft'],
  ['blinkleft', 'eyeBlinkLeft'],
  ['blink_r', 'eyeBlinkRight'],
  ['blink r', 'eyeBlinkRight'],
  ['blinkright', 'eyeBlinkRight'],
  ['viseme a', 'jawOpen'],
  ['a', 'jawOpen'],
  ['viseme o', 'mouthFunnel'],
  ['o', 'mouthFunnel'],
  ['viseme u', 'mouthPucker'],
  ['u', 'mouthPucker'],
]);

/** The face blendshape that drives an expression, or the expression's own name without spaces. */
export function vrmExpressionToArkit(expression: string): string {
  const name = expression.trim();
  // "Blink_L" becomes eyeBlinkLeft, while "Big Smile" isn't listed and becomes Big_Smile, with its
  // capitals kept.
  return arkitNames.get(name.toLowerCase()) ?? name.replaceAll(' ', '_');
}

export interface VrmBakeResult {
  /** The very input when nothing was renamed. */
  readonly data: Uint8Array;
  readonly isVrm: boolean;
  readonly bakedCount: number;
  /** One for each renamed morph target. */
  readonly names: readonly string[];
}

/** Names the nameless morph targets after the expressions that move them. */
export function bakeVrmExpressionNames(bytes: Uint8Array): VrmBakeResult {
  const glb = openGlb(bytes);
  const groups = glb ? vrmExpressionGroups(glb.json) : [];
  const unchanged = { data: bytes, isVrm: groups.length > 0, bakedCount: 0, names: [] };
  if (!glb || groups.length === 0) return unchanged;

  const meshes = listOf(glb.json.meshes);
  const targetNames = meshes.map(completeTargetNames);
  const names: string[] = [];
  for (const { name, presetName, binds } of groups) {
    // An empty name gives way to the preset's name, too.
    const expression = name || presetName;
    if (typeof expression !== 'string') continue;
    const baked = vrmExpressionToArkit(expression);
    for (const bind of listOf(binds).map(asObject)) {
      // A bind without a mesh number looks up -1, finds no slots and is passed over.
      const slots = targetNames[finiteOr(bind.mesh, -1)];
      const slot = finiteOr(bind.index, -1);
      // The first expression to reach a target wins: once morph_3 has become jawOpen, later binds
      // to it are passed over.
      if (!slots?.[slot]?.startsWith('morph_')) continue;
      slots[slot] = baked;
      names.push(baked);
    }
  }
  if (names.length === 0) return unchanged;

  const renamed = meshes.map((mesh, i): GltfMesh => {
    // The list goes by position, so it is written whole, with the placeholders that no expression
    // has replaced.
    const slots = targetNames[i]!;
    return slots.length > 0
      ? { ...mesh, extras: { ...asObject(mesh.extras), targetNames: slots } }
      : mesh;
  });
  const data = writeGlb({ ...glb.json, meshes: renamed }, glb.chunks, glb.version);
  return { data, isVrm: true, bakedCount: names.length, names };
}

function completeTargetNames(mesh: GltfMesh): string[] {
  const given = morphTargetNames(mesh);
  // An empty name counts as none: ['smile', ''] for three targets gives smile, morph_1 and
  // morph_2.
  return Array.from(
    { length: morphTargetCount(mesh) },
    (_, slot) => given[slot] || `morph_${slot}`,
  );
}
