import { stringOr } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { isGame } from '../../document/manifest/gameType';
import { listParameterDecls } from '../../document/parameters/parameterDeclaration';

export interface TextParameter {
  readonly name: string;
  readonly label: string;
  readonly type: string;
}

/** The values that a text can show; of several with one name the first counts. */
export function textParametersOf(manifest: FilterManifest): readonly TextParameter[] {
  const byName = new Map<string, TextParameter>();
  for (const { decl } of listParameterDecls(manifest)) {
    const { name } = decl;
    if (byName.has(name)) continue;
    const type = stringOr(decl.type, 'float');
    byName.set(name, { name, label: stringOr(decl.displayName, name), type });
  }
  return [...byName.values()];
}

/** What a text shows first when it leaves its fixed words. */
export function firstSlot(parameters: readonly TextParameter[]): string {
  return (parameters.find(({ type }) => type === 'string') ?? parameters[0])?.name ?? '';
}

/** Why the value never reaches the text; undefined when it does. */
export function slotError(
  manifest: FilterManifest,
  parameters: readonly TextParameter[],
  slot: string,
): string | undefined {
  const parameter = parameters.find(({ name }) => name === slot);
  if (!parameter) {
    return isGame(manifest) || slot === ''
      ? undefined
      : `No parameter named ${slot}. Add it in Code, or the text renders empty.`;
  }
  return parameter.type === 'string'
    ? undefined
    : `${slot} is a ${parameter.type}. Only a string parameter reaches a text layer, so this renders empty.`;
}

export const textPlacePresets = [
  { value: 'top', label: 'Top', up: 0.88 },
  { value: 'middle', label: 'Middle', up: 0.5 },
  { value: 'bottom', label: 'Bottom', up: 0.15 },
] as const;

/** The preset that a text at this height is closest to. */
export function nearestPlace(up: number): string {
  const distance = (preset: { readonly up: number }) => Math.abs(preset.up - up);
  return textPlacePresets.reduce<(typeof textPlacePresets)[number]>(
    (nearest, preset) => (distance(preset) < distance(nearest) ? preset : nearest),
    textPlacePresets[0],
  ).value;
}
