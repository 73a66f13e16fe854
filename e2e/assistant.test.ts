import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { callBlock, startScriptedModel, stop, stream, textBlock, wire } from '../host/ai/testing';
import { setUpDesk } from './desk';
import { saveAs, signUp } from './steps';

const desk = setUpDesk();
const userData = join(desk.folder, 'user');
const handshake = join(userData, 'kelvra-mcp.json');

test('a model and a local agent edit the open filter, and the conversation outlasts the program', async () => {
  const model = await startScriptedModel(
    stream(
      ...textBlock(0, 'First the skin.'),
      ...callBlock(1, 'new_project'),
      ...callBlock(2, 'set_beauty', { smoothing: 0.4 }),
    ),
    (response) => response.write(wire(textBlock(0, ' Now the rest'))),
    stream(...textBlock(0, 'All done.'), stop('end_turn')),
  );
  const env = {
    KELVRA_AI_BACKEND_URL: model.address,
    KELVRA_MCP: '1',
    KELVRA_MCP_PORT: '0',
  };
  let studio = await desk.launch({ env, userData });
  let { page } = studio;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const ask = async (text: string) => {
    await page.getByRole('tab', { name: 'AI' }).click();
    await page.getByLabel('Describe the filter you want, or').fill(text);
    await page.keyboard.press('Enter');
  };
  await signUp(page);
  await button('New filter').click();
  await button('Create filter').click();
  await ask('Soften the skin');
  await page.getByText('First the skin. Now the rest').waitFor();
  await page.getByText('Adjusted beauty', { exact: true }).waitFor();
  await button('Stop').click();
  await ask('Go on');
  await page.getByText('All done.').waitFor();

  await saveAs(studio, join(desk.folder, 'soft.kelvraproj'));
  studio.requestQuit();
  await studio.ended;

  studio = await desk.launch({ env, userData });
  ({ page } = studio);
  await page.getByText('soft', { exact: true }).click();
  await page.getByRole('tab', { name: 'AI' }).click();
  await page.getByText('All done.').waitFor();
  expect(await page.getByText('Soften the skin', { exact: true }).count()).toBe(1);

  const { port, token } = JSON.parse(readFileSync(handshake, 'utf8'));
  const callBridge = async (path: string, body: object, shown = token) => {
    const headers = { 'x-kelvra-mcp-token': shown };
    const request = { method: 'POST', headers, body: JSON.stringify(body) };
    const response = await fetch(`http://127.0.0.1:${port}${path}`, request);
    return [response.status, await response.json()];
  };
  const edit = { name: 'set_background_blur', args: { enabled: true } };
  expect((await callBridge('/tool', edit, ''))[0]).toBe(401);
  expect(await callBridge('/tool', edit)).toMatchObject([200, { result: { ok: true } }]);
  await page.getByText('Unsaved').waitFor();

  const evaluate = async (expr: string) => (await callBridge('/eval', { expr }))[1];
  expect(await evaluate('Promise.resolve({ a: 1 }) // late')).toEqual({
    result: { ok: true, value: { a: 1 } },
  });
  expect(await evaluate('nothing.here')).toEqual({
    result: { ok: false, error: 'nothing is not defined' },
  });
  expect(await evaluate('1 +')).toEqual({ error: expect.stringContaining('failed to execute') });
  expect(await evaluate('window')).toEqual({ error: 'An object could not be cloned.' });
  model.script(stream(...textBlock(0, 'Hello ')));
  expect(await evaluate('__kelvraAiTest.runAgent("Hi")')).toEqual({
    result: { ok: true, value: { text: 'Hello', toolCalls: [], ok: true } },
  });

  const unanswered = evaluate('new Promise(() => {})');
  const withoutSaving = { response: 1 };
  studio.answer('showMessageBox', withoutSaving);
  studio.requestQuit();
  expect(await studio.ended).toBe(0);
  expect(await unanswered).toEqual({ result: { error: 'bridge stopped' } });
  expect(existsSync(handshake)).toBe(false);
  model.stop();
});
