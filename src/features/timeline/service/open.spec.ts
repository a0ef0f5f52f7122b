import { signal } from '@angular/core';
import { expect, it, vi } from 'vitest';
import { VcardPerson } from '#api/messages/presence';
import type { VcardService } from '#features/people/contract/vcards';
import type { LayoutManager } from '#ui/frame/contract/layout';
import type { TimelineSettings } from '../contract/open';
import { TimelineOpenServiceImpl } from './open-service';
import { filterOf } from './timeline-settings';

const lena = { jid: 'lena@orvane.example', personId: 1003 };

function setUp() {
  const apps: { appSettings(): TimelineSettings; createdInArea: string }[] = [];
  type IsSame = (open: TimelineSettings, area: string) => boolean;
  const openOrFocus = vi.fn(async (_area, _id, _type, settings: TimelineSettings, isSame: IsSame) => {
    const open = apps.find((app) => isSame(app.appSettings(), app.createdInArea));
    if (open) return open;
    const app = { appSettings: signal(settings), createdInArea: 'Center', focus: vi.fn() };
    apps.push(app);
    return app;
  });
  const cards = { getVcardCached: () => undefined, getVcard: async () => VcardPerson.of(lena) };
  const service = new TimelineOpenServiceImpl({
    layout: { openOrFocus, getAppRefsByType: () => apps } as unknown as LayoutManager,
    hasRight: () => true,
    cards: cards as unknown as VcardService,
  });
  return { service, apps };
}

it('has one timeline for a person, whether they are known by number or by chat address', async () => {
  const { service } = setUp();
  const opened = await service.openForPersonId(lena.personId);
  expect(filterOf(opened!.appSettings())).toMatchObject(lena);
  expect(await service.openForPersonJid(lena.jid)).toBe(opened);
  expect(await service.openForPersonId(lena.personId)).toBe(opened);
});

it('brings forward what is open without opening anything else', async () => {
  const { service, apps } = setUp();
  await service.openCallsTimeline();
  expect(await service.amongOpen.openMyTimeline()).toBeUndefined();
  const own = await service.openMyTimeline();
  expect(await service.amongOpen.openMyTimeline()).toBe(own);
  expect(apps).toHaveLength(2);
});

it('opens the calls of each number by themselves, and the own ones only once, also while they are searched', async () => {
  const { service, apps } = setUp();
  const calls = await service.openCallsTimeline('+49 30 5551234');
  expect(await service.openCallsTimeline('+49 30 5551234')).toBe(calls);
  expect(await service.openCallsTimeline()).not.toBe(calls);
  const own = await service.openMyCallsTimeline();
  own?.appSettings.update((settings) => ({
    ...settings,
    filter: { ...settings.filter, searchTerm: 'Jonas' },
  }));
  expect(await service.openMyCallsTimeline()).toBe(own);
  expect(apps).toHaveLength(3);
});
