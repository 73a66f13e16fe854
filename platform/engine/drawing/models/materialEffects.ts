/*
 * Dresses a model's materials with see-through looks, glowing rims, scan lines and dissolving, as
 * the rules of its entry ask. The constructor matches rules to materials by name, and dress sets
 * the blending, makes the uniforms and adds shader code that reads them. The uniform objects are
 * the link between setup and running: update writes new values into the same objects that the
 * compiled shaders hold. Nothing is recompiled while the filter runs. The materials are changed in
 * place, so the model must own them beforehand.
 */
import {
  AdditiveBlending,
  Box3,
  type IUniform,
  type Material,
  Matrix4,
  type MeshStandardMaterial,
  type Object3D,
  Vector3,
} from 'three';
import { asObject, ownMember, stringOr, type Vec3 } from '../../../../base/json';
import {
  type Dissolve,
  readDissolve,
  readMaterialFx,
  ruleFor,
  winningTarget,
} from '../../../../scene/materialFx';
import type { FilterTriggers } from '../signals/filterTriggers';
import type { TriggerDrive } from '../signals/triggerDrive';
import { changeShader, forEachMesh } from './ownMaterials';

/** What a preset sets where the rule itself says nothing. */
interface Look {
  readonly opacity?: number;
  readonly rimColor?: Vec3;
  readonly rimPower?: number;
  readonly rimStrength?: number;
  /**
   * Turns blending on even where the opacity stays 1, unless the alpha mode is opaque or mask.
   */
  readonly isSeeThrough?: boolean;
  readonly scanLines?: number;
  readonly isAdditive?: boolean;
}

const presets: Readonly<Record<string, Look>> = {
  ghost: { opacity: 0.45, rimColor: [0.55, 0.85, 1], rimStrength: 1.4, isSeeThrough: true },
  hologram: {
    opacity: 0.7,
    rimColor: [0.3, 0.8, 1],
    rimStrength: 0.8,
    isSeeThrough: true,
    scanLines: 1,
  },
  additive: { isAdditive: true, isSeeThrough: true },
};

/** Materials of one model that change while the filter runs. */
export class MaterialEffects {
  /**
   * Pairs the uniform a shader reads with the drive that moves it.
   */
  private readonly dissolving: { readonly progress: IUniform; readonly drive: TriggerDrive }[] = [];
  private readonly clocks: IUniform[] = [];

  /** Gives the model's own materials what the rules of its entry ask for. */
  constructor(model: Object3D, rules: unknown, triggers: FilterTriggers, owner: string) {
    const targets = Object.keys(asObject(rules));
    if (targets.length === 0) return;
    // The bounds and the matrixWorld of the meshes are read below, so both must be up to date
    // first.
    model.updateWorldMatrix(true, true);
    const intoBox = boxSpace(model);
    const seen = new Set<Material>();
    forEachMesh(model, (mesh) => {
      // Takes a vertex from its mesh to world space, and from there to 0..1 across the whole
      // model, so that a dissolve runs over all parts as one.
      const place = intoBox.clone().multiply(mesh.matrixWorld);
      for (const material of [mesh.material].flat()) {
        const target = winningTarget(targets, material.name);
        // Several meshes may share a material. Dressing it twice would multiply its opacity twice
        // and declare the shader's names twice, which doesn't compile.
        if (target === undefined || seen.has(material)) continue;
        seen.add(material);
        const rule = ruleFor(asObject(rules), target);
        this.dress(material as MeshStandardMaterial, rule, place, triggers, owner);
      }
    });
  }

  /**
   * The time is set and not added up, so it has to be a running time; with the length of a step,
   * the scan lines would hardly move.
   */
  update(seconds: number): void {
    for (const { progress, drive } of this.dissolving) progress.value = drive.value;
    for (const clock of this.clocks) clock.value = seconds;
  }

