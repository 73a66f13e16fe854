/*
 * Renders the preview of the helmet effect as a JPEG: the helmet is built, given a translucent
 * glowing material and worn in a portrait. The material extends three.js's physical shader with a
 * dissolve, which cuts the helmet along an axis and lights up the cut. Its settings come from the
 * manifest entry that also places the model, so the picture follows the template.
 */
import { type Box3, Group, MeshPhysicalMaterial } from 'three';
import manifest from '../../templates/loki_magic/manifest.json';
import { canvasFile, scaled } from './canvasFile';
import { buildHelmet, helmetPlacement } from './helmet';
import { dark, previewSize, takePortrait } from './portrait';

const ghost = manifest.assets.loki_helmet.material.Material_41;
/** The moment of the picture: the last of the helmet is just arriving. */
const revealed = 1.03;

export function lokiPreview(): Promise<Uint8Array> {
  const helmet = buildHelmet();
  // The dissolve measures in the geometry's own space. The placement below changes only the mesh's
  // transform, so this box still fits the positions the shader sees.
  helmet.geometry.computeBoundingBox();
  helmet.material = ghostMaterial(helmet.geometry.boundingBox!);
  helmet.applyMatrix4(helmetPlacement());
  const worn = new Group().add(helmet);
  const { picture } = takePortrait({
    looks: dark,
    shirt: '#1f3a30',
    backdrop: ['#2f5a4a', '#0b1a18'],
    worn,
    turn: 14,
    rimLight: '#8dffb0',
    keyLight: 1.7,
    frame: { height: 44, middle: 8.6 },
  });
  return canvasFile(scaled(picture, previewSize.width, previewSize.height), 'image/jpeg');
}

/** The ghost preset with its rim light, cut along the plane that the dissolve moves. */
function ghostMaterial({ min, max }: Box3): MeshPhysicalMaterial {
  const material = new MeshPhysicalMaterial({
    color: '#c79a4b',
    metalness: 0.9,
    roughness: 0.3,
    transparent: true,
    opacity: ghost.opacity,
    envMapIntensity: 1.6,
  });
  const { dissolve } = ghost;
  // Four decimals turn 1 into 1.0000, which GLSL reads as a float.
  const list = (values: readonly number[]) => values.map((value) => value.toFixed(4)).join(', ');
  material.onBeforeCompile = (shader) => {
    // `vPlace` carries the untransformed position to the fragment shader. A `replace` that finds
    // no match changes nothing and raises no error, so these include names must exist in
    // three.js's shader.
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nvarying vec3 vPlace;')
      .replace('#include <begin_vertex>', '#include <begin_vertex>\nvPlace = position;');
    // `box` runs from 0 to 1 through the bounding box and `along` is its share along the axis.
    // With an axis of 0, 1, 0 the top has `along` 1 and 0.03 `left`, so it is kept but glows. The
    // glow is full at the cut and down to about 0.08 one `glowWidth` away.
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying vec3 vPlace;')
      .replace(
        '#include <emissivemap_fragment>',
        `vec3 box = (vPlace - vec3(${list(min.toArray())})) / vec3(${list(max.clone().sub(min).toArray())});
        float along = dot(box - 0.5, vec3(${list(dissolve.axis)})) + 0.5;
        float left = ${revealed} - along;
        if (left < 0.0) discard;
        float rim = pow(1.0 - abs(dot(normalize(vViewPosition), normal)), ${ghost.rimPower.toFixed(2)});
        totalEmissiveRadiance += vec3(${list(ghost.rimColor)}) * rim * ${ghost.rimStrength} * 1.6;
        float edge = exp(-left / ${dissolve.glowWidth} * 2.5);
        totalEmissiveRadiance += vec3(${list(dissolve.edgeColor)}) * edge * ${(dissolve.edgeGain / 2).toFixed(1)};`,
      );
  };
  return material;
}
