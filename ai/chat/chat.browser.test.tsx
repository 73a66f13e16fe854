/*
 * Runs the chat panel in a real browser against a mocked AI bridge. The mock hands its event
 * callback to the tests, which then speak as the model: they stream text, call tools and end or
 * break the run. Tools work on the real project store. The assertions look at the page, at the
 * last request to the model and at the conversations in localStorage. The stores live outside the
 * panel, so they are set up before each test and emptied after it.
 */
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { AiChatEvent, AiChatRequest, AiToolCall } from '../../bridge/aiRecords';
import type { AiApi } from '../../bridge/channels';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { AppSurfaceStore } from '../../workbench/appSurface';
import { aiToolCatalogue } from '../tools/catalogue';
import { noteOpening } from '../tools/openFilter';
import { saveConversations, useChatStore } from './chatStore';
import { AiChatPanel } from './panel/AiChatPanel';
import { clearDraft } from './panel/composerDraft';

/** Stands in for the host's side of a run. */
let say: (event: AiChatEvent) => void = () => {};
const claude = { provider: 'claude', model: '', hasKey: true, encryptionAvailable: true };
const api = {
  status: vi.fn<AiApi['status']>(),
  chat: vi.fn<AiApi['chat']>(),
  cancel: vi.fn<AiApi['cancel']>(),
  toolResult: vi.fn<AiApi['toolResult']>(),
  onEvent: vi.fn<AiApi['onEvent']>(),
};
const lastRequest = () => api.chat.mock.lastCall?.[0] as AiChatRequest;

const composer = page.getByLabelText('Describe the filter you want, or');
const button = (name: string) => page.getByRole('button', { name, exact: true });
const store = useProjectStore.getState;
const openProject = (name: string) => store().createNewProject(name);
/**
 * Saves first, so that the assertion sees this moment's conversation. Reads under the id of the
 * project that is open now, and gives null if nothing is stored there.
 */
const stored = () => {
  saveConversations();
  const texts = localStorage.getItem(`kelvra-ai-chat:${store().project?.id}`);
  return texts && JSON.parse(texts);
};

async function ask(text: string) {
  await composer.fill(text);
  // Counted before Enter, so that the wait is for this run's own subscription. Until then, say
  // would still speak to the previous run.
  const runs = api.onEvent.mock.calls.length;
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() => expect(api.onEvent.mock.calls.length).toBe(runs + 1));
}
async function callTool(name: string, args: AiToolCall['args'] = {}) {
  // Waits for one more answer than before and returns it parsed; the bridge gets it as JSON text
  // in its third argument. Use it only where the run is still heard, or the wait times out.
  const answered = api.toolResult.mock.calls.length;
  say({ type: 'tool_call', call: { id: name, name, args } });
  await vi.waitFor(() => expect(api.toolResult.mock.calls.length).toBe(answered + 1));
  return JSON.parse(String(api.toolResult.mock.lastCall?.[2]));
}
const finish = (text: string) => {
  say({ type: 'text', text });
  say({ type: 'done' });
};

beforeEach(() => {
  // This also removes the implementations, so they have to be given again below.
  vi.resetAllMocks();
  api.status.mockResolvedValue(claude);
  api.chat.mockResolvedValue({ runId: 'run' });
  api.cancel.mockResolvedValue({ ok: true });
  api.onEvent.mockImplementation((_run, callback) => {
    // Mimics a host that falls silent once the listener is removed. Each subscription replaces
    // say, so events go to the latest run only.
    let isOn = true;
    say = (event) => isOn && callback(event);
    return () => {
      isOn = false;
    };
  });
  window.kelvraAi = api as unknown as AiApi;
  // A run ends when the editor is left, so the tests have to start inside it.
  AppSurfaceStore.getState().setSurface('editor');
  openProject('First');
});
afterEach(() => {
  // The chat store and the draft are shared by the whole module and would leak into the next test.
  useChatStore.setState({ conversations: new Map(), run: null });
  clearDraft();
  localStorage.clear();
  window.kelvraAi = undefined;
});

