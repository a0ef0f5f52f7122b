import { chromium, type Page } from 'playwright-core';
import { Server } from '#practice-server/server';

/** A layout pass of a window with more than 20 open apps; the yardstick moves the same elements by hand. */
export async function bench() {
  const server = await new Server({ port: 0, pages: process.env.PAGES }).start();
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    const page = await browser.newPage({ viewport: { width: 1400, height: 900 } });
    await page.goto(`${server.url}?devpage=layout`);
    await page.getByRole('button', { name: 'Messen' }).click();
    const result = page.getByLabel('Dauer in Millisekunden').filter({ hasText: /\d/ });
    const value = Number(await result.textContent());
    const yardstickValue = await moveByHand(page);
    return [
      {
        name: 'layout pass with 20 apps',
        value,
        unit: 'ms',
        yardstick: 'moving the elements by hand',
        yardstickValue,
      },
    ];
  } finally {
    await browser.close();
    await server.stop();
  }
}

/** The same elements, moved without anything that decides where they go. */
function moveByHand(page: Page): Promise<number> {
  return page.evaluate(() => {
    const elements = document.querySelectorAll<HTMLElement>('layout-manager > *');
    const times = Array.from({ length: 100 }, (_, run) => {
      const start = performance.now();
      for (const { style } of elements) style.width = `${300 + (run % 2) * 20}px`;
      document.body.getBoundingClientRect();
      return performance.now() - start;
    });
    return Math.min(...times);
  });
}
