import { expect, it, vi } from 'vitest';
import { Address, Person } from '#api/messages/contacts';
import { SimulatedClock } from '#api/transport/testing';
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

it('whoever is about to call somebody gets the number that is stored now', async () => {
  const clock = new SimulatedClock();
  const petra = (phone1: string) => ({ full: [Person.of({ id: 7, personAddress: Address.of({ phone1 }) })] });
  const query = vi.fn().mockResolvedValueOnce(petra('0711 9988')).mockResolvedValueOnce(petra('0711 1111'));
  const service = new VcardServiceImpl({ clock, contacts: { query }, displays: { get: () => undefined } });
  const numbers: unknown[] = [];
  const looking = service
    .observeVcard(0, 7)
    .subscribe((card) => numbers.push(isPersonCard(card) && card.personAddress?.phone1));
  await clock.pass(1000);
  service.refresh(7);
  await clock.pass(1000);
  expect(numbers).toEqual(['0711 9988', '0711 1111']);
  looking.unsubscribe();
});
