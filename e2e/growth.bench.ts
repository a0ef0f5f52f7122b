/*
 * Measures how the cost of a window grows with the company around it. One build of the practice
 * server is started five times, each time with a browser of its own, and a scenario runs in each:
 * the same steps in a small and a large company, a long run of presence changes, and a dashboard
 * with few and with many calls. The figures come from counters of the browser that only go up for
 * processor time, so a cost is the difference of two readings. The page has to be quiet before the
 * first of them, or earlier work would be counted too. The environment has to name PAGES and
 * CHROMIUM.
 */
import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import type { Readable } from 'node:stream';
import { setTimeout as delay } from 'node:timers/promises';
import { build } from 'esbuild';
import { chromium, type Page } from 'playwright-core';

/**
 * What a scenario gets to work with. Inside this module the name hides the browser's own Window
 * type.
 */
interface Window {
  readonly url: string;
  readonly page: Page;
  readonly figures: Figures;
  command(name: string, options: object): Promise<void>;
}

const colleagues = 5000;
const second = 1000;

/** What a window costs in a company of thousands; the yardstick is the same window in a small one. */
export async function bench() {
  const file = 'dist/bench/practice-server.js';
  const options = { bundle: true, platform: 'node', format: 'esm', packages: 'external' } as const;
  // Built once, before any server starts. Packages stay external, so node looks them up from where
  // the bundle lies.
  await build({ ...options, entryPoints: ['practice-server/main.ts'], outfile: file });
  // The names on the left follow the order of the runs. Small and large run at the same time, so a
  // busy machine affects both.
  const [small, large, memory, fewCalls, manyCalls] = await Promise.all([
    inCompany(file, 0, measure),
    inCompany(file, colleagues, measure),
    inCompany(file, colleagues, (page) => changeForLong(page, 90_000)),
    inCompany(file, colleagues, (page) => watchCalls(page, 18)),
    inCompany(file, colleagues, (page) => watchCalls(page, 180)),
  ]);
  // Each name in goals has to be a key of what measure returns, as it is looked up in both
  // results.
  const compared = (name: keyof typeof goals) => ({
    name: `${name}, ${colleagues} colleagues`,
    value: large[name],
    unit: units[name] ?? 's',
    yardstick: 'a small company',
    yardstickValue: small[name],
    goal: goals[name],
  });
  return [
    ...(Object.keys(goals) as (keyof typeof goals)[]).map(compared),
    {
      name: 'memory after 90,000 presence changes',
      value: memory.after,
      unit: 'MB',
      yardstick: 'before',
      yardstickValue: memory.before,
      goal: 1.2,
    },
    {
      name: 'ten seconds of a dashboard with 180 calls',
      value: manyCalls,
      unit: 's',
      yardstick: 'with 18',
      yardstickValue: fewCalls,
      // Ten times the calls bring four times the messages.
      goal: 4.5,
    },
  ];
}

/** Processor time of the page, unless the unit says otherwise. */
const goals = {
  'ten seconds with 50 presence changes each': 1.5,
  'start until the page is quiet': 2,
  'elements after the start': 2,
  'memory after the start': 2,
  'first letter in the search': 1.5,
  'opening a chat': 1.3,
  'switching between two conversations': 1.3,
  'until a letter stands in the filter of the contacts': 2,
};
/**
 * An empty unit stays empty, because ?? replaces only null and undefined. Names that aren't listed
 * are in seconds.
 */
const units: Readonly<Partial<Record<keyof typeof goals, string>>> = {
  'elements after the start': '',
  'memory after the start': 'MB',
};

/** Starts a company of its own, so that several can be measured at once, and logs Lena in. */
async function inCompany<T>(file: string, size: number, run: (window: Window) => Promise<T>): Promise<T> {
  // With port 0 the system picks free ones, so the servers don't collide; the real addresses are
  // read from the output.
  const ports = ['--port=0', '--control-port=0'];
  const server = spawn('node', [file, ...ports, `--pages=${process.env.PAGES}`, `--colleagues=${size}`], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    const { url, control } = await addressesOf(server.stdout);
    const command = async (name: string, options: object) => {
      const headers = { 'Content-Type': 'application/json' };
      const answer = await fetch(control + name, { method: 'POST', headers, body: JSON.stringify(options) });
      // A command that fails ends the run, as figures taken under the wrong load would look like
      // any others.
      if (!answer.ok) throw new Error(`${name}: ${await answer.text()}`);
    };
    // Presence stands still from the start, and a scenario turns it on when it needs it.
    await command('changePresence', { perSecond: 0 });
    const context = await browser.newContext({ locale: 'de-DE', viewport: { width: 1400, height: 900 } });
    const form = { user: 'lena', password: 'secret' };
    // Requests of the context share its cookies with its pages, so the page opened next is logged
    // in.
    await context.request.post(`${url}v2/api/auth?client=test`, { form });
    const page = await context.newPage();
    // Without the await, the finally block would close the browser while the scenario is still
    // running.
    return await run({ url, command, page, figures: await figuresOf(page) });
  } finally {
    await browser.close();
    server.kill();
  }
}

async function addressesOf(output: Readable): Promise<{ readonly url: string; readonly control: string }> {
  // Skips other output until a line of JSON brings both addresses. If the output ends before that,
  // the server has given up.
  for await (const line of createInterface(output)) if (line.startsWith('{')) return JSON.parse(line);
  throw new Error('The practice server did not start.');
}

async function openWindow(page: Page, url: string): Promise<void> {
  await page.goto(url);
  await page.locator('presence-app-person').first().waitFor();
}

