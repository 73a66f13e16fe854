import type { Page } from 'playwright-core';

/**
 * Leads past the sign-in screen with a new account. The program must have been launched with the
 * `address` of a `startConsoleService` in KELVRA_CONSOLE_API.
 */
export async function signUp(page: Page, email = 'ann@example.com'): Promise<void> {
  await page.getByRole('button', { name: 'Create an account' }).click();
  await page.getByLabel('Your name').fill('Ann');
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill('correct horse');
  await page.getByRole('button', { name: 'Create account' }).click();
  await page.getByRole('heading', { name: 'Create your account' }).waitFor({ state: 'detached' });
}