  private dress(
    material: MeshStandardMaterial,
    rule: unknown,
    place: Matrix4,
    triggers: FilterTriggers,
    owner: string,
  ): void {
    const look = asObject(ownMember(presets, stringOr(asObject(rule).preset))) as Look;
    // The rule is spread last, so what it says itself wins over its preset.
    const fx = readMaterialFx({ ...look, ...asObject(rule) });
    // The cutoff of a mask goes by the model's own alpha.
    if (fx.alphaMode !== 'mask') material.opacity *= fx.opacity;
    setAlphaMode(material, fx.alphaMode, look.isSeeThrough === true || fx.opacity < 1);
    // Without depth writing, additive surfaces don't block each other and their light adds up.
    if (look.isAdditive) Object.assign(material, { blending: AdditiveBlending, depthWrite: false });

    const dissolve = readDissolve(rule);
    const uniforms = effectUniforms(fx, look, dissolve, place);
    this.clocks.push(uniforms.fxTime!);
    // A static dissolve keeps the progress that its rule gives. Others follow a trigger, starting
    // from 0, where nothing shows, or from 1, where the model is whole.
    if (dissolve.enabled && !dissolve.isStatic) {
      const start = dissolve.startHidden ? 0 : 1;
      const drive = triggers.drive(dissolve.trigger, owner, start);
      this.dissolving.push({ progress: uniforms.fxProgress!, drive });
    }
    // Runs when the material is compiled. The added code is the same for each rule and the
    // differences lie in the uniforms, so one name for the change is enough.
    changeShader(material, 'effects', (shader) => {
      // Hands over the uniform objects themselves, not copies, which is what lets update reach the
      // shader.
      Object.assign(shader.uniforms, uniforms);
      shader.vertexShader = shader.vertexShader
        .replace('#include <common>', `#include <common>\n${vertexNames}`)
        .replace('#include <begin_vertex>', `#include <begin_vertex>\n${vertexBody}`);
      shader.fragmentShader = shader.fragmentShader
        .replace('#include <common>', `#include <common>\n${fragmentNames}`)
        .replace('#include <opaque_fragment>', `${fragmentBody}\n#include <opaque_fragment>`);
    });
  }
}

function setAlphaMode(material: MeshStandardMaterial, mode: string, isSeeThrough: boolean): void {
  if (mode === 'opaque') Object.assign(material, { transparent: false, alphaTest: 0 });
  else if (mode === 'mask') {
    // A cutoff of 0 counts as unset and becomes 0.5, since it would cut nothing away.
    Object.assign(material, { transparent: false, alphaTest: material.alphaTest || 0.5 });
  } else if (mode === 'blend' || isSeeThrough) material.transparent = true;
}

/** From the model's own space to 0..1 across its bounds. */
function boxSpace(model: Object3D): Matrix4 {
  // Measured in world space. A flat model has no size along one axis, and the lower limit keeps
  // the division below finite.
  const box = new Box3().setFromObject(model);
  const size = box.getSize(new Vector3()).clampScalar(0.0001, Number.POSITIVE_INFINITY);
  // The right-hand matrix acts first: the lowest corner moves to the origin, then the size shrinks
  // to 1. With bounds from 2 to 6, a 3 becomes 0.25.
  return new Matrix4()
    .makeScale(1 / size.x, 1 / size.y, 1 / size.z)
    .multiply(new Matrix4().makeTranslation(box.min.clone().negate()));
}

/**
 * The shader compares fxMode with 1 for planar and treats other numbers as radial; noise needs no
 * test, as its mix covers up the result.
 */
const dissolveModes: Readonly<Record<Dissolve['mode'], number>> = {
  noise: 0,
  planar: 1,
  radial: 2,
};

function effectUniforms(
  fx: ReturnType<typeof readMaterialFx>,
  look: Look,
  dissolve: Dissolve,
  place: Matrix4,
): Record<string, IUniform> {
  // The names must match the uniforms that the shader code declares. In noise mode the mix is
  // forced to 1, so the front consists of noise alone.
  const values = {
    fxRimColour: new Vector3(...(fx.rimColor ?? [0, 0, 0])),
    fxRimPower: fx.rimPower,
    fxRimStrength: fx.rimStrength,
    fxScanLines: look.scanLines ?? 0,
    fxTime: 0,
    fxPlace: place,
    fxDissolves: dissolve.enabled,
    fxProgress: dissolve.progress,
    fxMode: dissolveModes[dissolve.mode],
    fxAxis: new Vector3(...dissolve.axis).normalize(),
    fxCentre: new Vector3(...dissolve.center),
    fxNoiseMix: dissolve.mode === 'noise' ? 1 : dissolve.noiseMix,
    fxNoiseScale: dissolve.noiseScale,
    fxEdgeWidth: dissolve.edgeWidth,
    fxGlowWidth: dissolve.glowWidth,
    fxEdgeGain: dissolve.edgeGain,
    fxEdgeColour: new Vector3(...(dissolve.edgeColor ?? [0, 0, 0])),
    fxInvert: dissolve.invert,
  };
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value }]));
}