test('a prompt becomes an edit; steps and text show as they come, and are kept', async () => {
  const host = mount(<AiChatPanel />);
  await ask('  Soften the skin ');
  say({ type: 'text', text: 'First the skin.' });
  const { system, messages, tools } = lastRequest();
  // The dot does not match a line break, so this also checks that the instructions are a single
  // line, followed by the note on the open filter.
  expect(system).toMatch(/^You are Kelvra AI.*\n\n\[Current filter\]\nOpen filter: "First"/);
  expect(messages).toEqual([{ role: 'user', text: 'Soften the skin' }]);
  expect(tools).toEqual(aiToolCatalogue());

  expect(await callTool('set_beauty', { smoothing: 0.4 })).toMatchObject({ ok: true });
  await callTool('set_beauty', { smoothing: 0.5 });
  // Lacks the arguments it needs, to get a failed step after the two good ones.
  await callTool('set_text', {});
  expect(store().isDirty).toBe(true);
  await expect.element(page.getByText('Adjusted beauty ×2')).toBeVisible();
  await expect.element(page.getByText('Working…')).toBeVisible();
  await expect.element(page.getByRole('status')).toHaveTextContent('Step 3: set_text: ');
  // Three steps make two items: the equal neighbours are merged into one with ×2, and the failed
  // one follows.
  expect(
    page
      .getByRole('listitem')
      .elements()
      .map((item) => item.textContent?.[0]),
  ).toEqual(['✓', '✕']);
  finish('Softer.');
  await expect.element(page.getByRole('status')).toHaveTextContent('has finished');
  expect(host.textContent).not.toContain('Working…');

  // Text from before and after the tool calls is joined by a blank line.
  const reply = 'First the skin.\n\nSofter.';
  await ask('More');
  await expect.element(page.getByText('Thinking…')).toBeVisible();
  // The model gets the text of the earlier reply without its steps.
  expect(lastRequest().messages).toEqual([
    { role: 'user', text: 'Soften the skin' },
    { role: 'assistant', text: reply },
    { role: 'user', text: 'More' },
  ]);
  say({ type: 'error', message: 'Busy' });
  await expect.element(page.getByText('⚠️ Busy', { exact: true })).toBeVisible();
  // Steps are stored one by one, although the page shows the equal ones merged. The error is
  // stored as the text of the reply.
  expect(stored()).toEqual([
    { role: 'user', text: 'Soften the skin' },
    {
      role: 'assistant',
      text: reply,
      steps: ['Adjusted beauty', 'Adjusted beauty', expect.stringContaining('set_text: ')],
    },
    { role: 'user', text: 'More' },
    { role: 'assistant', text: '⚠️ Busy', steps: [] },
  ]);

  await button('New chat').click();
  await expect.element(page.getByText('For example')).toBeVisible();
  await expect.element(composer).toHaveFocus();
  expect(stored()).toEqual([]);
});

test('how a long run has ended is in view, also when the panel opens again', async () => {
  const panel = (key: string) => (
    <div key={key} style={{ display: 'grid', width: 300, height: 400 }}>
      <AiChatPanel />
    </div>
  );
  mount(panel('first'));
  await ask('Build it');
  say({ type: 'text', text: 'On it.' });
  // Two tools take turns because equal neighbours would merge into one item. The 30 steps are more
  // than the 400 pixels can show.
  for (let step = 0; step < 15; step += 1) {
    await callTool('get_capabilities');
    await callTool('get_shader_api');
  }
  const start = page.getByText(/^On it/);
  // While the run works, the view follows its end, so the start of the reply is scrolled away.
  // Once the run is over, it has to come back.
  await expect.element(start).not.toBeInViewport();
  say({ type: 'error', message: 'Stalled' });
  await expect.element(start).toBeInViewport({ ratio: 0.9 });
  mount(panel('again'));
  // The last match belongs to the panel that was mounted second.
  await expect.element(start.last()).toBeInViewport({ ratio: 0.9 });
});

test('only the last eight entries go to the model', async () => {
  mount(<AiChatPanel />);
  // Five rounds make ten entries, and the last prompt is the eleventh. Of these, the fourth to the
  // eleventh are sent, so the first one is 'Reply 2'.
  for (let count = 1; count <= 5; count += 1) {
    await ask(`Prompt ${count}`);
    finish(`Reply ${count}`);
  }
  await ask('Last');
  const texts = lastRequest().messages?.map(({ text }) => text);
  expect([texts?.length, texts?.[0], texts?.at(-1)]).toEqual([8, 'Reply 2', 'Last']);
});

