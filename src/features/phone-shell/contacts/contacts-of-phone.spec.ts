import { lastValueFrom } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { EventDispatcher } from '#foundation/contract/events';
import { contactsOfPhone } from './contacts-of-phone';

it('whoever is in the contacts of the phone is found by name, and by the number that calls', async () => {
  const mara = { identifier: '1', lastName: 'Lindqvist', phoneNumbers: ['0431 555'], emailAddresses: [] };
  const bridge = {
    contactsRevision: new EventDispatcher(),
    findByNumber: async () => mara,
    findByText: async () => ({ contacts: [mara], haveMore: false }),
  };
  const service = contactsOfPhone(bridge, 'Phone', systemClock, () => {});
  await vi.waitFor(() => expect(service.availableAddressbooks.value).toHaveLength(1));
  const { list } = await lastValueFrom(service.findByText('lind', undefined, 0, 5, false, false));
  expect(list).toMatchObject([{ lastName: 'Lindqvist' }]);
  expect(await service.findByNumberUncached('+49431555')).toMatchObject({
    entry: { lastName: 'Lindqvist' },
    addressbookName: 'Phone',
  });
  await service.onDestroy();
});
