import { expect, it, vi } from 'vitest';
import { Person } from '#api/messages/contacts';
import { SimulatedClock } from '#api/transport/testing';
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
