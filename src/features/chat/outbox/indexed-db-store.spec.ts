import { afterEach, expect, it } from 'vitest';
import { IndexedDbOutboxStore } from './indexed-db-store';

const name = 'outbox http://x anna';

afterEach(() => localStorage.clear());

it('takes over what is whole, without a database and among damaged messages', async () => {
  const message = { groupChat: false, receiverUri: 'jonas@x.example', text: 'Bis morgen' };
  const whole = { id: 'a1', createdAt: 5, state: 'Waiting', message };
  for (const [id, text] of [
    ['a0', '{"id":"a0","mess'],
    ['a1', JSON.stringify({ ...whole, owner: 'closed window' })],
    ['a2', '{"id":"a2"}'],
    ['a3', 'null'],
  ])
    localStorage.setItem(`${name} ${id}`, text!);
  expect(await new IndexedDbOutboxStore(name).adopt()).toEqual([whole]);
  expect(Object.keys(localStorage)).toEqual([`${name} a1`]);
});
