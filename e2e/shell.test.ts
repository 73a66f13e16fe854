/*
 * Drives a whole running program from outside: its windows, menu, dialogs and exit. Each test
 * launches a program into the shared `studio`, which the hook closes afterwards, so the tests must
 * run one after another. Code inside `evaluate` runs in the page and reaches the host through
 * `window.hostApi`. What the host does is read from `reports`, `logged` and `ended`. A prepared
 * dialog answer has to be set with `answer` before the step that brings the dialog up.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { bridgeObjects } from '../bridge/channels';
import { launchStudio, type Studio, waitUntil } from './launch';

let studio: Studio | undefined;
// A launch that fails leaves `studio` undefined, hence the optional call. Clearing it keeps a
// later hook from closing the same program twice.
afterEach(async () => {
  await studio?.close();
  studio = undefined;
});

/** Installs a close guard as the editor does, with fixed answers. */
async function openProject(page: Studio['page'], answers: { name: string; saved: boolean }) {
  // The function is sent to the page as text and sees no variables of the test, so the answers
  // travel as an argument.
  await page.evaluate(async ({ name, saved }) => {
    window.hostApi?.notifyDirty(true);
    // Any action but 'query' gets `saved`. With false, a save that the author chose counts as not
    // done, and the program has to stay open.
    window.hostApi?.onCloseRequest((action) =>
      action === 'query' ? { dirty: true, name } : { saved },
    );
    // A notice has no answer; once a question behind it has one, the host knows, whatever the page does.
    await window.hostApi?.previewGetState();
  }, answers);
}

/** Answers the question about unsaved changes, and gives the program's exit code. */
async function endUnsaved({ page, ended }: Studio): Promise<number | null> {
  const answer = page.getByRole('button', { name: "Don't Save" });
  await answer.waitFor();
  // The program may be gone before the click is confirmed.
  answer.click().catch(() => undefined);
  // The exit code is the proof that the click worked, so a click that fails because the page is
  // gone does no harm.
  return ended;
}

test('the window opens, reaches every bridge object and hears bare failure messages', async () => {
  studio = await launchStudio();
  const { page } = studio;
  const methods = await page.evaluate((names) => {
    // Functions can't leave the page, so only their names are compared. A bridge object that is
    // missing altogether makes `Object.keys` throw, which fails the test as well.
    const found = names.map((name) => [name, Object.keys(Reflect.get(window, name)).sort()]);
    return Object.fromEntries(found) as Record<string, string[]>;
  }, Object.keys(bridgeObjects));
  for (const [name, table] of Object.entries(bridgeObjects)) {
    // The page may offer more than the table lists, but nothing from the table may be absent.
    expect(methods[name]).toEqual(expect.arrayContaining(Object.keys(table)));
  }
  // The bytes 0 and 255 would not survive being treated as text on the way to the file and back.
  // Their type is checked in the page, where the caller gets them.
  const answers = await page.evaluate(async () => ({
    userData: await window.hostApi?.getPath('userData'),
    bytes: await window.hostApi
      ?.getPath('userData')
      .then((folder) => window.hostApi?.writeFile(`${folder}/x`, new Uint8Array([0, 255])))
      .then(async () => window.hostApi?.readFile(`${await window.hostApi.getPath('userData')}/x`))
      .then((bytes) => [bytes instanceof Uint8Array, ...(bytes ?? [])]),
    failure: await window.kelvraUpdates
      ?.download({ url: '', sha256: '' })
      .catch((error: Error) => error.message),
  }));
  // The comparison is exact, so a failure message with a prefix added on its way to the page would
  // not pass.
  expect(answers).toEqual({
    userData: studio.userData,
    bytes: [true, 0, 255],
    failure: 'No installer to download.',
  });
});

test('unsaved changes hold a close and a quit until the author has decided', async () => {
  studio = await launchStudio();
  await openProject(studio.page, { name: 'Sunglasses', saved: false });
  // Filters afresh at each call, so boxes reported since the last look are included.
  const boxes = () => studio?.reports.filter(({ action }) => action === 'showMessageBox') ?? [];

  // The window frame's button: the page may refuse to be left, and the host takes over.
  studio.answer('showMessageBox', { response: 2 });
  // With `runBeforeUnload` the call doesn't wait for the page to close, so the next line polls for
  // the question. Response 2 is the third button, 'Cancel', and the program stays.
  await studio.page.close({ runBeforeUnload: true });
  await waitUntil('the question', async () => boxes()[0] ?? null);
  expect(boxes()[0]?.details).toMatchObject({
    message: 'Do you want to save the changes you made to Sunglasses?',
    buttons: ['Save…', "Don't Save", 'Cancel'],
  });

  // Response 0 is 'Save…'. The page then answers `saved: false`, so the quit must be called off;
  // the request to the host below shows that both sides still run.
  studio.answer('showMessageBox', { response: 0 });
  studio.requestQuit();
  await waitUntil('the second question', async () => boxes()[1] ?? null);
  expect(await studio.page.evaluate(() => window.hostApi?.previewGetState())).toEqual({
    open: false,
    alwaysOnTop: true,
  });

  // Unanswered, the question is drawn over the page.
  studio.requestQuit();
  expect(await endUnsaved(studio)).toBe(0);
});

