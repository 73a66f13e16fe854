import { create } from 'zustand';
import type { AiImage } from '../../bridge/aiRecords';
import { useProjectStore } from '../../document/store/projectStore';
import { projectKey } from '../projectKey';
import { aiToolCatalogue } from '../tools/catalogue';
import { currentFilterSummary } from '../tools/reading/currentFilterSummary';
import { aiSystemPrompt } from './aiSystemPrompt';
import { describeToolStep } from './describeToolStep';
import { followRun } from './followRun';
import {
  type AssistantReply,
  type AuthorPrompt,
  type Conversation,
  loadConversation,
  newEntryId,
  storeConversation,
  toHistory,
} from './transcript';

/** History entries that go to the model, the new prompt included. */
const sentEntries = 8;
const saveDelayMs = 400;

/** The model at work on a prompt. */
interface Run {
  /** Of the project that it works on. */
  readonly key: string;
  readonly replyId: number;
  readonly isGoing: boolean;
  /** The newest step, or how the run ended, for who can't see it. */
  readonly news: string;
}

interface ChatState {
  /** By project; a project's conversation joins when it is first looked at. */
  readonly conversations: ReadonlyMap<string, Conversation>;
  /** The last run, until another project is open. */
  readonly run: Run | null;
}

/** Outlives the panel: while that is closed, the model goes on and its tool calls are answered. */
export const useChatStore = create<ChatState>()(() => ({ conversations: new Map(), run: null }));

export const openProjectKey = () =>
  projectKey(useProjectStore.getState().project) ?? '__untitled__';

let cancelRun = () => {};

/** Has the model work on the open project. */
export function sendPrompt(text: string, images: readonly AiImage[]): void {
  const api = window.kelvraAi;
  if (!api || useChatStore.getState().run?.isGoing) return;
  if (text.trim() === '' && images.length === 0) return;

  const key = openProjectKey();
  const { history } = conversationOf(key);
  const prompt: AuthorPrompt = {
    role: 'user',
    id: newEntryId(),
    text,
    ...(images.length > 0 && { images }),
  };
  const reply: AssistantReply = { role: 'assistant', id: newEntryId(), text: '', steps: [] };
  change(key, ({ entries }) => ({
    entries: [...entries, prompt, reply],
    history: [...history, ...toHistory([prompt])],
  }));
  let run: Run = { key, replyId: reply.id, isGoing: true, news: '' };
  useChatStore.setState({ run });

  const request = {
    system: `${aiSystemPrompt()}\n\n[Current filter]\n${currentFilterSummary()}`,
    messages: [
      ...history.slice(1 - sentEntries),
      { role: 'user', text, ...(images.length > 0 && { images }) } as const,
    ],
    tools: aiToolCatalogue(),
  };
  /** The model begins to speak anew after a tool, mostly without a blank. */
  let isNewTurn = false;
  cancelRun = followRun(api, request, {
    onText: (piece) => {
      const isNew = isNewTurn;
      isNewTurn = false;
      changeReply(run, ({ text, ...reply }) => ({
        ...reply,
        text: text + (isNew && /\S$/.test(text) && /^\S/.test(piece) ? '\n\n' : '') + piece,
      }));
    },
    onStep: (call, result) => {
      isNewTurn = true;
      const step = describeToolStep(call, result);
      changeReply(run, (reply) => ({ ...reply, steps: [...reply.steps, step] }));
      // Numbered, since a text that stays the same isn't read out again.
      tell(run, { news: `Step ${replyOf(run)?.steps.length}: ${step}` });
    },
    onMove: () => {
      run = moveToOpenProject(run);
    },
    onEnd: (failure) => {
      if (failure === undefined) {
        rememberReply(run);
        tell(run, { isGoing: false, news: 'Kelvra AI has finished.' });
        return;
      }
      addParagraph(run, `⚠️ ${failure}`);
      tell(run, { isGoing: false, news: `Kelvra AI could not finish: ${failure}` });
    },
  });
}

/** What the reply holds so far stays. */
export function stopRun(): void {
  const { run } = useChatStore.getState();
  if (!run?.isGoing) return;
  cancelRun();
  tell(run, { isGoing: false, news: 'Kelvra AI was stopped.' });
}

export function startNewChat(): void {
  stopRun();
  useChatStore.setState({ run: null });
  change(openProjectKey(), () => ({ entries: [], history: [] }));
}

export function conversationOf(key: string): Conversation {
  const { conversations } = useChatStore.getState();
  const known = conversations.get(key);
  if (known) return known;
  const loaded = loadConversation(key);
  useChatStore.setState({ conversations: new Map(conversations).set(key, loaded) });
  return loaded;
}

function change(key: string, edit: (conversation: Conversation) => Conversation): void {
  const changed = edit(conversationOf(key));
  useChatStore.setState(({ conversations }) => ({
    conversations: new Map(conversations).set(key, changed),
  }));
  saveLater(key);
}

/** Nothing once the author has begun a new conversation. */
function replyOf({ key, replyId }: Run): AssistantReply | undefined {
  const reply = conversationOf(key).entries.findLast(({ id }) => id === replyId);
  return reply?.role === 'assistant' ? reply : undefined;
}

function changeReply(run: Run, edit: (reply: AssistantReply) => AssistantReply): void {
  const reply = replyOf(run);
  if (!reply) return;
  change(run.key, ({ entries, history }) => ({
    entries: entries.with(entries.lastIndexOf(reply), edit(reply)),
    history,
  }));
}

function addParagraph(run: Run, paragraph: string): void {
  changeReply(run, ({ text, ...reply }) => ({
    ...reply,
    text: `${text}${text && '\n\n'}${paragraph}`,
  }));
}

/** Takes prompt and reply along; the conversation that is left says where they went. */
function moveToOpenProject(run: Run): Run {
  const key = openProjectKey();
  const reply = replyOf(run);
  if (!reply || key === run.key) return run;
  const { entries } = conversationOf(run.key);
  const exchange = entries.slice(entries.lastIndexOf(reply) - 1);
  change(key, (conversation) => ({
    entries: [...conversation.entries, ...exchange],
    history: [...conversation.history, ...toHistory(exchange.slice(0, 1))],
  }));
  addParagraph(run, `This goes on in “${useProjectStore.getState().project?.name}”.`);
  rememberReply(run);
  tell(run, { key });
  return { ...run, key };
}

function rememberReply(run: Run): void {
  const reply = replyOf(run);
  if (!reply) return;
  change(run.key, ({ entries, history }) => ({
    entries,
    history: [...history, ...toHistory([reply])],
  }));
}

function tell({ replyId }: Run, news: Partial<Run>): void {
  const { run } = useChatStore.getState();
  if (run?.replyId === replyId) useChatStore.setState({ run: { ...run, ...news } });
}

const unsaved = new Map<string, ReturnType<typeof setTimeout>>();

function saveLater(key: string): void {
  clearTimeout(unsaved.get(key));
  unsaved.set(
    key,
    setTimeout(() => saveNow(key), saveDelayMs),
  );
}

function saveNow(key: string): void {
  clearTimeout(unsaved.get(key));
  unsaved.delete(key);
  storeConversation(key, conversationOf(key));
}

export function saveConversations(): void {
  for (const key of [...unsaved.keys()]) saveNow(key);
}

globalThis.addEventListener?.('pagehide', saveConversations);

useProjectStore.subscribe(({ project }, before) => {
  if (projectKey(project) === projectKey(before.project)) return;
  saveConversations();
  if (!useChatStore.getState().run?.isGoing) useChatStore.setState({ run: null });
});
