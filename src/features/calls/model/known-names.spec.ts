import { expect, it, vi } from 'vitest';
import { EntityDisplay } from '#api/messages/data-access';
import { KnownNames } from './known-names';
import { createParty } from './party';

it('a party known by its id has its name as soon as the server has told it', () => {
  const told = new Map<string, EntityDisplay>();
  const handlers = new Map<string, (display: EntityDisplay) => void>();
  const tell = (family: string, display: Partial<EntityDisplay>) => {
    told.set(`${family} ${display.id}`, EntityDisplay.of(display));
    handlers.get(family)?.(EntityDisplay.of(display));
  };
  const news = vi.fn();
  const names = new KnownNames(
    {
      get: (type, id) => told.get(`${type} ${id}`),
      onUpdateByType: (type, handler) => {
        handlers.set(type, handler);
        return () => handlers.delete(type);
      },
    },
    news,
  );
  const nameOf = (fields: Parameters<typeof createParty>[0]) => names.addTo(createParty(fields)).displayName;

  expect(nameOf({ personIds: [7], internalNumber: '12' })).toBeUndefined();
  tell('Contact', { id: 8, type: 'Person', fullDisplay: 'Bert' });
  expect(news).not.toHaveBeenCalled();
  tell('Contact', { id: 7, type: 'Person', fullDisplay: 'Anna Berg' });
  expect(news).toHaveBeenCalledOnce();
  expect(nameOf({ personIds: [7] })).toBe('Anna Berg');

  tell('Contact', {
    id: 9,
    type: 'Company',
    fullDisplay: 'Nordlicht GmbH & Co. KG',
    shortDisplay: 'Nordlicht',
  });
  tell('Route', { id: 3, fullDisplay: 'Service' });
  expect(nameOf({ companyId: 9 })).toBe('Nordlicht');
  expect(nameOf({ companyId: 9, routeId: 3, showRoute: true })).toBe('Service');
  expect(nameOf({ personIds: [7], displayName: 'Anna (Home)' })).toBe('Anna (Home)');
  expect(nameOf({ personIds: [7], anonymous: true })).toBeUndefined();
});
