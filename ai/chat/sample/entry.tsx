import '../../../ui/theme/theme.css';
import { createRoot } from 'react-dom/client';
import type { AiChatEvent } from '../../../bridge/aiRecords';
import type { AiApi } from '../../../bridge/channels';
import { useDocumentTheme } from '../../../workbench/useDocumentTheme';
import { AiChatPanel } from '../panel/AiChatPanel';

/** The conversation by itself, as long as `?entries=` says. */
function Sample() {
  useDocumentTheme();
  return (
    <div style={{ display: 'grid', width: 340, height: '100%' }}>
      <AiChatPanel />
    </div>
  );
}

/**
 * Without the parameter there are four entries: prompt, reply, prompt, reply.
 */
const count = Number(new URLSearchParams(location.search).get('entries') ?? 4);
const text = 'The skin is softer now, and the background is blurry. Shall I add a warm look?';
const entries = Array.from({ length: count }, (_, index) =>
  index % 2 ? { role: 'assistant', text, steps: ['Adjusted beauty'] } : { role: 'user', text },
);
// The key and the form that `loadConversation` reads for the project key `__untitled__`.
localStorage.setItem('kelvra-ai-chat:__untitled__', JSON.stringify(entries));

/**
 * Does nothing until a run has subscribed through `onEvent`; a later subscriber replaces the
 * earlier one.
 */
let say: (event: AiChatEvent) => void = () => {};
const api: Partial<AiApi> = {
  status: async () => ({ provider: 'claude', model: '', hasKey: true, encryptionAvailable: true }),
  chat: async () => ({ runId: 'sample' }),
  cancel: async () => ({ ok: true }),
  onEvent: (_run, callback) => {
    say = callback;
    return () => {};
  },
};

/** Has the model say so many words, and gives the milliseconds that the page took to show them. */
async function speak(words: number): Promise<number> {
  const start = performance.now();
  for (let word = 0; word < words; word += 1) {
    say({ type: 'text', text: 'word ' });
    await Promise.resolve();
    // Reading a rectangle forces layout, so its cost counts in the measured time.
    document.body.getBoundingClientRect();
  }
  return performance.now() - start;
}
Object.assign(window, { kelvraAi: api, speak });

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root element.');
createRoot(root).render(<Sample />);