const vertexNames = `
uniform mat4 fxPlace;
varying vec3 vFxPlace;`;

/**
 * Uses the position before morphing and skinning, so the pattern sticks to the surface while the
 * model moves.
 */
const vertexBody = 'vFxPlace = (fxPlace * vec4(position, 1.0)).xyz;';

/**
 * The noise blends hashed values from the eight corners of a cell, so it has no seams between
 * cells. For the planar front, reach is how far the box extends from its middle along the axis,
 * which makes the sweep run from 0 to 1: with the axis pointing up, a place at height 0.25 has a
 * front of 0.25.
 */
const fragmentNames = `
uniform vec3 fxRimColour;
uniform float fxRimPower;
uniform float fxRimStrength;
uniform float fxScanLines;
uniform float fxTime;
uniform bool fxDissolves;
uniform float fxProgress;
uniform int fxMode;
uniform vec3 fxAxis;
uniform vec3 fxCentre;
uniform float fxNoiseMix;
uniform float fxNoiseScale;
uniform float fxEdgeWidth;
uniform float fxGlowWidth;
uniform float fxEdgeGain;
uniform vec3 fxEdgeColour;
uniform bool fxInvert;
varying vec3 vFxPlace;

float fxHash(vec3 p) {
  p = fract(p * vec3(0.1031, 0.1030, 0.0973));
  p += dot(p, p.yxz + 33.33);
  return fract((p.x + p.y) * p.z);
}

float fxNoise(vec3 p) {
  vec3 cell = floor(p);
  vec3 f = fract(p);
  f = f * f * (3.0 - 2.0 * f);
  vec2 e = vec2(0.0, 1.0);
  vec4 near = vec4(fxHash(cell), fxHash(cell + e.yxx), fxHash(cell + e.xyx), fxHash(cell + e.yyx));
  vec4 far = vec4(fxHash(cell + e.xxy), fxHash(cell + e.yxy), fxHash(cell + e.xyy), fxHash(cell + e.yyy));
  vec4 layer = mix(near, far, f.z);
  vec2 row = mix(layer.xz, layer.yw, f.x);
  return mix(row.x, row.y, f.y);
}

/** When this place turns solid: 0 first, 1 last. */
float fxFront(vec3 place) {
  float noise = fxNoise(place * fxNoiseScale) * 0.7 + fxNoise(place * fxNoiseScale * 2.3) * 0.3;
  float reach = dot(abs(fxAxis), vec3(0.5));
  float swept = dot(place - 0.5, fxAxis) / max(reach, 0.001) * 0.5 + 0.5;
  float grown = distance(place, fxCentre) / 1.2;
  float front = fxMode == 1 ? swept : grown;
  front = mix(front, noise, fxNoiseMix);
  return fxInvert ? 1.0 - front : front;
}`;

/**
 * Goes in before the chunk that writes the final colour, since it changes outgoingLight and the
 * alpha which that chunk reads. The margin lets the dissolve begin and end outside 0..1, so the
 * glow can clear the model at the end. With a margin of 0.3, progress 0.5 gives a reach of 0.5:
 * fronts above that are discarded, and those just below it glow.
 */
const fragmentBody = `
#ifdef STANDARD
  float fxFacing = abs(dot(normalize(vViewPosition), normal));
  float fxRim = pow(1.0 - fxFacing, fxRimPower);
  outgoingLight += fxRimColour * fxRimStrength * fxRim;
  // Seen at a slant, there is more of it in the way.
  diffuseColor.a = mix(diffuseColor.a, 1.0, 0.8 * (1.0 - fxFacing));
#endif
if (fxScanLines > 0.0) {
  float line = 0.75 + 0.25 * sin(gl_FragCoord.y * 0.9 - fxTime * 7.0);
  diffuseColor.a *= line * (0.92 + 0.08 * sin(fxTime * 31.0));
}
if (fxDissolves) {
  float margin = fxEdgeWidth + fxGlowWidth;
  float reached = mix(-margin, 1.0 + margin, fxProgress);
  float inside = reached - fxFront(vFxPlace);
  if (inside < 0.0) discard;
  float edge = 1.0 - smoothstep(fxEdgeWidth * 0.2, fxEdgeWidth * 0.4, inside);
  float glow = max(edge, exp(-inside / max(fxGlowWidth * 0.4, 0.001)));
  outgoingLight = mix(outgoingLight, fxEdgeColour * fxEdgeGain, min(glow, 1.0) * 0.8);
}`;
