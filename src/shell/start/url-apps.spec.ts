import { expect, it, vi } from 'vitest';
import { isOurs } from '#ui/frame/shared/web-page';
import { AppFromUrlOpenerServiceImpl } from './url-apps';

const type = { name: 'Contacts', load: async () => class {} };

function setUp({ mayOpen = true } = {}) {
  const openApp = vi.fn(async () => ({}));
  const registry = { getAppType: (name: string) => (name === type.name ? type : undefined) };
  const isHere = (url: string) => isOurs(url, 'https://phone.example/');
  const service = new AppFromUrlOpenerServiceImpl(
    { openApp } as never,
    registry as never,
    isHere,
    async () => mayOpen,
  );
  const timeline = vi.fn((_: URLSearchParams) => ['jid']);
  service.registerCustomAppCreator('Timeline', timeline);
  return { service, openApp, timeline };
}

it.each<[string, boolean]>([
  ['https://phone.example/?app=Timeline&jid=anna', true],
  [' https://phone.example/some/path?x=1&app=Contacts#part ', true],
  ['https://phone.example/?app=Unknown', false],
  ['https://phone.example/', false],
  ['https://other.example/?app=Contacts', false],
  ['app=Contacts', false],
  ['030 1234', false],
])('of what people type, "%s" leads into the application: %s', (text, expected) => {
  expect(setUp().service.openMyUrl(text)).toBe(expected);
});

it('opens what a link names, by a creator of its own or by its type', async () => {
  const { service, openApp, timeline } = setUp();
  expect(await service.openAppFromUrl('?app=Timeline&jid=anna%40example')).toBe(true);
  expect(timeline.mock.calls[0]?.[0].get('jid')).toBe('anna@example');
  expect(await service.openAppFromUrl('app=Contacts')).toBe(true);
  expect(openApp).toHaveBeenCalledWith('Center', 'Contacts', type);
  expect(await service.openAppFromUrl('app=Unknown')).toBe(false);
});

it('opens nothing that the menu keeps from the user', async () => {
  const { service, openApp } = setUp({ mayOpen: false });
  expect(await service.openAppFromUrl('app=Contacts')).toBe(false);
  expect(openApp).not.toHaveBeenCalled();
});

it('leaves the address of the page without what was opened', async () => {
  const { service } = setUp();
  history.replaceState(null, '', '?app=Timeline&jid=anna&embedded=teams');
  await service.openFromPage();
  expect(location.search).toBe('?embedded=teams');
});
