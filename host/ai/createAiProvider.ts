/*
 * Decides which provider answers and with which credential. The table holds what differs between
 * the providers, and the functions look up the kind by its id, then either the session token or a
 * saved key. A new provider needs its entry in the table, and its id in the AiProvider type.
 */
import { getSessionToken } from '../account/sessionStorage';
import { readAiKey } from './apiKeys';
import { ClaudeProvider } from './claude/claudeProvider';
import { GeminiProvider } from './geminiProvider';
import type { AiProvider } from './provider';
import { type AiSettings, aiSettings, geminiKeyPage } from './settings';
import { WorkerProvider } from './workerProvider';

interface ProviderKind {
  /** Runs on the author's account; otherwise on a key of the author's own. */
  readonly usesAccount?: true;
  /** Names the models in use. */
  readonly label: (settings: AiSettings) => string;
  readonly create: (credential: string, settings: AiSettings, model?: string) => AiProvider;
}

const kinds: Readonly<Record<AiProvider['id'], ProviderKind>> = {
  claude: {
    usesAccount: true,
    label: ({ claude: { fixedModel, fastModel, smartModel, spatialModel } }) =>
      fixedModel ?? `${[fastModel, smartModel, spatialModel].join(' / ')} (auto)`,
    // The default model steps in when the caller names none.
    create: (token, { claude }, model = claude.defaultModel) =>
      new ClaudeProvider(token, model, claude),
  },
  cloudflare: {
    usesAccount: true,
    label: () => 'gemma-4 (worker)',
    create: (token, { worker }) => new WorkerProvider(token, worker.url),
  },
  gemini: {
    label: ({ gemini }) => gemini.model,
    create: (key, { gemini }) => new GeminiProvider(key, gemini),
  },
};

export function findProviderKind(id: string): ProviderKind | undefined {
  // The id may be any string, so inherited names such as "toString" must not pass for providers.
  return Object.hasOwn(kinds, id) ? kinds[id as AiProvider['id']] : undefined;
}

export function findCredential(id: string): string | undefined {
  // An unknown id is treated like a provider with a key of its own.
  return findProviderKind(id)?.usesAccount ? getSessionToken() : readAiKey(id);
}

/** What the settings ask for, or why it can't be had. The model is for the provider that has several. */
export function createAiProvider(model?: string): AiProvider | { readonly error: string } {
  const settings = aiSettings();
  const { provider } = settings;
  const kind = findProviderKind(provider);
  const credential = findCredential(provider);
  // This comes before the check of the kind. An unknown provider is therefore reported as a
  // missing key first, and by its name only once a key is found.
  if (!credential) return { error: kind?.usesAccount ? signInFirst : noKey };
  return (
    kind?.create(credential, settings, model) ?? {
      error: `Unknown KELVRA_AI_PROVIDER '${provider}'`,
    }
  );
}

/**
 * Both texts are read when createAiProvider is called, not while the module loads, so they may
 * stand below it.
 */
const signInFirst = 'Sign in to Kelvra Studio first — the AI uses your account to reach the model.';
const noKey = `No API key. Get a free Gemini key at ${geminiKeyPage}, then set KELVRA_AI_KEY or save it in settings.`;
