import type { Mesh, Object3D } from 'three';
import { asList, finiteOr, nonEmptyStringOr, ownMember } from '../../base/json';
import { type BlendshapeScores, type MorphBindings, morphWeigher } from './morphBindings';

/** Morphs follow the face's scores through their bindings, or the author's own sliders. */
export type MorphDriveMode = 'clip' | 'manual';

/** By the morph target's name. */
export type MorphWeights = Readonly<Record<string, number>>;

export interface MorphDrive {
  readonly driveMode: MorphDriveMode;
  readonly scores: BlendshapeScores;
  readonly manualWeights: MorphWeights;
}

interface MorphSlot {
  readonly influences: number[];
  readonly slot: number;
  /** The model's own weight. */
  readonly rest: number;
  /** Place of the slot's name among the model's morph names. */
  readonly name: number;
}

/** Moves a model's morph targets as the face take or the author's sliders say. */
export class MorphDriver {
  readonly names: readonly string[];
  readonly #slots: readonly MorphSlot[];
  #weigh: (scores: BlendshapeScores) => readonly number[];
  #drivenBy: unknown;
  #weights: readonly number[] = [];

  constructor(model: Object3D) {
    const names: string[] = [];
    const slots: MorphSlot[] = [];
    model.traverse((part) => {
      const { morphTargetInfluences: influences = [] } = part as Mesh;
      // The loader merely numbers nameless targets; everywhere else they are called "morph_<n>".
      const given = asList(part.userData.targetNames);
      for (let slot = 0; slot < influences.length; slot++) {
        const name = nonEmptyStringOr(given[slot], `morph_${slot}`);
        if (!names.includes(name)) names.push(name);
        slots.push({ influences, slot, rest: influences[slot]!, name: names.indexOf(name) });
      }
    });
    this.names = names;
    this.#slots = slots;
    this.#weigh = morphWeigher(names);
  }

  bind(bindings: MorphBindings): void {
    this.#weigh = morphWeigher(this.names, bindings);
    this.#drivenBy = undefined;
  }

  /** Gives a weight for each name; nothing while the model is left to its own clip. */
  update({ driveMode, scores, manualWeights }: MorphDrive): readonly number[] | undefined {
    const source = driveMode === 'manual' ? manualWeights : scores;
    if (source !== this.#drivenBy) {
      // Once let go of, the model must not keep its last pose.
      for (const { influences, slot, rest } of this.#weights.length > 0 ? this.#slots : []) {
        influences[slot] = rest;
      }
      this.#drivenBy = source;
      this.#weights =
        driveMode === 'manual'
          ? this.names.map((name) => finiteOr(ownMember(manualWeights, name), 0))
          : Object.keys(scores).length > 0
            ? this.#weigh(scores)
            : [];
    }
    if (this.#weights.length === 0) return undefined;
    for (const { influences, slot, name } of this.#slots) influences[slot] = this.#weights[name]!;
    return this.#weights;
  }
}
