/*
 * Turns environment variables into the assistant's settings and fills in defaults. Where || picks
 * the default, a variable set to an empty string counts as unset. One model variable covers both
 * Claude and Gemini, and one backend variable replaces both the Claude and the worker address.
 */
import { consoleBaseUrl } from '../consoleAddress';

type Settings = Readonly<Record<string, string | undefined>>;

/** What the environment says of the assistant. Read it afresh for each run. */
export function aiSettings(env: Settings = process.env) {
  const { KELVRA_AI_MODEL: model, KELVRA_AI_BACKEND_URL: backend } = env;
  // The token limit falls back to 16000 for 0 and for text that is no number.
  return {
    provider: (env.KELVRA_AI_PROVIDER || 'claude').toLowerCase(),
    key: env.KELVRA_AI_KEY?.trim() ?? '',
    claude: {
      url: backend || `${consoleBaseUrl}/customer/studio/ai/messages`,
      /** Set: every run uses it, whatever it is about. */
      fixedModel: model || undefined,
      defaultModel: model || 'claude-opus-5-5',
      fastModel: env.KELVRA_AI_MODEL_FAST || 'claude-haiku-5-5',
      smartModel: env.KELVRA_AI_MODEL_SMART || 'claude-sonnet-5-5',
      spatialModel: env.KELVRA_AI_MODEL_SPATIAL || 'claude-opus-5-5',
      effort: env.KELVRA_AI_EFFORT || 'medium',
      maxTokens: Number(env.KELVRA_AI_MAX_TOKENS) || 16_000,
    },
    worker: {
      url: backend || `${env.KELVRA_CONSOLE_API || workerBaseUrl}/customer/studio/ai/chat`,
    },
    gemini: {
      apiBase: env.KELVRA_GEMINI_API || 'https://generativelanguage.googleapis.com/v1beta',
      model: model || 'gemini-3-flash-preview',
    },
  };
}

export type AiSettings = ReturnType<typeof aiSettings>;

/**
 * Read only when aiSettings runs, so it may stand below it.
 */
const workerBaseUrl = 'https://worker.kelvra.example/api/v1';

export const geminiKeyPage = 'https://aistudio.google.com/apikey';
