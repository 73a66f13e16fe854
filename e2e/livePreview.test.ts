import { createDecipheriv } from 'node:crypto';
import { mkdtempSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { strFromU8, unzipSync } from 'fflate';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { packageKey } from '../scripts/settings.mjs';
import { setUpDesk } from './desk';
import { waitUntil } from './launch';
import { look } from './previewPicture';
import { button, createFilter, signUp } from './steps';

/**
 * The same string goes to the program through its environment and into the browser client's Origin
 * header, so the two ends must keep using this one constant.
 */
const extensionOrigin = 'chrome-extension://abcdefghijklmnopabcdefghijklmnop';
const desk = setUpDesk();

/** Joins as the companion app or the extension does; on every "preview" it fetches the filter. */
function joinAs(deviceName: string, port: string, kind?: 'browser') {
  // A phone passes no kind, so headers stays undefined and no Origin is sent; JSON.stringify
  // likewise drops the undefined kind from device_info.
  const headers = kind && { origin: extensionOrigin };
  // One object outlives the sockets: connect may run again, but filter and connections carry on in
  // the same state. Callers must read the fields through it, since a destructured value would not
  // follow later messages.
  const state = { filter: undefined as Record<string, unknown> | undefined, connections: 0 };
  const connect = () => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}`, { headers });
    socket.on('open', () =>
      socket.send(JSON.stringify({ type: 'device_info', deviceName, osVersion: '19', kind })),
    );
    socket.on('message', async (data) => {
      const { type } = JSON.parse(String(data));
      if (type === 'connected') state.connections += 1;
      if (type === 'clear') state.filter = undefined;
      if (type !== 'preview') return;
      const reply = await fetch(`http://127.0.0.1:${port}/api/current-filter`, { headers });
      state.filter = readPackage(Buffer.from(await reply.arrayBuffer()));
    });
    // Apps come back by themselves.
    socket.on('close', (code) => code === 1000 && connect());
    // An "error" event without a listener would be thrown by Node and end the test run. A failed
    // connection closes with a code other than 1000, so it isn't tried again.
    socket.on('error', () => undefined);
    return socket;
  };
  connect();
  return state;
}

function readPackage(bytes: Buffer): Record<string, unknown> {
  // Bytes 0 to 4 are skipped, bytes 5 to 20 are the 16-byte initialisation vector, and the
  // ciphertext runs from byte 21 to the end.
  const cipher = createDecipheriv('aes-256-cbc', packageKey(), bytes.subarray(5, 21));
  const archive = Buffer.concat([cipher.update(bytes.subarray(21)), cipher.final()]);
  return JSON.parse(strFromU8(unzipSync(archive)['manifest.json'] as Uint8Array));
}

test('the filter follows its author to a phone, a browser and a floating window', async () => {
  // A temporary folder of its own lets the last checks count what this one program leaves behind.
  const temporary = mkdtempSync(join(desk.folder, 'temporary-'));
  const studio = await desk.launch({
    env: { KELVRA_PREVIEW_EXTENSION_ORIGIN: extensionOrigin, TMPDIR: temporary },
  });
  const { page } = studio;
  await signUp(page);
  const [, port = ''] = await studio.logged(/listening on all interfaces:(\d+)/);
  await createFilter(page, 'First');
  const phone = joinAs('Ann’s iPhone', port);
  // The search runs over the manifest as JSON text, so the quotes in '"First"' ask for a whole
  // string rather than part of a longer one. With no filter yet the text is just a pair of quotes,
  // and the wait goes on.
  const shows = (device: typeof phone, text: string) =>
    waitUntil(`${text} on a device`, async () =>
      JSON.stringify(device.filter ?? '').includes(text) ? true : null,
    );
  await shows(phone, '"First"');

  const browser = joinAs('Chrome on the desk', port, 'browser');
  await button(page, 'Other places to play this filter').click();
  await page.getByRole('menuitem', { name: /Chrome on the desk/ }).click();
  await page.getByText('Live in Chrome on the desk').waitFor();
  await page.getByRole('button', { name: 'Hide Passthrough' }).click();
  await shows(phone, '"enabled":false');
  await shows(browser, '"enabled":false');

  await page.getByRole('button', { name: /^Preview source/ }).click();
  await page.getByRole('option', { name: 'Picture Model Default' }).click();
  await page.getByRole('button', { name: /^Live/ }).click();
  const floating = await studio.findWindow('preview');
  await button(page, 'Start preview').click();
  await button(page, 'Undo').click();
  await waitUntil('the picture', async () => (await look(floating)) || null);
  await button(page, 'Unpin the preview window').click();
  await button(page, 'Pin the preview above other windows').waitFor();
  await button(floating, 'Unpin — let other windows cover this')
    .or(button(floating, 'Keep above all windows'))
    .click();
  await button(floating, 'Unpin — let other windows cover this').waitFor();
  await floating.close();
  await page.getByText('Preview window open').waitFor({ state: 'detached' });

  // A number is copied here, before going home, so that it stays put while phone.connections
  // counts on. Going home and opening another filter must cost the phone exactly one reconnection.
  const { connections } = phone;
  studio.answer('confirm', true);
  await button(page, 'Back to home').click();
  await createFilter(page, 'Second');
  await shows(phone, '"Second"');
  expect(phone.connections).toBe(connections + 1);

  // The lookahead keeps "Preview source …" from matching, which also begins with "Preview".
  await page.getByRole('button', { name: /^(Preview|Live)(?! source)/ }).click();
  await studio.findWindow('preview');
  const left = () => readdirSync(temporary).filter((name) => name.includes('kelvra'));
  expect(left()).toHaveLength(1);
  // With runBeforeUnload the call doesn't wait for the page to be gone, so the end of the program
  // is awaited before the folder is read again.
  await page.close({ runBeforeUnload: true });
  expect(await studio.ended).toBe(0);
  expect(left()).toEqual([]);
});
