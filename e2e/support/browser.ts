import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the browser of all test files takes orders. */
    browser: string;
  }
}

/** One browser for all test files: starting it costs as much as a whole test. */
export default async function startBrowser(project: TestProject): Promise<() => Promise<void>> {
  const browser = await chromium.launchServer({
    executablePath: process.env.CHROMIUM,
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream=device-count=2',
      '--autoplay-policy=no-user-gesture-required',
      // Two pages on a machine without a network still find each other.
      '--allow-loopback-in-peer-connection',
      // Pages behind the address bar, and one ahead for the next site, cost as much as a whole test.
      '--disable-features=WebUIOmniboxPopup,WebUIOmniboxAimPopup,SpareRendererForSitePerProcess',
    ],
  });
  project.provide('browser', browser.wsEndpoint());
  return () => browser.close();
}
