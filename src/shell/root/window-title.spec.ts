import { expect, it, vi } from 'vitest';
import { environment } from '#foundation/contract/client';
import type { TranslateService } from '#foundation/contract/texts';
import { WindowTitleService } from './window-title';

const texts = { getTranslation: (key: string) => `the ${key}` } as TranslateService;

it('names the application, what is new, and the app in the center', () => {
  const title = new WindowTitleService(texts);
  title.setBadgeCount(3);
  title.setCenterAppName({ key: 'contacts' });
  expect(document.title).toBe(`(3) ${environment.appName} - the contacts`);

  title.customAppName = 'Acme Phone';
  title.setBadgeCount(0);
  expect(document.title).toBe('Acme Phone - the contacts');
  title.setCenterAppName(undefined);
  title.customAppName = '';
  expect(document.title).toBe(environment.appName);
});

it('leaves the titles of desktop windows to the host', () => {
  const setWindowTitle = vi.fn();
  new WindowTitleService(texts, { setWindowTitle } as never).setCenterAppName({ key: 'contacts' });
  expect(setWindowTitle).toHaveBeenCalledWith(environment.appName, 'the contacts');
});
