import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it } from 'vitest';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { openNavigationWindow } from '../testing';
import { WhatsNewService } from './whats-new';

afterEach(() => TestBed.resetTestingModule());

const of2419 = ['AutomaticCallbackRequest', 'CrmIntegrationOpenWebsite'];

it.each<[string, string, string, readonly string[] | undefined, string]>([
  ['an update tells what came since', '2.4.19', '2.4.45', ['PresenceHandling'], '2.4.45'],
  ['parts of versions are numbers', '2.4.9', '2.4.45', ['PresenceHandling', ...of2419], '2.4.45'],
  ['an update without news is silent', '2.4.45', '2.4.46', undefined, '2.4.46'],
  ['a second start is silent', '2.4.45', '2.4.45', undefined, '2.4.45'],
  ['an older version on another device is silent', '2.4.45', '2.3.0', undefined, '2.4.45'],
  ['a first start has the welcome', '', '2.4.45', undefined, '2.4.45'],
])('%s', async (_, last, running, news, stored) => {
  const { layout } = await openNavigationWindow();
  const store = TestBed.inject(SettingsStoreService);
  const lastVersion = store.dataEvent({
    key: 'whats-new.last-version',
    storeLocation: 'Server',
    defaultValue: '',
  });
  if (last) await lastVersion.set(last);
  layout.markFullyLoaded();
  await TestBed.inject(WhatsNewService).checkOpenApp(running);
  const app = layout.getAppRef('whats-new');
  expect((app?.appSettings() as { newFeatures?: readonly string[] } | undefined)?.newFeatures).toEqual(news);
  expect(lastVersion.value).toBe(stored);
});