test('a page that hangs can still be asked about, and closed', async () => {
  studio = await launchStudio();
  const { page } = studio;
  await openProject(page, { name: 'Sunglasses', saved: false });
  // It hangs before the question comes: one that is drawn already would wait with the page.
  const hangs = page.waitForEvent('console');
  // This promise can't resolve, for the loop never gives the page's thread back. It is kept and
  // not awaited.
  const hanging = page.evaluate(() => {
    console.log('The page hangs from here on.');
    for (;;);
  });
  // The evaluation fails once the page is closed, and without a handler that would count as an
  // unhandled rejection.
  hanging.catch(() => undefined);
  // The listener was set before the evaluation began, so the message can't slip by. Once it is
  // here, the page is about to enter the loop.
  await hangs;
  studio.requestQuit();
  expect(await endUnsaved(studio)).toBe(0);
});

test('host and page may load the page again, and what it left unsaved holds nobody', async () => {
  studio = await launchStudio();
  const { page } = studio;
  // The page's own reload waits for a timer, so that `evaluate` can return before its page is torn
  // down.
  const roads = [
    () => studio?.chooseMenuItem('Reload Window (dev)'),
    () => page.evaluate(() => setTimeout(() => location.reload())),
  ];
  for (const reload of roads) {
    await openProject(page, { name: 'Sunglasses', saved: false });
    // The mark is lost with the old window object. Without it, the wait below could be met by the
    // page that is about to go.
    await page.evaluate(() => Object.assign(window, { isOld: true }));
    await reload();
    await page.waitForFunction(() => window.hostApi && !('isOld' in window));
  }
  studio.requestQuit();
  // Reports are read only after the exit, when no late question can be added to them.
  expect(await studio.ended).toBe(0);
  expect(studio.reports).toEqual([]);
});

test('the browser’s "Back" and "Reload" leave the page as it is, and closing still asks', async () => {
  studio = await launchStudio();
  const { page } = studio;
  await openProject(page, { name: 'Sunglasses', saved: false });
  const browser = await page.context().newCDPSession(page);
  // The protocol sends no page events, such as the closed dialog awaited below, until this is
  // called.
  await browser.send('Page.enable');
  const { entries } = await browser.send('Page.getNavigationHistory');
  const roads = [
    () => browser.send('Page.navigateToHistoryEntry', { entryId: entries[0]!.id }),
    () => browser.send('Page.reload'),
  ];
  for (const leave of roads) {
    // Listening starts before the page is asked to leave, as the dialog may be closed before
    // `leave` returns.
    const answered = new Promise((resolve) => browser.once('Page.javascriptDialogClosed', resolve));
    await leave();
    // False means that the dialog was dismissed, which keeps the page where it is.
    expect(await answered).toMatchObject({ result: false });
    // By the second answer, the host has heard all that the page had to say to a close request.
    await page.evaluate(() => window.hostApi?.previewGetState());
    await page.evaluate(() => window.hostApi?.previewGetState());
    expect(studio.reports).toEqual([]);
  }
  await page.close({ runBeforeUnload: true });
  expect(await endUnsaved(studio)).toBe(0);
});

