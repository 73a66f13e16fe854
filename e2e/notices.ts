import type { Page } from 'playwright-core';

/** Notices go again after a few seconds, before a test on a busy machine may have looked. */
export const keepNotices = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const notices: string[] = [];
    const known = new WeakMap<Element, string>();
    const look = () => {
      for (const card of document.querySelectorAll('[data-notices] > [role]')) {
        const text = card.textContent;
        if (known.get(card) !== text) notices.push(text);
        known.set(card, text);
      }
    };
    new MutationObserver(look).observe(document, {
      childList: true,
      characterData: true,
      subtree: true,
    });
    Object.assign(window, { notices });
  });

/** Waits for a notice with this text and takes it, so that the next wait is for another one. */
export async function noticed(page: Page, text: string): Promise<void> {
  await page.waitForFunction((wanted) => {
    const { notices } = window as unknown as { notices: string[] };
    const place = notices.findIndex((notice) => notice.includes(wanted));
    return place >= 0 && notices.splice(place, 1).length > 0;
  }, text);
}
