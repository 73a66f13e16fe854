import type { AiChatStatus } from '../../../bridge/aiRecords';

/** What the author can do so that the assistant works; `status` is what the host said, if anything. */
export function unavailableReason(status: AiChatStatus | undefined): string {
  if (!status) return 'Kelvra AI is not connected to this build yet.';
  return status.provider === 'claude' || status.provider === 'cloudflare'
    ? 'Sign in to Kelvra Studio to use Kelvra AI.'
    : 'Add a Gemini API key to connect Kelvra AI.';
}