async function measure({ url, command, page, figures }: Window) {
  // Waits for quiet before the second reading, so work that goes on after run has returned counts
  // as well.
  const during = async (run: () => Promise<unknown>) => {
    const before = (await figures()).busy;
    await run();
    await untilQuiet(figures);
    return (await figures()).busy - before;
  };
  const start = await during(() => openWindow(page, url));
  const { nodes, memory } = await figures(true);
  const search = page.getByPlaceholder('Name, Nummer oder Raum');
  const letters: number[] = [];
  for (const letter of ['a', 'e', 's']) {
    // Emptying the field causes work of its own, which has to be over before the letter is
    // measured.
    await search.fill('');
    await untilQuiet(figures);
    letters.push(await during(() => search.fill(letter)));
  }
  const chats: number[] = [];
  // The same in both companies.
  for (const room of ['International desk', 'Projekt Nordlicht']) {
    await search.fill(room);
    await untilQuiet(figures);
    chats.push(await during(() => search.press('Enter')));
  }
  const switches: number[] = [];
  // Alternates, so that from the second click on each one leaves the other tab.
  for (const index of [1, 2, 1, 2]) {
    switches.push(await during(() => page.getByRole('tab').nth(index).click()));
  }
  // The contacts stand below the rooms.
  await page.getByRole('button', { name: 'Suchen', exact: true }).last().click();
  const letter = await untilShown(page, 'neumann');
  await page.keyboard.press('Escape');
  // Comes last: the changes go on from here, and they would be counted in every other figure.
  await command('changePresence', { perSecond: 50 });
  return {
    'ten seconds with 50 presence changes each': await busyFor(10, figures),
    'start until the page is quiet': start,
    'elements after the start': nodes,
    'memory after the start': memory,
    // What a window does by itself only adds to it.
    'first letter in the search': Math.min(...letters),
    'opening a chat': Math.min(...chats),
    'switching between two conversations': Math.min(...switches),
    'until a letter stands in the filter of the contacts': letter,
  };
}

/** How long most letters take from the key to the page, in seconds. */
async function untilShown(page: Page, word: string): Promise<number> {
  const times: number[] = [];
  for (const letter of word) {
    // Listens before the key is pressed. The promise is wrapped in an object because a bare one
    // would be awaited right here, before the key that resolves it.
    const shown = await page.evaluateHandle(() => {
      const { promise, resolve } = Promise.withResolvers<number>();
      // The callback of a frame runs before the page is painted, and the timeout in it after that.
      // Both times are in milliseconds, hence the division.
      const isShown = ({ timeStamp }: Event) =>
        requestAnimationFrame(() => setTimeout(() => resolve((performance.now() - timeStamp) / 1000)));
      addEventListener('input', isShown, { capture: true, once: true });
      return { promise };
    });
    await page.keyboard.press(letter);
    times.push(await shown.evaluate(({ promise }) => promise));
  }
  // The middle value: neumann has seven letters, so index 3 of the sorted times, and one slow
  // letter doesn't matter. The word must not be empty.
  return times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!;
}

async function changeForLong({ url, command, page, figures }: Window, changes: number) {
  const perSecond = 500;
  await openWindow(page, url);
  await untilQuiet(figures);
  const { memory: before } = await figures(true);
  await command('changePresence', { perSecond });
  // 90,000 changes at 500 a second take 180 seconds.
  await delay((changes / perSecond) * second);
  await command('changePresence', { perSecond: 0 });
  // Both readings are taken at rest and after collecting garbage, so that what remains is what the
  // window holds on to.
  await untilQuiet(figures);
  return { before, after: (await figures(true)).memory };
}

/** Customers come and go at such a pace that so many are there at any time. */
async function watchCalls({ url, command, page, figures }: Window, calls: number) {
  // Calls of 120 seconds on average, begun every 120 / 180 = 0.67 seconds, make about 180 at a
  // time; for 18 it is one every 6.7 seconds.
  const [average, longest] = [120, 180];
  await command('openCallCenter', { secondsBetweenCalls: average / calls });
  // After as long as the longest call takes, calls end as fast as new ones begin, and the number
  // is steady.
  await delay(longest * second);
  await page.goto(`${url}?app=CallCenterDashboard`);
  await page.locator('cc-agents li').first().waitFor();
  // A fixed pause for the start, since a dashboard with this many calls may never be quiet.
  await delay(10 * second);
  return busyFor(10, figures);
}

type Figures = Awaited<ReturnType<typeof figuresOf>>;

async function figuresOf(page: Page) {
  const session = await page.context().newCDPSession(page);
  // What else the machine does at the same time doesn't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async (collect = false) => {
    if (collect) await session.send('HeapProfiler.collectGarbage');
    const { metrics } = await session.send('Performance.getMetrics');
    // A metric the browser doesn't report counts as 0.
    const of = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? 0;
    return { busy: of('TaskDuration'), nodes: of('Nodes'), memory: of('JSHeapUsedSize') / 1e6 };
  };
}

/** For as long as it does more than a tenth of what it could. */
async function untilQuiet(figures: Figures): Promise<void> {
  // The first values only let the loop begin. From 3.00 to 3.25 busy seconds it goes round again,
  // from 3.25 to 3.30 it ends. There is no time limit, so it must not be used under steady load.
  for (let before = 0, now = 1; now - before > 0.1; ) {
    before = (await figures()).busy;
    await delay(second);
    now = (await figures()).busy;
  }
}

async function busyFor(seconds: number, figures: Figures) {
  const { busy } = await figures();
  await delay(seconds * second);
  return (await figures()).busy - busy;
}
