/*
 * Checks where popups open, how they close and how the window shares its room, on a sample page
 * that needs no login. Positions are measured as boxes in the browser's window and polled, because
 * popups move into place after they appear. The helpers open the page at a given size, find a
 * button by name and turn an element into a box with all four edges. The tests about the window
 * then compare which texts are visible at which width, and what survives a resize.
 */
import type { Locator, Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { focused } from './support/keyboard';

const app = new TestApp();

async function open(
  size: { width: number; height: number },
  scheme: 'light' | 'dark' = 'light',
): Promise<Page> {
  // The size is set after loading, so the layout has to adapt to it. Waiting for a button makes
  // sure the sample page has been drawn.
  const page = await app.open({ scheme }, '?devpage=layout');
  await page.setViewportSize(size);
  await button(page, 'Links').waitFor();
  return page;
}
/**
 * The first match is taken, as the same name may occur more than once on the page.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first();
const wide = { width: 1400, height: 860 };

/**
 * Playwright gives null for an element that is not visible. Throwing here keeps a later comparison
 * from working with missing numbers.
 */
async function boxOf(element: Locator) {
  const box = await element.boundingBox();
  if (!box) throw new Error(`${element} is not shown`);
  return { ...box, right: box.x + box.width, bottom: box.y + box.height };
}

describe('popups', () => {
  it('open beside their button and inside the window, at every edge', async () => {
    const page = await open(wide);
    for (const name of ['Links', 'Rechts', 'Unten']) {
      await button(page, name).scrollIntoViewIfNeeded();
      // Measured after scrolling, because scrolling moves the button within the window and an
      // older box would be off.
      const anchor = await boxOf(button(page, name));
      await button(page, name).click();
      const popup = page.getByText(`Ein Popup, das ${name.toLowerCase()} aufgeht`).locator('..');
      // Gives false while the popup is not level with its button, otherwise the distance above or
      // below it. With a button from y 100 to 130 and a popup from 134 to 234, the two candidates
      // are 100 - 234 = -134 and 134 - 130 = 4, and the larger one is the gap. An overlap gives a
      // negative number.
      const gap = async () => {
        const box = await boxOf(popup);
        const isBeside = box.x < anchor.right + 8 && box.right > anchor.x - 8;
        return isBeside && Math.max(anchor.y - box.bottom, box.y - anchor.bottom);
      };
      // With 0 digits, anything less than half a pixel from 4 passes. The name in the message
      // tells which button failed.
      await expect.poll(gap, { message: name }).toBeCloseTo(4, 0);
      const { x, y, right, bottom } = await boxOf(popup);
      const isInside = x >= 0 && right <= wide.width && y >= 0 && bottom <= wide.height;
      expect(isInside, name).toBe(true);
      // A second click on the same button closes the popup, and the next round must start without
      // it.
      await button(page, name).click();
      await popup.waitFor({ state: 'detached' });
    }
  });

  it('grow with their content without leaving the window', async () => {
    const page = await open({ width: 1400, height: 420 });
    await button(page, 'Rechts').click();
    const popup = page.getByText('Ein Popup, das rechts aufgeht').locator('..');
    // Six times more content is more than a window 420 high can show, so the popup has to scroll
    // inside itself.
    for (let i = 0; i < 6; i++) await popup.getByRole('button', { name: 'Mehr' }).click();
    await expect
      .poll(() => popup.evaluate((element) => element.scrollHeight > element.clientHeight))
      .toBe(true);
    // Polled after the scrolling check, as the popup may first grow and only then be moved up.
    await expect.poll(async () => (await boxOf(popup)).bottom).toBeLessThanOrEqual(420);
  });

  it('close one by one with Escape, and the keyboard returns', async () => {
    const page = await open(wide);
    await button(page, 'Links').focus();
    await page.keyboard.press('Enter');
    await page.getByText('Ein Popup, das links aufgeht').waitFor();
    await expect.poll(() => focused(page)).toBe('Mehr');
    // Focus goes from 'Mehr' to the next button of the popup, and Enter there opens the second
    // one.
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    const second = page.getByText('Von einem Popup aus geöffnet');
    await second.waitFor();
    await page.keyboard.press('Escape');
    await second.waitFor({ state: 'detached' });
    // The first Escape may close only the upper popup, so the lower one must still be there.
    await page.getByText('Ein Popup, das links aufgeht').waitFor();
    await page.keyboard.press('Escape');
    await page.getByText('Ein Popup, das links aufgeht').waitFor({ state: 'detached' });
    // Focus returns to the button that opened the first popup, so the user goes on where they left
    // off.
    await expect.poll(() => focused(page)).toBe('Links');
  });

  it('with a title can be moved, but not lost', async () => {
    const page = await open(wide);
    await button(page, 'Fenster').click();
    const title = page.getByText('Eigenes Fenster');
    const from = await boxOf(title);
    // Leaves the mouse button down, so the position can be checked in the middle of the drag. The
    // caller has to release it before the next drag.
    const drag = async (x: number, y: number) => {
      const { x: left, y: top } = await boxOf(title);
      await page.mouse.move(left + 5, top + 5);
      await page.mouse.down();
      // Several small moves instead of one jump, so that the page sees a drag under way.
      await page.mouse.move(left + 5 + x, top + 5 + y, { steps: 4 });
    };
    await drag(-120, 90);
    await expect.poll(() => boxOf(title)).toMatchObject({ x: from.x - 120, y: from.y + 90 });
    await page.mouse.up();
    // Far beyond every edge of the window, to find out where the movement is stopped.
    await drag(3000, 3000);
    await expect.poll(async () => (await boxOf(title)).x).toBeGreaterThan(from.x);
    const corner = await boxOf(title);
    // Only the upper left corner of the title has to stay inside, which leaves something to take
    // hold of.
    expect([corner.x < wide.width, corner.y < wide.height]).toEqual([true, true]);
    await page.mouse.up();
    // A click elsewhere does not close a popup with a title.
    await button(page, 'Links').click();
    await title.waitFor();
  });

  it('lie above an app that fills the screen', async () => {
    const page = await open(wide);
    await button(page, 'Vollbild').click();
    await page.getByText('Räume').waitFor({ state: 'hidden' });
    await button(page, 'Fenster').click();
    // Clicking needs more than presence: Playwright waits until the text itself would receive the
    // click, so this fails if the full-screen app covers the popup.
    await page.getByText('Am Titel lässt es sich verschieben.').click();
    await button(page, 'Schließen').click();
    await page.getByText('Eigenes Fenster').waitFor({ state: 'detached' });
    await page.evaluate(() => document.exitFullscreen());
    await page.getByText('Räume').waitFor();
  });
});

describe('the window', () => {
  // Each row gives a size, a colour scheme and the texts that fit. With less width the newest
  // panel wins: at 400 only the details remain.
  it.each([
    [
      'wide',
      { width: 1500, height: 860 },
      'light',
      ['Räume', 'Über den Raum', 'Einzelheiten zu Kantine', 'Kantine, Beitrag 1'],
    ],
    ['medium', { width: 1000, height: 700 }, 'dark', ['Räume', 'Über den Raum', 'Einzelheiten zu Kantine']],
    ['narrow', { width: 400, height: 780 }, 'dark', ['Einzelheiten zu Kantine']],
  ] as const)('shows what there is room for when it is %s', async (name, size, scheme, shown) => {
    const page = await open(size, scheme);
    await button(page, 'Einzelheiten').click();
    await page.getByText('Einzelheiten zu Kantine').waitFor();
    const all = ['Räume', 'Über den Raum', 'Einzelheiten zu Kantine', 'Kantine, Beitrag 1'];
    const visible = async () => {
      const texts = all.map((text) => page.getByText(text, { exact: true }).first());
      const areVisible = await Promise.all(texts.map((text) => text.isVisible()));
      // Keeps the order of all, so the result can be compared directly with the row's list.
      return all.filter((_, index) => areVisible[index]);
    };
    await expect.poll(visible).toEqual(shown);
    await app.photograph(page, `layout-${name}`);
    await expectAccessible(page);
  });

  it('lays itself out while its size changes, and keeps what was typed and scrolled to', async () => {
    const page = await open(wide);
    await page.getByLabel('Nachricht').fill('Guten Tag');
    // Two levels above the button is the element that scrolls.
    const room = button(page, 'Links').locator('../..');
    await room.evaluate((element) => element.scrollTo({ top: 300 }));
    await page.getByRole('button', { name: 'Buchhaltung' }).click();
    await page.getByText('Buchhaltung, Beitrag 1', { exact: true }).waitFor();
    // At this width the rooms are reached through tabs, and 'Kantine' has to be brought back to
    // the front.
    await page.setViewportSize({ width: 900, height: 700 });
    await page.getByRole('tab', { name: 'Kantine' }).click();
    await page.getByText('Kantine, Beitrag 9', { exact: true }).waitFor();
    // Rearranging elements in the document can reset their scroll position, so 300 shows that it
    // was kept or restored.
    await expect.poll(() => room.evaluate((element) => element.scrollTop)).toBe(300);
    expect(await page.getByLabel('Nachricht').first().inputValue()).toBe('Guten Tag');
    // The room now reaches the right edge of a window that is 900 wide.
    expect((await boxOf(room)).right).toBe(900);
  });
});
