import { execFileSync } from 'node:child_process';
import { chromium, type Page } from 'playwright-core';
import { Server } from '#practice-server/server';

/** Scrolling through a timeline of 10,000 entries; the yardstick scrolls an empty page of the same length. */
export async function bench() {
  execFileSync(process.execPath, ['tools/build.ts'], { stdio: 'inherit' });
  const server = await new Server({ port: 0, pages: 'dist/ui' }).start();
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 }, locale: 'de-DE' });
    await page.goto(`${server.url}?devpage=timeline`);
    await page.getByLabel('Benutzername').fill('lena');
    await page.getByLabel('Passwort', { exact: true }).fill('secret');
    await page.getByRole('button', { name: 'Anmelden', exact: true }).click();
    await page.locator('long-timeline .msg').first().waitFor();
    const value = await scroll(page);
    await page.evaluate(() => {
      const scroller = document.querySelector<HTMLElement>('long-timeline')!;
      const height = scroller.scrollHeight;
      scroller.innerHTML = `<div style="height: ${height}px"></div>`;
      scroller.scrollTop = height;
    });
    const yardstickValue = await scroll(page);
    return [
      {
        name: 'scrolling through 10,000 entries',
        value,
        unit: 'ms per frame',
        yardstick: 'scrolling an empty page',
        yardstickValue,
      },
    ];
  } finally {
    await browser.close();
    await server.stop();
  }
}

/** As fast as somebody turns a wheel, from the end upwards. */
function scroll(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const scroller = document.querySelector<HTMLElement>('long-timeline')!;
    const frame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve));
    const start = await frame();
    const frames = 300;
    for (let i = 0; i < frames; i++) {
      scroller.scrollTop -= 100;
      await frame();
    }
    return ((await frame()) - start) / frames;
  });
}
