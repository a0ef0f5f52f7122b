import { Message } from '#api/codec/message';
import type { Entity } from './store';

const written = ['createdAt', 'createdById', 'lastModifiedAt', 'lastModifiedById', 'lastImport'];
const numbers = ['internalNumber', 'destinations', 'plaintextDestinations'];

/** What only one can have, by its class, besides the id: how it is reached, who logs in with it, what it has done. */
const own: Readonly<Record<string, readonly string[]>> = {
  Company: written,
  Person: ['usersIds', ...written],
  Address: ['chatId'],
  User: [
    ...['personId', 'loginName', 'plaintextAlternateLoginNames', 'alternateLoginNames', 'externalLoginName'],
    ...['chatName', 'lastPasswordUse', 'lastModifiedByUserAt', 'lastModifiedByUserId', ...written],
  ],
  PersonRoute: numbers,
  GroupRoute: numbers,
  SipPhone: ['account', 'password', 'lastPasswordChange'],
  AutoconfigDevice: [
    'macaddress',
    'hotdeskingId',
    'sipPhonesIds',
    'registered',
    'uuidCreationDate',
    'fetchDate',
  ],
};

/** A new entity that begins like another one. */
export function fromTemplate(template: Entity): Entity {
  const copy = template.deepCopy();
  forgetOwn(copy);
  return copy;
}

function forgetOwn(value: unknown): void {
  if (Array.isArray(value)) value.forEach(forgetOwn);
  if (!(value instanceof Message)) return;
  const usual = new (value.constructor as new () => Message)();
  const names = new Set(['id', ...(own[value.getClassName()] ?? [])]);
  for (const [name, content] of Object.entries(value)) {
    if (names.has(name)) Object.assign(value, { [name]: usual[name as keyof Message] });
    else forgetOwn(content);
  }
}
