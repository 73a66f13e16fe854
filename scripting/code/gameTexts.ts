import type { FilterManifest } from '../../document/filterManifest';
import { defaultHudParamNames, gameUiSlots } from '../../document/parameters/gameUiSlots';
import { findHudTextSlots } from '../lua/findHudTextSlots';
import { gameUiSlotParam } from '../lua/recipeNeeds';

/** A text that the game's script writes. */
export interface GameText {
  /** The parameter that a text layer has to show. */
  readonly param: string;
  /** The call that writes it. */
  readonly via: string;
}

/** Calls of `kelvra.ui` write whichever parameter the game binds to their slot. */
export function gameTextsOf(manifest: FilterManifest, script: string): GameText[] {
  const texts = findHudTextSlots(script).map(({ slot, via }) => {
    const bound = via.startsWith('kelvra.ui.')
      ? gameUiSlots.find((ui) => defaultHudParamNames[ui.slot] === slot)
      : undefined;
    return { param: bound ? gameUiSlotParam(manifest, bound.slot) : slot, via };
  });
  return texts.filter(
    ({ param }, index) => texts.findIndex((one) => one.param === param) === index,
  );
}
