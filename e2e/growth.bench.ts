import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { build } from 'esbuild';
import { chromium, type Page } from 'playwright-core';

interface Company {
  readonly url: string;
  command(name: string, options: object): Promise<unknown>;
  end(): void;
}

const colleagues = 5000;
const second = 1000;

/** What a window costs in a company of thousands; the yardstick is the same window in a small one. */
export async function bench() {
  const file = 'dist/bench/practice-server.js';
  const options = { bundle: true, platform: 'node', format: 'esm', packages: 'external' } as const;
  await build({ ...options, entryPoints: ['practice-server/main.ts'], outfile: file });
  const small = await measure(await open(file, 0));
  const large = await measure(await open(file, colleagues), colleagues / 250);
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
      name: 'memory after 10,000 presence changes',
      value: large.memoryLater,
      unit: 'MB',
      yardstick: 'before',
      yardstickValue: large.before,
      goal: 1.2,
    },
    {
      name: 'dashboard with 180 calls',
      value: large.manyCalls,
      unit: 's',
      yardstick: 'with 18',
      yardstickValue: large.fewCalls,
      goal: 3,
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
};
const units: Readonly<Partial<Record<keyof typeof goals, string>>> = {
  'elements after the start': '',
  'memory after the start': 'MB',
};

async function open(file: string, size: number): Promise<Company> {
  const ports = ['--port=0', '--control-port=0'];
  const server = spawn('node', [file, ...ports, `--pages=${process.env.PAGES}`, `--colleagues=${size}`], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  for await (const line of createInterface(server.stdout)) {
    if (!line.startsWith('{')) continue;
    const { url, control } = JSON.parse(line);
    return {
      url,
      async command(name, options) {
        const headers = { 'Content-Type': 'application/json' };
        const answer = await fetch(control + name, {
          method: 'POST',
          headers,
          body: JSON.stringify(options),
        });
        if (!answer.ok) throw new Error(`${name}: ${await answer.text()}`);
      },
      end: () => void server.kill(),
    };
  }
  throw new Error('The practice server did not start.');
}

async function measure(company: Company, hotlines = 0) {
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    await company.command('changePresence', { perSecond: 0 });
    const context = await browser.newContext({ locale: 'de-DE', viewport: { width: 1400, height: 900 } });
    await context.request.post(`${company.url}v2/api/auth?client=test`, {
      form: { user: 'lena', password: 'secret' },
    });
    const page = await context.newPage();
    const figures = await figuresOf(page);
    const during = async (run: () => Promise<unknown>) => {
      const before = (await figures()).busy;
      await run();
      await untilQuiet(figures);
      return (await figures()).busy - before;
    };
    const wait = (seconds: number) => page.waitForTimeout(seconds * second);

    const start = await during(async () => {
      await page.goto(company.url);
      await page.getByText('Kontakte', { exact: true }).first().waitFor();
    });
    const { nodes, memory } = await figures(true);
    await page.getByPlaceholder('Name, Nummer oder Raum').click();
    await untilQuiet(figures);
    const letter = await during(() => page.getByPlaceholder('Name, Nummer oder Raum').fill('a'));
    await page.keyboard.press('Escape');
    const chat = await during(() => page.locator('presence-app-person').first().click());
    const { memory: before } = await figures(true);
    await company.command('changePresence', { perSecond: 50 });
    const changing = await busyFor(10, figures, wait);
    await company.command('changePresence', { perSecond: 500 });
    await wait(20);
    await company.command('changePresence', { perSecond: 0 });
    const { memory: memoryLater } = await figures(true);

    await page.goto(`${company.url}?app=CallCenterDashboard`);
    await untilQuiet(figures);
    const callAndLook = async (calls: number) => {
      for (let call = 0; call < calls; call++) {
        const to = hotlines ? String(300 + (call % hotlines)) : '200';
        await company.command('call', { from: `+49 40 66969 ${100 + call}`, to });
      }
      return busyFor(10, figures, wait);
    };
    const fewCalls = await callAndLook(18);
    const manyCalls = await callAndLook(162);
    return {
      'ten seconds with 50 presence changes each': changing,
      'start until the page is quiet': start,
      'elements after the start': nodes,
      'memory after the start': memory,
      'first letter in the search': letter,
      'opening a chat': chat,
      before,
      memoryLater,
      fewCalls,
      manyCalls,
    };
  } finally {
    await browser.close();
    company.end();
  }
}

type Figures = Awaited<ReturnType<typeof figuresOf>>;

async function figuresOf(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  return async (collect = false) => {
    if (collect) await session.send('HeapProfiler.collectGarbage');
    const { metrics } = await session.send('Performance.getMetrics');
    const of = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? 0;
    return { busy: of('TaskDuration'), nodes: of('Nodes'), memory: of('JSHeapUsedSize') / 1e6 };
  };
}

/** For as long as it does more than a tenth of what it could. */
async function untilQuiet(figures: Figures): Promise<void> {
  for (let before = 0, now = 1; now - before > 0.1; ) {
    before = (await figures()).busy;
    await new Promise((resolve) => setTimeout(resolve, second));
    now = (await figures()).busy;
  }
}

async function busyFor(seconds: number, figures: Figures, wait: (seconds: number) => Promise<void>) {
  const { busy } = await figures();
  await wait(seconds);
  return (await figures()).busy - busy;
}
