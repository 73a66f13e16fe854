/*
 * Tracks placement, starter and name while the wizard is open, then turns them into a draft. Each
 * change returns a new choice, and a name follows the starter until the author edits it.
 */
import type { FilterManifest } from '../../document/filterManifest';
import { draftFromStarter } from '../draft/createShaderDraft';
import { shaderBaseName } from '../draft/draftNames';
import { clampHistoryDelay, historyDelay } from '../draft/history';
import type { ShaderDraft, ShaderPlacement } from '../draft/shaderDraft';
import type { StarterShader } from '../starters/starterShader';
import { defaultStarterForPlacement, findStarterShader } from '../starters/starterShaders';

/** What the first steps of the wizard settle. */
export interface WizardChoice {
  readonly placement: ShaderPlacement;
  readonly starter: StarterShader;
  readonly name: string;
  /** A name of the author's own outlives every other choice. */
  readonly isNameEdited: boolean;
}

/**
 * A starter id that finds nothing falls back to the default of the placement. One that is found is
 * taken as it is, without a comparison with the placement.
 */
export function firstChoice(placement: ShaderPlacement = 'post', starterId = ''): WizardChoice {
  const starter = findStarterShader(starterId) ?? defaultStarterForPlacement(placement);
  return { placement, starter, name: starter.name, isNameEdited: false };
}

export function withStarter(choice: WizardChoice, starter: StarterShader): WizardChoice {
  return { ...choice, starter, name: choice.isNameEdited ? choice.name : starter.name };
}

/**
 * Swaps the starter for the default of the new placement, even if another was picked before. Going
 * through withStarter keeps an edited name.
 */
export function withPlacement(choice: WizardChoice, placement: ShaderPlacement): WizardChoice {
  return withStarter({ ...choice, placement }, defaultStarterForPlacement(placement));
}

/**
 * The starter's file name goes with the starter's own name; once the name is edited, the file name
 * is derived from it instead.
 */
export function chosenFile({ isNameEdited, name, starter }: WizardChoice): string {
  return isNameEdited ? shaderBaseName(name) : starter.file;
}

export function draftFromChoice(
  choice: WizardChoice,
  manifest: FilterManifest | undefined,
): ShaderDraft {
  const { placement, starter, name } = choice;
  const draft = draftFromStarter(starter, placement, { name, file: chosenFile(choice) });
  // Without a manifest the draft keeps the history it was made with. Otherwise the delay comes
  // from the open filter, clamped.
  if (!manifest) return draft;
  return { ...draft, history: { delayFrames: clampHistoryDelay(historyDelay(manifest)) } };
}
