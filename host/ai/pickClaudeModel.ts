import type { AiChatMessage } from '../../bridge/aiRecords';
import type { AiSettings } from './settings';

const consideredPrompts = 4;

/** Placing things in space takes the strongest model. */
const spatialWords = [
  /\b(?:3d|align|aligned|realign|reposition|helmet|hats?|glasses|goggles|visor|crown|antlers|horns|headset|earrings?)\b/,
  /\b(?:fit|position|place|pin|sit|mount)\b[^.]*\b(?:head|face|model|hat|helmet)\b/,
];

/** So does writing code, to a lesser degree. */
const smartWords = [
  /\b(?:shader|glsl|game|lua|animation|from scratch|animate[ds]?|spring[- ]?bone)\b/,
  /\bbuild\b[^.]*\b(?:filter|effect|model)\b/,
];

/** The cheapest model that is up to what the author's last prompts are about. */
export function pickClaudeModel(
  messages: readonly AiChatMessage[],
  { claude }: Pick<AiSettings, 'claude'>,
): string {
  if (claude.fixedModel) return claude.fixedModel;
  const prompts = messages.filter(({ role }) => role === 'user').slice(-consideredPrompts);
  const text = prompts.map((prompt) => (prompt.text ?? '').toLowerCase()).join('  ');
  if (spatialWords.some((words) => words.test(text))) return claude.spatialModel;
  if (smartWords.some((words) => words.test(text))) return claude.smartModel;
  return claude.fastModel;
}