test('after Stop, what is still on its way stays with the old reply', async () => {
  mount(<AiChatPanel />);
  await ask('One');
  say({ type: 'text', text: 'First' });
  // The tool has been called but not answered when Stop is pressed.
  say({ type: 'tool_call', call: { id: 'late', name: 'get_capabilities' } });
  await button('Stop').click();
  expect(api.cancel).toHaveBeenCalledWith('run');
  say({ type: 'text', text: ' unheard' });
  await ask('Two');
  // The answer of the first run's tool arrives while the second run is on. Its step must still
  // land under 'First', as the stored conversation shows.
  await vi.waitFor(() => expect(api.toolResult).toHaveBeenCalled());
  finish('Second');
  expect(stored()).toMatchObject([
    { text: 'One' },
    { text: 'First', steps: ['Checked Studio capabilities'] },
    { text: 'Two' },
    { text: 'Second', steps: [] },
  ]);
  // The stopped reply is kept for the author but not sent: the model gets 'One' and 'Two'.
  expect(lastRequest().messages).toHaveLength(2);
});

test('a run that is stopped before it has a name is cancelled once it has one', async () => {
  let begin = (_: { runId: string }) => {};
  // The host's answer is held back until begin is called, so the run has no id yet.
  api.chat.mockReturnValueOnce(new Promise((resolve) => (begin = resolve)));
  mount(<AiChatPanel />);
  await composer.fill('One');
  // ask cannot be used here, as it waits for a subscription that does not come without an id.
  await button('Make it').click();
  await button('Stop').click();
  // Without an id there is nothing the host could cancel.
  expect(api.cancel).not.toHaveBeenCalled();
  begin({ runId: 'late' });
  await vi.waitFor(() => expect(api.cancel).toHaveBeenCalledWith('late'));
  // The run was already stopped, so nobody may start listening to it.
  expect(api.onEvent).not.toHaveBeenCalled();

  // If the host fails to start a run, the message becomes the reply, and the panel has to be ready
  // for the next prompt.
  api.chat.mockRejectedValueOnce(new Error('No host'));
  await composer.fill('Two');
  await button('Make it').click();
  await expect.element(page.getByText('⚠️ No host', { exact: true })).toBeVisible();
  await composer.fill('Three');
  await expect.element(button('Make it')).not.toHaveAttribute('aria-disabled');
});

test('a run that starts another filter goes on there, with its conversation', async () => {
  mount(<AiChatPanel />);
  const first = store().project?.id;
  store().setDirty(false);
  await ask('Build a vampire');
  say({ type: 'text', text: 'From scratch.' });
  expect(await callTool('new_project', { name: 'Vampire' })).toMatchObject({ ok: true });
  await callTool('set_beauty', { smoothing: 0.4 });
  // The new filter's panel shows the prompt given in the old one, since the conversation has moved
  // along.
  await expect.element(page.getByText('Build a vampire', { exact: true })).toBeVisible();
  await expect.element(page.getByText('Adjusted beauty', { exact: true })).toBeVisible();
  say({ type: 'error', message: 'Stalled' });
  await ask('continue');
  // A reply that ended in an error is left out here, so the two prompts follow each other.
  expect(lastRequest().messages?.map(({ text }) => text)).toEqual(['Build a vampire', 'continue']);
  finish('There it is.');
  // The new filter holds the whole story, including the step that created it.
  expect(stored()).toMatchObject([
    { text: 'Build a vampire' },
    {
      text: 'From scratch.\n\n⚠️ Stalled',
      steps: ['Started a new project', 'Adjusted beauty'],
    },
    { text: 'continue' },
    { text: 'There it is.' },
  ]);
  // The old filter keeps its part up to the switch, closed by a note on where it goes on. Later
  // steps must not appear here.
  expect(JSON.parse(localStorage.getItem(`kelvra-ai-chat:${first}`) ?? '')).toMatchObject([
    { text: 'Build a vampire' },
    { text: 'From scratch.\n\nThis goes on in “Vampire”.', steps: ['Started a new project'] },
  ]);
});

