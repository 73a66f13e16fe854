/** What most authors do first, for tests that are about what comes next. */
import type { Locator, Page } from 'playwright-core';
import type { Studio } from './launch';
import { noticed } from './notices';

/**
 * Without `exact`, a name matches any part of a label in any case, so 'Save' would also find
 * "Don't Save".
 */
export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** Leads past the sign-in screen with a new account. */
export async function signUp(page: Page, email = 'ann@example.com'): Promise<void> {
  await button(page, 'Create an account').click();
  await page.getByLabel('Your name').fill('Ann');
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill('correct horse');
  await button(page, 'Create account').click();
  // The heading goes away only when the form is left, so a refused sign-up ends in a timeout here.
  await page.getByRole('heading', { name: 'Create your account' }).waitFor({ state: 'detached' });
}

/**
 * The name becomes part of a regular expression below, so it must not contain characters with a
 * meaning there.
 */
export async function createFilter(page: Page, name: string): Promise<void> {
  await button(page, 'New filter').click();
  await page.getByLabel('Call it').fill(name);
  await button(page, 'Create filter').click();
  // The editor shows the name with a capital.
  await page.getByRole('heading', { name: new RegExp(`^${name}$`, 'i') }).waitFor();
}

export async function openFile(studio: Studio, filePath: string): Promise<void> {
  // The dialog isn't part of the page and can't be clicked, so its answer must be waiting before
  // the button is pressed.
  studio.answer('showOpenDialog', { canceled: false, filePaths: [filePath] });
  await button(studio.page, 'Open file').click();
}

/** Saves a filter that has no file yet. */
export async function saveAs(studio: Studio, filePath: string): Promise<void> {
  studio.answer('showSaveDialog', { canceled: false, filePath });
  await button(studio.page, 'Save').click();
  // Callers may read the file only after this notice.
  await noticed(studio.page, 'Project saved');
}

export async function dropFiles(
  target: Locator,
  files: Readonly<Record<string, Uint8Array>>,
): Promise<void> {
  // Base64 carries the bytes into the page as plain strings: 0 and 255 become 'AP8=', and `atob`
  // below gives character codes 0 and 255 again.
  const texts = Object.entries(files).map(
    ([name, bytes]) => [name, Buffer.from(bytes).toString('base64')] as const,
  );
  // A `DataTransfer` can't be copied out of the page, so a handle to it is passed on.
  const dataTransfer = await target.page().evaluateHandle((dropped) => {
    const transfer = new DataTransfer();
    for (const [name, text] of dropped) {
      const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
      transfer.items.add(new File([bytes], name));
    }
    return transfer;
  }, texts);
  // All three events share one transfer, in the order of a real drag.
  for (const type of ['dragenter', 'dragover', 'drop']) {
    await target.dispatchEvent(type, { dataTransfer });
  }
}
