import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { JsonObject } from '../base/json';
import type { AiToolResult } from '../bridge/aiRecords';
import { callBlock, startScriptedModel, stop, stream, textBlock } from '../host/ai/testing';
import { setUpDesk } from './desk';
import { waitUntil } from './launch';
import { signUp } from './steps';

const desk = setUpDesk();
const downloads = join(desk.folder, 'Downloads');
let model: Awaited<ReturnType<typeof startScriptedModel>>;

beforeAll(async () => {
  mkdirSync(downloads);
  model = await startScriptedModel();
});
afterAll(() => model.stop());

/** Calls a tool the way a local agent does. */
async function callTool(
  name: string,
  args: JsonObject = {},
  signal?: AbortSignal,
): Promise<AiToolResult> {
  const handshake = readFileSync(join(desk.studio.userData, 'kelvra-mcp.json'), 'utf8');
  const { port, token } = JSON.parse(handshake);
  const response = await fetch(`http://127.0.0.1:${port}/tool`, {
    method: 'POST',
    headers: { 'x-kelvra-mcp-token': token },
    body: JSON.stringify({ name, args }),
    signal,
  });
  const { result, error } = await response.json();
  if (error) throw new Error(error);
  return result;
}

type Call = readonly [name: string, args?: JsonObject];

/** One turn of the model that calls these tools. */
const calling = (...calls: readonly Call[]) =>
  stream(...calls.flatMap(([name, args], index) => callBlock(index, name, args)), stop('tool_use'));

const edits: readonly Call[] = [
  ['set_beauty', { smoothing: 0.6 }],
  ['make_lut', { look: 'teal-orange', name: 'Film' }],
  ['add_model', { source: 'sample-beard', attachTo: 'chin' }],
  ['set_text', { assetId: 'score_text', text: 'Hello' }],
  ['add_face_shader', { name: 'Glow' }],
];

test('a model builds a filter, looks at it and ships it, and its author undoes it', async () => {
  const studio = await desk.launch({
    env: {
      HOME: desk.folder,
      KELVRA_AI_BACKEND_URL: model.address,
      KELVRA_MCP: '1',
      KELVRA_MCP_PORT: '0',
    },
  });
  const { page } = studio;
  await signUp(page);
  await studio.logged('[mcp-bridge] listening');
  // A call that comes before the page listens is lost.
  await waitUntil('an answer of the page', () =>
    callTool('list_templates', {}, AbortSignal.timeout(3000)).catch(() => null),
  );
  expect(await callTool('open_template', { id: 'unknown_fields' })).toMatchObject({ ok: true });

  model.script(
    calling(...edits),
    calling(['observe_3d', { axis: 'front' }], ['observe_3d', { axis: 'left' }]),
    calling(['observe_3d', { axis: 'top' }], ['export_package', { fileName: 'mine' }]),
    stream(...textBlock(0, 'It is in your downloads.'), stop('end_turn')),
  );
  await page.getByRole('tab', { name: 'AI' }).click();
  await page.getByLabel(/^Describe the filter/).fill('A bearded film star');
  await page.keyboard.press('Enter');
  await page.getByText('It is in your downloads.').waitFor();

  const last = JSON.stringify(model.requests.at(-1)!.body);
  expect(last.match(/"media_type":"image\/png"/g)).toHaveLength(3);
  expect(last).not.toContain('\\"error\\"');
  expect(readFileSync(join(downloads, 'mine.kelvra')).subarray(0, 4).toString()).toBe('KELV');

  const undo = page.getByRole('button', { name: 'Undo' });
  const state = async () => {
    const { assets, beauty } = await callTool('read_state');
    const { passes } = await callTool('read_code');
    return {
      files: (assets as JsonObject[]).length,
      passes: (passes as JsonObject[]).length,
      smoothing: (beauty as JsonObject).smoothing,
    };
  };
  const start = { files: 2, passes: 1, smoothing: 0 };
  expect(await state()).toEqual({ files: 4, passes: 3, smoothing: 0.6 });
  const steps = [
    { files: 4, passes: 2, smoothing: 0.6 },
    { files: 4, passes: 2, smoothing: 0.6 },
    { files: 3, passes: 2, smoothing: 0.6 },
    { files: 2, passes: 1, smoothing: 0.6 },
    start,
  ];
  for (const step of steps) {
    await undo.click();
    expect(await state()).toEqual(step);
  }

  // The author is asked, and says no.
  expect((await callTool('new_project')).error).toContain('stays open');
  expect(await state()).toEqual(start);
  studio.answer('confirm', true);
  expect(await callTool('new_project', { name: 'Next' })).toMatchObject({ created: 'Next' });
});
