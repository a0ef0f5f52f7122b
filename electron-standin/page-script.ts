import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { WebPreferences } from 'electron';
import type { PageSettings } from './page/protocol';
import { runtime } from './runtime';

/** Unguessable, so that no page finds its way to the host around the preload script. */
export const binding = `to_${randomUUID().replaceAll('-', '')}`;
export const inbox = `from_${randomUUID().replaceAll('-', '')}`;

/** What runs on a page before its own scripts: the `electron` module for preload scripts, and the window's one. */
export function pageScript(webContentsId: number, preferences: WebPreferences): string {
  if (!preferences.preload) return '';
  const settings: PageSettings = {
    binding,
    inbox,
    keyUrl: runtime().questionUrl + webContentsId,
    argv: ['electron', ...(preferences.additionalArguments ?? [])],
    arch: process.arch,
    platform: process.platform,
  };
  return `(() => {
    if (window !== top || location.protocol === 'about:') return;
    ${electronModule()}
    const { require, process } = electronInPage.createElectron(${JSON.stringify(settings)});
    ((require, process, module, exports) => {
      ${readFileSync(preferences.preload, 'utf8')}
    })(require, process, { exports: {} }, {});
  })();`;
}

/** Built from the folder `page`, and put beside this code. */
function electronModule(): string {
  return readFileSync(process.env.STANDIN_PAGE ?? join(import.meta.dirname, 'page.js'), 'utf8');
}
