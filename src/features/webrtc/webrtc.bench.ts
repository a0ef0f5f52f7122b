import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';
import { type Browser, chromium } from 'playwright-core';
import { Server } from '#practice-server/server';
import type { Measured } from './samples/measured-phone';

type Phone = Awaited<ReturnType<Measured['open']>>;

/** Lives in the pages. */
declare const measured: Measured;
declare let phone: Phone;

const runs = 11;

/** Two phones in two browsers talk over the practice server; the yardstick is two connections in one page. */
export async function bench() {
  const pages = mkdtempSync(join(tmpdir(), 'webrtc-'));
  await build({
    entryPoints: ['src/features/webrtc/samples/measured-phone.ts'],
    outfile: join(pages, 'phone.js'),
    bundle: true,
    format: 'iife',
    target: 'es2024',
  });
  writeFileSync(join(pages, 'index.html'), '<!doctype html><script src="/phone.js" defer></script>');
  const server = await new Server({ port: 0, pages }).start();
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM,
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      '--autoplay-policy=no-user-gesture-required',
      '--allow-loopback-in-peer-connection',
    ],
  });
  try {
    const [caller, called] = await Promise.all([
      open(browser, server.url, 'anna'),
      open(browser, server.url, 'jonas'),
    ]);
    const times = {
      dial: [] as number[],
      mute: [] as number[],
      bareDial: [] as number[],
      bareMute: [] as number[],
    };
    for (let run = 0; run < runs; run++) {
      times.dial.push(await caller.evaluate(() => phone.dial('141')));
      await called.evaluate(() => phone.hear());
      const silence = called.evaluate(() => phone.silence());
      const muted = await caller.evaluate(() => phone.mute());
      times.mute.push((await silence) - muted);
      await caller.evaluate(() => phone.hangUp());
      const bare = await caller.evaluate(() => measured.bare());
      times.bareDial.push(bare.dial);
      times.bareMute.push(bare.mute);
    }
    const figure = (name: string, own: number[], bare: number[]) => ({
      name,
      value: median(own),
      unit: 'ms',
      yardstick: 'two connections in one page',
      yardstickValue: median(bare),
    });
    return [
      figure('from dialling to hearing who answers', times.dial, times.bareDial),
      figure('until a mute is heard', times.mute, times.bareMute),
    ];
  } finally {
    await browser.close();
    await server.stop();
    rmSync(pages, { recursive: true });
  }
}

async function open(browser: Browser, url: string, user: string) {
  const page = await (await browser.newContext({ permissions: ['microphone'] })).newPage();
  await page.goto(url);
  await page.evaluate(async (name) => {
    phone = await measured.open(name);
  }, user);
  return page;
}

const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;
