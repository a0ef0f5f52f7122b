import { expect, it, vi } from 'vitest';
import { Address, Person } from '#api/messages/contacts';
import { DaoQueryResponse } from '#api/messages/data-access';
import { QueryContent } from '#api/messages/envelope';
import { SimulatedClock } from '#api/transport/testing';
import { EventDispatcher } from '#foundation/contract/events';
import { isPersonCard } from '../contract/vcards';
import { VcardServiceImpl } from './vcard-service';

it('a card that a busy server has refused comes to whoever still looks at it', async () => {
  const clock = new SimulatedClock();
  const query = vi
    .fn()
    .mockRejectedValueOnce('too busy')
    .mockResolvedValue({ full: [Person.of({ id: 7, firstName: 'Anna', lastName: 'Berg' })] });
  const service = new VcardServiceImpl({ clock, contacts: { query }, displays: { get: () => undefined } });
  const told = vi.fn();
  const looking = service.observeVcard(0, 7).subscribe(told);
  await clock.pass(1000);
  expect(told).not.toHaveBeenCalled();
  await clock.pass(30_000);
  expect(told).toHaveBeenCalledWith(expect.objectContaining({ fullDisplay: 'Anna Berg' }));
  looking.unsubscribe();
});

it('whoever is about to call somebody gets the number that is stored now, and at once if a search has brought it', async () => {
  const clock = new SimulatedClock();
  const petra = (address: Partial<Address>) => ({
    full: [Person.of({ id: 7, personAddress: Address.of(address) })],
  });
  const query = vi.fn().mockResolvedValue(petra({ phone1: '0711 9988', mobile1: '0171 1' }));
  const answers = new EventDispatcher<QueryContent>();
  const service = new VcardServiceImpl({
    clock,
    contacts: { query },
    answers,
    displays: { get: () => undefined },
  });
  const numbers: unknown[] = [];
  const looking = service.observeVcard(0, 7).subscribe((card) => {
    const { phone1, mobile1 } = (isPersonCard(card) && card.personAddress) || {};
    numbers.push([phone1, mobile1]);
  });
  await clock.pass(1000);
  answers.trigger(QueryContent.of({ content: DaoQueryResponse.of(petra({ phone1: '0711 1111' })) }));
  query.mockResolvedValue(petra({ phone1: '0711 2222' }));
  service.refresh(7);
  await clock.pass(1000);
  expect(numbers).toEqual([
    ['0711 9988', '0171 1'],
    ['0711 1111', '0171 1'],
    ['0711 2222', undefined],
  ]);
  looking.unsubscribe();
});
