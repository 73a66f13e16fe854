import { clampUnit } from '../../base/colour';
import { asList, asObject, finiteOr, isObject, stringOr } from '../../base/json';
import { normaliseMorphName } from '../models/morphNames';

/** The face's values by blendshape name. */
export type BlendshapeScores = Readonly<Record<string, number>>;

/** A blendshape that drives a morph target: its name alone counts once. */
export type MorphBinding = string | { readonly source: string; readonly weight?: number };

/** By the morph target's name. */
export type MorphBindings = Readonly<Record<string, readonly MorphBinding[]>>;

export const morphBindingSource = (binding: MorphBinding): string =>
  typeof binding === 'string' ? binding : stringOr(asObject(binding).source);

export const morphBindingWeight = (binding: MorphBinding): number =>
  typeof binding === 'string' ? 1 : finiteOr(asObject(binding).weight, 1);

export const makeMorphBinding = (source: string, weight: number): MorphBinding =>
  weight === 1 ? source : { source, weight };

/** What a model's entry stores under `blendshapes`; anything malformed in it is left out. */
export function readMorphBindings(stored: unknown): MorphBindings {
  const isBinding = (value: unknown): value is MorphBinding =>
    typeof value === 'string' || (isObject(value) && typeof value.source === 'string');
  return Object.fromEntries(
    Object.entries(asObject(stored)).map(([morph, list]) => [
      morph,
      asList(list).filter(isBinding),
    ]),
  );
}

/** One weight for each morph target, in order. */
export type MorphWeigher = (scores: BlendshapeScores) => number[];

/** Matches the names once, for callers that ask with every frame. */
export function morphWeigher(
  morphNames: readonly string[],
  bindings: MorphBindings = {},
): MorphWeigher {
  const byName = new Map(
    Object.entries(bindings).map(([morph, list]) => [normaliseMorphName(morph), list]),
  );
  const morphs = morphNames.map((morph) => {
    const name = normaliseMorphName(morph);
    const sources = byName.get(name)?.map((binding) => ({
      name: normaliseMorphName(morphBindingSource(binding)),
      weight: morphBindingWeight(binding),
    }));
    return { name, sources: sources ?? [] };
  });
  return (scores) => {
    const score = new Map<string, number>();
    for (const name in scores) score.set(normaliseMorphName(name), scores[name]!);
    const scoreOf = (name: string) => score.get(name) ?? 0;
    return morphs.map(({ name, sources }) => {
      if (sources.length > 0) {
        return Math.max(
          ...sources.map((source) => clampUnit(scoreOf(source.name) * source.weight)),
        );
      }
      return name === 'neutral' ? 0 : clampUnit(scoreOf(name));
    });
  };
}

/** How far each morph target is moved when the face shows these scores. */
export const mapBlendshapeWeights = (
  morphNames: readonly string[],
  scores: BlendshapeScores,
  bindings?: MorphBindings,
): number[] => morphWeigher(morphNames, bindings)(scores);

/** A morph target that nothing drives any more leaves the map. */
export function withMorphBindings(
  bindings: MorphBindings,
  morph: string,
  bound: readonly MorphBinding[],
): MorphBindings {
  const { [morph]: _, ...others } = bindings;
  return bound.length > 0 ? { ...bindings, [morph]: bound } : others;
}
