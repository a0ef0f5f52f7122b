/*
 * Opens and closes the same apps over and over and compares what the page and the server hold
 * before and after. Two rounds come first, so that what is loaded once and kept is already part of
 * the starting measure. Then the growth per round of nodes, listeners and subscriptions has to
 * stay below a limit, while the running intervals must match exactly. The figures come from the
 * browser's debugging protocol, from a wrapper around the page's timers and from the server.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { TestApp } from './support/app';
import { mainWindow, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [, , lena] = users;
const rounds = 3;
/** What the menu opens, and something that stands there once it is loaded. */
const apps = {
  'Mein Verlauf': 'app-timeline [role=listitem]',
  Benutzer: 'entity-list >> text=Anna Berg',
  Callcenter: 'cc-agents li',
  Einstellungen: 'unified-settings-app >> text=Konto',
};
/**
 * Each measurement collects garbage and asks the server, so polling is slower than usual.
 */
const seldom = { interval: 500 };

/** Keeps the intervals of all timers that run, by their ids. */
function watchTimers(): void {
  const running = new Map<number, number>();
  // The originals are kept before the replacement, otherwise the new functions would call
  // themselves.
  const { clearInterval: clear, setInterval: set } = window;
  Object.assign(window, {
    running,
    setInterval(...options: Parameters<typeof set>) {
      const id = set(...options);
      // A missing delay counts as 0, which is how browsers treat it.
      running.set(id, options[1] ?? 0);
      return id;
    },
    clearInterval(id: number) {
      running.delete(id);
      clear(id);
    },
  });
}

/** What the page and its server still hold when nobody uses it. */
async function held(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  // One collection may only release what the next can remove, hence several in a row before
  // counting.
  for (let i = 0; i < 3; i++) await session.send('HeapProfiler.collectGarbage');
  const { metrics } = await session.send('Performance.getMetrics');
  const of = (name: string) => metrics.find((metric) => metric.name === name)!.value;
  await session.detach();
  // Given as text because running exists only in the browser. Without a comparator the numbers are
  // sorted as text: 1000 comes before 500, and 60000 after both. The list expected by the test has
  // 60000 appended at its end, so it relies on that order.
  const timers = await page.evaluate<number[]>('[...running.values()].sort()');
  const [client] = await app.server.control.clients({ user: lena.name });
  return {
    nodes: of('Nodes'),
    listeners: of('JSEventListeners'),
    timers,
    subscriptions: client!.subscriptions,
  };
}

it.runIf(ownServer)(
  'a window that is used for weeks holds no more than on its first day',
  async () => {
    // The wrapper is handed to open and not evaluated afterwards, because a timer set before it
    // would be missing from the list.
    const page = await app.open({ user: lena }, '', watchTimers);
    await mainWindow(page).waitFor();
    const tabs = page.getByRole('tab');
    // A middle click closes a tab. Waiting until no second tab is left makes sure that every app
    // starts from the same state.
    const close = async () => {
      await tabs.last().click({ button: 'middle' });
      await tabs.nth(1).waitFor({ state: 'detached' });
    };
    const openFromMenu = async (name: string) => {
      await menuButton(page).click();
      await page.getByRole('navigation').getByRole('button', { name, exact: true }).last().click();
    };
    const goRound = async () => {
      await page.getByRole('region', { name: 'Kontakte' }).getByText('Anna Berg').click();
      await page.getByRole('textbox', { name: 'Nachricht' }).waitFor();
      await close();
      for (const [name, content] of Object.entries(apps)) {
        await openFromMenu(name);
        await page.locator(content).first().waitFor();
        await close();
      }
    };
    // The first conversation starts the clock that tells what is today's.
    const timers = [...(await held(page)).timers, 60_000];
    for (let round = 0; round < 2; round++) await goRound();
    const before = await held(page);
    for (let round = 0; round < rounds; round++) await goRound();
    /** Of the tab that was closed last, something may stay. */
    const lost = async () => {
      const { nodes, listeners, subscriptions, timers } = await held(page);
      // Growth is averaged over the rounds: 600 more nodes after three rounds are 200 a round,
      // which is still allowed.
      const inRound = (now: number, then: number) => (now - then) / rounds;
      const tooMany = [
        inRound(nodes, before.nodes) > 200,
        inRound(listeners, before.listeners) > 20,
        // With a slow server, the last one may have been on its way.
        inRound(subscriptions, before.subscriptions) >= 1,
      ];
      return { timers, tooMany };
    };
    // Polled, as things may be released some time after a tab has closed. The flags are compared
    // instead of the figures, which vary.
    await expect.poll(lost, seldom).toEqual({ timers, tooMany: [false, false, false] });

    // Another conversation must not start a second clock: the list still holds the single 60000
    // that was added.
    await page.getByRole('region', { name: 'Kontakte' }).getByText('Anna Berg').click();
    await page.getByRole('textbox', { name: 'Nachricht' }).waitFor();
    await expect.poll(async () => (await held(page)).timers, seldom).toEqual(timers);
  },
  480_000,
);