test('the browser gets neither its keys nor a right click, except that in a text field', async () => {
  studio = await launchStudio();
  const { page } = studio;
  // The handle keeps the events in the page. They are caught first, in the capture phase, but
  // `defaultPrevented` is read later, when the page's own handlers have had their turn.
  const heard = await page.evaluateHandle(() => {
    const events: Event[] = [];
    for (const type of ['keydown', 'contextmenu']) {
      window.addEventListener(type, (event) => events.push(event), { capture: true });
    }
    return events;
  });
  const isKept = () => heard.evaluate((events) => events.at(-1)?.defaultPrevented);
  await page.getByRole('heading', { name: 'Welcome back' }).click({ button: 'right' });
  expect(await isKept()).toBe(true);
  await page.getByLabel('Email').click({ button: 'right' });
  expect(await isKept()).toBe(false);
  // The second time round in the menu, which keeps its keys to itself.
  for (const first of ['Escape', 'F10']) {
    await page.keyboard.press(first);
    // A chord sends a keydown for each of its keys. For 'Control+N' that is Control, then N, and
    // `isKept` looks at the last one.
    for (const keys of ['F1', 'Control+Shift+Delete', 'Control+Shift+P', 'Control+N']) {
      await page.keyboard.press(keys);
      expect(await isKept(), keys).toBe(true);
    }
  }
  await page.keyboard.press('F12');
  expect(await isKept()).toBe(false);
});

test('a profile that is there already stops offering to save passwords, and keeps the rest', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'kelvra-e2e-'));
  // Runs after the `afterEach` hook, so the program is closed before its folder goes. The retries
  // allow for files that are released late.
  onTestFinished(() => rmSync(userData, { recursive: true, force: true, maxRetries: 5 }));
  const file = join(userData, 'browser', 'Default', 'Preferences');
  mkdirSync(dirname(file), { recursive: true });
  // The first value has to be turned round by the launch; `other` stands for settings that must
  // survive it.
  writeFileSync(file, JSON.stringify({ credentials_enable_service: true, other: 1 }));
  studio = await launchStudio({ userData });
  const preferences = JSON.parse(readFileSync(file, 'utf8'));
  expect(preferences).toMatchObject({ credentials_enable_service: false, other: 1 });
});

test('a crashed page is loaded again, and explained when it repeats', async () => {
  studio = await launchStudio();
  const crash = async () => {
    // Asks for a session each time, since the one from before the first crash belongs to a page
    // that is gone.
    const session = await studio?.page.context().newCDPSession(studio.page);
    // A crashed page may never reply to the command, so awaiting it could block the test.
    session?.send('Page.crash').catch(() => undefined);
  };
  await crash();
  // Connecting before the host has noticed the crash could reach the dead page.
  await studio.logged('[Main] renderer gone (reason=crashed); recovering by reload');
  await studio.connect();
  expect(await studio.page.evaluate(() => typeof window.hostApi)).toBe('object');

  // Has to be ready before the second crash, because the host asks as soon as it sees the
  // repetition.
  studio.answer('showMessageBox', { response: 0 });
  await crash();
  await waitUntil('the message', async () => studio?.reports[0] ?? null);
  expect(studio.reports[0]?.details).toMatchObject({ message: 'The preview engine crashed' });
  await studio.connect();
  await studio.page.getByText('Kelvra Studio').first().waitFor();
});

test('the floating preview window opens once and hears the menu while it has the focus', async () => {
  studio = await launchStudio();
  const { page } = studio;
  await page.evaluate(() => {
    const heard: string[] = [];
    // Kept on the window, since the later evaluations share no variables with this one.
    Object.assign(window, { heard });
    window.hostApi?.onPreviewRequestState(() => heard.push('state wanted'));
    window.hostApi?.onPreviewWindowState(({ open }) => heard.push(`open ${open}`));
    window.hostApi?.onMenuUndo(() => heard.push('undo'));
  });
  await page.evaluate(() => window.hostApi?.previewOpen());
  await page.evaluate(() => window.hostApi?.previewOpen());
  const preview = await studio.findWindow('preview');
  const heard = () => page.evaluate(() => Reflect.get(window, 'heard') as string[]);
  const hears = (event: string) =>
    waitUntil(event, async () => ((await heard()).includes(event) ? true : null));
  await hears('state wanted');
  await preview.evaluate(() => {
    window.hostApi?.onPreviewState((state) => document.body.append(`got ${state}`));
    window.hostApi?.onMenuUndo(() => document.body.append('undone here'));
  });
  await page.evaluate(() => window.hostApi?.previewPushState('the state'));
  await preview.getByText('got the state').waitFor();
  // The click puts the focus in the preview window, which decides who hears the undo key.
  await preview.locator('body').click();
  await preview.keyboard.press('Control+Z');
  await preview.getByText('undone here').waitFor();
  await page.evaluate(() => window.hostApi?.previewClose());
  await hears('open false');
  // The exact list shows two things: the second `previewOpen` reported no second opening, and the
  // undo pressed in the preview did not reach this window.
  expect(await heard()).toEqual(['open true', 'state wanted', 'open false']);
});
