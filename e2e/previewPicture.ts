import type { Page } from 'playwright-core';

/**
 * A few pixels of the preview as text, or nothing while it is black;
 * reading them fails when the source was not the page's own.
 */
export const look = (page: Page) =>
  page.evaluate(() => {
    const small = Object.assign(document.createElement('canvas'), { width: 16, height: 16 });
    const context = small.getContext('2d');
    const preview = document.querySelector<HTMLCanvasElement>('#kelvra-engine-canvas');
    if (!context || !preview) return '';
    context.drawImage(preview, 0, 0, 16, 16);
    const { data } = context.getImageData(0, 0, 16, 16);
    return data.some((value, index) => index % 4 < 3 && value > 40) ? data.join() : '';
  });
