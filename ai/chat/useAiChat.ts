import { useEffect, useLayoutEffect, useState } from 'react';
import type { AiChatStatus } from '../../bridge/aiRecords';
import { useProjectStore } from '../../document/store/projectStore';
import {
  conversationOf,
  openProjectKey,
  sendPrompt,
  startNewChat,
  stopRun,
  useChatStore,
} from './chatStore';

interface Availability {
  /** Undefined until the host has said. */
  readonly available?: boolean;
  readonly status?: AiChatStatus;
}

/** The open project's conversation and what the author can do with it. */
export function useAiChat() {
  const key = useProjectStore(openProjectKey);
  const conversation = useChatStore(({ conversations }) => conversations.get(key));
  const run = useChatStore((chat) => chat.run);
  // Read before the first paint, so that no empty conversation flashes up.
  useLayoutEffect(() => void conversationOf(key), [key]);

  return {
    messages: conversation?.entries ?? [],
    running: run?.isGoing ?? false,
    /** The newest step of the run, or how it ended. */
    news: run?.news ?? '',
    ...useAvailability(),
    send: sendPrompt,
    cancel: stopRun,
    reset: startNewChat,
  };
}

function useAvailability(): Availability {
  const [answer, setAnswer] = useState<Availability>({});
  useEffect(() => {
    const { kelvraAi } = window;
    let isShown = true;
    const tell = (found: Availability) => isShown && setAnswer(found);
    if (!kelvraAi) tell({ available: false });
    else {
      kelvraAi.status().then(
        (status) => tell({ available: status.hasKey, status }),
        () => tell({ available: false }),
      );
    }
    return () => {
      isShown = false;
    };
  }, []);
  return answer;
}
