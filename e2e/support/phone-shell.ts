import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import type { PageScript } from './app';

/** Puts a page into the app of a phone, as far as it can tell. */
export async function phoneShell(): Promise<PageScript> {
  const { outputFiles } = await build({
    entryPoints: ['src/features/phone-shell/fake/start.ts'],
    bundle: true,
    write: false,
    format: 'iife',
  });
  return { content: outputFiles[0]!.text };
}

/** What the page has last told the shell under this name. */
export const toldShell = (page: Page, member: string): Promise<readonly unknown[] | undefined> =>
  page.evaluate((name) => fakeShell.last(name) as never, member);