test('a run ends when the author opens another filter, also while one of its tools works', async () => {
  mount(<AiChatPanel />);
  const first = store().project?.id;
  await ask('One');
  openProject('Other');
  expect(api.cancel).toHaveBeenCalledWith('run');
  // Comes after the run was ended, so it must change nothing in the filter that is open now.
  say({ type: 'tool_call', call: { id: 'late', name: 'set_beauty', args: { smoothing: 0.4 } } });
  await ask('Two');
  // This tool is already at work when the third filter opens.
  say({ type: 'tool_call', call: { id: 'slow', name: 'open_template', args: { id: '?' } } });
  openProject('Third');
  await vi.waitFor(() => expect(api.cancel).toHaveBeenCalledTimes(2));
  // Only the tool that had begun gets its answer; 'late' was not even heard.
  expect(api.toolResult.mock.calls.map(([, id]) => id)).toEqual(['slow']);
  // Neither call may have touched the filter that the author opened.
  expect(store().isDirty).toBe(false);
  saveConversations();
  expect(localStorage.getItem(`kelvra-ai-chat:${first}`)).toContain('Another filter was opened');
});

test('a run ends when the author closes the filter', async () => {
  mount(<AiChatPanel />);
  await ask('One');
  AppSurfaceStore.getState().setSurface('home');
  expect(api.cancel).toHaveBeenCalledWith('run');
  say({ type: 'tool_call', call: { id: 'late', name: 'new_project' } });
  // Had the late call been carried out, another project would be open by now.
  expect(store().project?.name).toBe('First');
  expect(stored()).toMatchObject([{}, { text: expect.stringContaining('The filter was closed') }]);
});

test('a run that has ended does not follow the next one into another filter', async () => {
  mount(<AiChatPanel />);
  await ask('One');
  // Still at work when the filter is closed, so its answer arrives after its run has ended.
  say({ type: 'tool_call', call: { id: 'slow', name: 'get_capabilities' } });
  AppSurfaceStore.getState().setSurface('home');
  openProject('Other');
  noteOpening();
  await vi.waitFor(() => expect(api.toolResult).toHaveBeenCalled());
  await ask('Two');
  // The new filter has just its own prompt and reply; nothing of 'One' was carried over.
  expect(stored()).toMatchObject([{ text: 'Two' }, {}]);
});

test('while the panel is closed, the run goes on and is there again', async () => {
  // A root of its own, because the test has to take the panel away in the middle.
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  root.render(<AiChatPanel />);
  await ask('One');
  root.unmount();
  // The tool is answered with no panel on the page, so the run cannot depend on the component.
  await callTool('get_capabilities');
  mount(<AiChatPanel />);
  await expect
    .element(page.getByText('Checked Studio capabilities', { exact: true }))
    .toBeVisible();
  await expect.element(button('Stop')).toBeVisible();
});

// Text that is no JSON and an entry without text both open as a new conversation. A well-formed
// one is shown even if its reply has steps but no text.
test.each([
  ['no JSON', 'For example'],
  ['[{"role":"user"}]', 'For example'],
  [
    '[{"role":"user","text":"Kept"},{"role":"assistant","text":"","steps":["Hid a layer"]}]',
    'Kept',
  ],
])('the stored conversation %s opens', async (text, shown) => {
  // Stored before the panel is mounted, as it has to be found on opening.
  localStorage.setItem(`kelvra-ai-chat:${store().project?.id}`, text);
  mount(<AiChatPanel />);
  await expect.element(page.getByText(shown, { exact: true })).toBeVisible();
});

test.each([
  [{ ...claude, hasKey: false }, 'Sign in to Kelvra Studio to use Kelvra AI.'],
  [{ ...claude, provider: 'gemini', hasKey: false }, 'Add a Gemini API key to connect Kelvra AI.'],
  [undefined, 'Kelvra AI is not connected to this build yet.'],
])('says why nothing can be sent (%#)', async (status, reason) => {
  // The row without a status stands for a build that has no AI bridge at all.
  if (status) api.status.mockResolvedValue(status);
  else window.kelvraAi = undefined;
  mount(<AiChatPanel />);
  await composer.fill('One');
  await expect.element(page.getByText(reason)).toBeVisible();
  await userEvent.keyboard('{Enter}');
  // Enter must neither send nor clear the prompt, so the author can send it once connected.
  await expect.element(composer).toHaveValue('One');
  expect(api.chat).not.toHaveBeenCalled();
});

async function picture(width: number, height: number): Promise<File> {
  const canvas = new OffscreenCanvas(width, height);
  // Chromium refuses to convert a canvas that has no context. Nothing is drawn, so the picture is
  // fully transparent.
  canvas.getContext('2d');
  return new File([await canvas.convertToBlob()], 'clear.png', { type: 'image/png' });
}

