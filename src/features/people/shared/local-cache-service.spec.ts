import { expect, it, vi } from 'vitest';
import { ContactListItem } from '#api/messages/presence';
import { LocalCacheService } from './local-cache-service';

interface Contacts {
  readonly version: string;
  readonly contacts: readonly ContactListItem[];
  readonly read: readonly (readonly [jid: string, date: number])[];
}

const kept = { version: '7', contacts: ['{"jid":"a"}', '{"jid":"b"}'], read: [['a', 1]] };

it.each<[string, unknown, Partial<Record<keyof Contacts, unknown>>]>([
  ['as it was written', kept, { version: '7', contacts: ['a', 'b'], read: [['a', 1]] }],
  ['nothing', undefined, {}],
  [
    'an element that is gone',
    { ...kept, contacts: [null, '{"jid":"b"}'] },
    { contacts: ['b'], read: [['a', 1]] },
  ],
  [
    'a text that was cut off',
    { ...kept, contacts: ['{"jid":"a"}', '{"ji'] },
    { contacts: ['a'], read: [['a', 1]] },
  ],
  [
    'a plain value of another form',
    { ...kept, read: [null, ['b', 2]] },
    { contacts: ['a', 'b'], read: [['b', 2]] },
  ],
  ['no lists any more', { version: -1, contacts: -1, read: null }, {}],
  ['something else', 'text', {}],
])('reads what fits, and the version only with all of it: %s', (_, stored, expected) => {
  const storage = {
    onUpdate: (_key: string, _perWindow: boolean, tell: (value: unknown) => void) => {
      tell(stored);
      return () => {};
    },
    storeObject: vi.fn(),
  };
  const found = new LocalCacheService(storage).read<Contacts>('contactList', {
    contacts: ContactListItem,
    read: Array.isArray,
  });
  expect({ ...found, ...(found.contacts && { contacts: found.contacts.map(({ jid }) => jid) }) }).toEqual(
    expected,
  );
});
