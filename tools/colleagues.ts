/**
 * Colleagues who can be called, for developers who are alone. Start it beside the application; behind the command stands
 * the server's address, if it is not the usual one.
 */
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import type { Colleague, Habits } from '../src/features/webrtc/samples/colleague.ts';
import { needBrowser } from './programs.ts';

/** Lives in the pages. */
declare const colleague: Colleague;

const [url = 'http://localhost:8190/'] = process.argv.slice(2);

// Any answer of the server will do as a page, as long as it is none of ours.
const emptyPage = URL.parse('v2/', url)?.href;
if (!emptyPage || !(await fetch(emptyPage).catch(() => undefined))) {
  console.error(
    `There is no server at ${url}. Start one, or name the address that it prints: npm run colleagues -- ADDRESS`,
  );
  process.exit(1);
}

const colleagues: readonly (readonly [user: string, number: string, does: string, habits: Habits])[] = [
  ['emil', '153', 'answers at once', { answersAfter: 0 }],
  ['miriam', '152', 'answers after three seconds', { answersAfter: 3000 }],
  ['nele', '100', 'lets it ring', {}],
  ['tobias', '172', 'is busy', { refuses: true }],
];

const { outputFiles } = await build({
  entryPoints: ['src/features/webrtc/samples/colleague.ts'],
  bundle: true,
  format: 'iife',
  target: 'es2024',
  write: false,
});
const browser = await chromium.launch({
  executablePath: needBrowser(),
  args: [
    '--use-fake-ui-for-media-stream',
    '--use-fake-device-for-media-stream',
    '--autoplay-policy=no-user-gesture-required',
    '--allow-loopback-in-peer-connection',
  ],
});
for (const [user, number, does, habits] of colleagues) {
  const page = await (await browser.newContext({ permissions: ['microphone', 'camera'] })).newPage();
  await page.goto(emptyPage);
  await page.addScriptTag({ content: outputFiles[0]?.text });
  await page.evaluate(([name, way]) => colleague.begin(name, 'secret', way), [user, habits] as const);
  console.log(`${number} ${does}`);
}
