import { expect, it } from 'vitest';
import { Address, Company, Person } from '#api/messages/contacts';
import { firstFreePlace, withNumber } from './number-places';

it('offers a free place first, so that no known number gets lost', () => {
  const person = Person.of({
    personAddress: Address.of({ internalNumber: '143', phone1: '+49 221 4710143' }),
  });
  const place = firstFreePlace(person);
  expect(place).toMatchObject({ address: 'personAddress', field: 'phone2' });
  const changed = place && withNumber(person, place, '03088997766');
  expect(changed).toMatchObject({
    personAddress: { internalNumber: '143', phone1: '+49 221 4710143', phone2: '03088997766' },
  });
  expect(person.personAddress?.phone2).toBeFalsy();
});

it('keeps the numbers of companies with their first address', () => {
  expect(firstFreePlace(Company.of({}))).toMatchObject({ address: 'billingAddress', field: 'phone1' });
});
