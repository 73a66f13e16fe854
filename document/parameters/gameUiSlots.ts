/** The texts that a game shows on screen: members of `game.ui`, each naming a parameter. */
export const gameUiSlots = [
  { slot: 'scoreText', label: 'Game score' },
  { slot: 'counterText', label: 'Game counter' },
  { slot: 'statusText', label: 'Game status' },
  { slot: 'countdownText', label: 'Game countdown' },
] as const;

export type GameUiSlot = (typeof gameUiSlots)[number]['slot'];

/** The parameter that the runtime writes when `game.ui` names none. */
export const defaultHudParamNames: Readonly<Record<GameUiSlot, string>> = {
  scoreText: 'scoreText',
  counterText: 'livesText',
  statusText: 'statusText',
  countdownText: 'countdownText',
};
