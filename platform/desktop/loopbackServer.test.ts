/*
 * Starts the server on a free port and checks over HTTP that a page needs the token's cookie,
 * while the blank page needs nothing and doesn't give the token away.
 */
import { expect, test } from 'vitest';
import { blankPath, openLink, programCookie, serveScheme, startServer } from './loopbackServer';

test('only who knows the token gets the pages, and the first page doesn’t tell it', async () => {
  serveScheme('http', () => new Response('the program'));
  const address = `http://127.0.0.1:${await startServer()}`;
  // The link is a path with a query, so it needs a base address before the token can be read from
  // it.
  const link = new URL(
    openLink(1, () => undefined),
    address,
  );
  const token = link.searchParams.get('token')!;
  const blank = await fetch(address + blankPath);
  expect(blank.status).toBe(200);
  expect(blankPath + (await blank.text())).not.toContain(token);

  expect((await fetch(`${address}/index.html`)).status).toBe(403);
  const headers = { cookie: `${programCookie.name}=${token}` };
  expect(await (await fetch(`${address}/index.html`, { headers })).text()).toBe('the program');
});