/**
 * Sends a real paste or drop event to the text field and returns it, so that a test can see
 * whether the panel has taken it over.
 */
function give(type: 'paste' | 'drop', files: readonly File[]): Event {
  const transfer = new DataTransfer();
  for (const file of files) transfer.items.add(file);
  const shared = { bubbles: true, cancelable: true };
  const event =
    type === 'paste'
      ? new ClipboardEvent(type, { ...shared, clipboardData: transfer })
      : new DragEvent(type, { ...shared, dataTransfer: transfer });
  composer.element().dispatchEvent(event);
  return event;
}

test('pictures are pasted or dropped, made small and opaque, and sent once', async () => {
  mount(<AiChatPanel />);
  const notes = new File(['Hi'], 'notes.txt', { type: 'text/plain' });
  const broken = new File(['Hi'], 'broken.png', { type: 'image/png' });
  // Without a picture among the files, the paste is left to the browser.
  expect(give('paste', [notes]).defaultPrevented).toBe(false);
  const pictures = [await picture(2000, 1000), await picture(5000, 2), await picture(300, 200)];
  // The broken file claims to be a picture, so the paste is taken over, but only the three
  // readable ones show up.
  expect(give('paste', [broken, ...pictures]).defaultPrevented).toBe(true);
  const shown = page.getByAltText('pasted reference');
  await vi.waitFor(() => expect(shown.elements()).toHaveLength(3));
  const sizes = async () => {
    const images = shown.elements() as HTMLImageElement[];
    await Promise.all(images.map((image) => image.decode()));
    return images.map((image) => `${image.naturalWidth}×${image.naturalHeight}`);
  };
  // The longer side is limited to 1536. For 5000×2 the factor is 0.3072, which makes the height
  // 0.6, and it still has to be one pixel. The small picture is not enlarged.
  expect(await sizes()).toEqual(['1536×768', '1536×1', '300×200']);
  const canvas = new OffscreenCanvas(1, 1).getContext('2d')!;
  canvas.drawImage(shown.elements()[2] as HTMLImageElement, 0, 0);
  // The transparent picture has been laid on white.
  expect([...canvas.getImageData(0, 0, 1, 1).data]).toEqual([255, 255, 255, 255]);

  // Three are there and six more arrive, but a message holds six at most.
  give('drop', [notes, ...pictures, ...pictures]);
  await vi.waitFor(() => expect(shown.elements()).toHaveLength(6));
  await page.getByRole('button', { name: 'Remove image' }).first().click();
  await vi.waitFor(() => expect(shown.elements()).toHaveLength(5));

  await button('Make it').click();
  await vi.waitFor(() => expect(api.onEvent).toHaveBeenCalled());
  // Pictures can be sent without any words.
  expect(lastRequest().messages?.map(({ text, images }) => [text, images?.length])).toEqual([
    ['', 5],
  ]);
  finish('Nice pictures.');
  // Pictures go out once. Without them the first entry is empty, so the next request has to begin
  // with the reply.
  await ask('Go on');
  // Models refuse entries without content.
  expect(lastRequest().messages).toEqual([
    { role: 'assistant', text: 'Nice pictures.' },
    { role: 'user', text: 'Go on' },
  ]);
  // Picture data must stay out of localStorage.
  expect(JSON.stringify(stored())).not.toContain('data');
});

test('Enter breaks the line with Shift, and belongs to an input method at work', async () => {
  mount(<AiChatPanel />);
  // An example only fills the field, so the author can still change it.
  await button('Make the background blurry').click();
  expect(api.chat).not.toHaveBeenCalled();
  // Built by hand to set isComposing: this Enter confirms a word in an input method and must
  // neither send nor be swallowed.
  const enter = new KeyboardEvent('keydown', {
    key: 'Enter',
    isComposing: true,
    bubbles: true,
    cancelable: true,
  });
  composer.element().dispatchEvent(enter);
  expect(enter.defaultPrevented).toBe(false);
  await expect.element(composer).toHaveFocus();
  // 'now' ends up on the second line, so the cursor stood at the end of the example.
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}now');
  await expect.element(composer).toHaveValue('Make the background blurry\nnow');
  expect(api.chat).not.toHaveBeenCalled();
});
