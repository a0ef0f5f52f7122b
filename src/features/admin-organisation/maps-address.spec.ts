import { expect, it } from 'vitest';
import { Address } from '#api/messages/contacts';
import { MapsAddressService } from './maps-address';

it('finds a whole address on the map, whatever its names contain', () => {
  const address = Address.of({
    country: 'DE',
    postalCode: '10115',
    location: 'Berlin',
    streetAndNumber: 'Müller & Söhne #1',
  });
  const maps = new MapsAddressService();
  expect(maps.getCombinedAddress(address)).toBe('DE 10115 Berlin Müller & Söhne #1');
  const query = new URL(maps.getMapsAddress(address)!).searchParams.get('query');
  expect(query).toBe('DE 10115 Berlin Müller & Söhne #1');
  expect(maps.getMapsAddress(Address.of({ streetAndNumber: '\ud800' }))).toBeUndefined();
});
