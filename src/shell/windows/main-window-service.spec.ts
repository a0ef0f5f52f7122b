import { signal } from '@angular/core';
import { expect, it, vi } from 'vitest';
import { MainWindowServiceImpl } from './main-window-service';

it.each<[string, (service: MainWindowServiceImpl) => void, string]>([
  ['contacts', (service) => service.openContacts('Müller & Co'), '?app=Contacts&search=M%C3%BCller+%26+Co'],
  ['a list of contacts', (service) => service.openContacts('', 'Company'), '?app=Contacts&list=Company'],
  ['a person', (service) => service.openUser(7), '?app=User&id=7'],
  [
    'settings',
    (service) => service.openSettings('audio', true),
    '?app=UnifiedSettingsApp&section=audio&profile=true',
  ],
  [
    'an article',
    (service) => service.openDocumentation('calls', 'hold'),
    '?app=Docu&article=calls&chapter=hold',
  ],
  ['the own timeline', (service) => service.openTimeline({ kind: 'own' }), '?app=Timeline'],
  [
    'a room',
    (service) => service.openTimeline({ kind: 'chat', jid: 'a@b', room: true }),
    '?app=Timeline&jid=a%40b&room=true',
  ],
  [
    'a person to chat with',
    (service) => service.openTimeline({ kind: 'chat', jid: 'a@b', room: false }),
    '?app=Timeline&jid=a%40b',
  ],
])('opens %s when the host asks for it', async (_, ask, link) => {
  const openAppFromUrl = vi.fn();
  const layout = { awaitFullyLoaded: async () => {}, centerAppRef: signal(undefined) };
  const service = new MainWindowServiceImpl(layout as never, { openAppFromUrl } as never, vi.fn());
  ask(service);
  await vi.waitFor(() => expect(openAppFromUrl).toHaveBeenCalledWith(link));
  expect(await service.closeCurrentTab()).toBe(false);
});

it('closes the tab in front; one that has to stay keeps its window open', async () => {
  const closeByUser = vi.fn(() => false);
  const layout = { centerAppRef: signal({ closeByUser }) };
  const service = new MainWindowServiceImpl(layout as never, {} as never, vi.fn());
  expect(await service.closeCurrentTab()).toBe(true);
  expect(closeByUser).toHaveBeenCalled();
});
