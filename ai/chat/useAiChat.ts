import { useEffect, useLayoutEffect, useState } from 'react';
import type { AiChatStatus } from '../../bridge/aiRecords';
import { useProjectStore } from '../../document/store/projectStore';
import {
  conversationOf,
  openProjectKey,
  replyOf,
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
  const visitingReply = useChatStore((chat) =>
    chat.run && chat.run.key !== key ? replyOf(chat.run) : undefined,
  );
  // Read before the first paint, so that no empty conversation flashes up.
  useLayoutEffect(() => void conversationOf(key), [key]);

  return {
    messages: conversation?.entries ?? [],
    running: run?.isGoing ?? false,
    /** The newest step of the run, or how it ended. */
    news: run?.news ?? '',
    /** A reply that began in another project, which the model has left for this one. */
    visiting: visitingReply && { reply: visitingReply, projectName: run?.projectName },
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
