import { expect, it } from 'vitest';
import { JidHelper } from './jid';

it.each([
  ['nordlicht@rooms.orvane.example/Jonas / Büro', 'nordlicht@rooms.orvane.example', 'Jonas / Büro'],
  ['Jonas.Keller@Orvane.example', 'Jonas.Keller@Orvane.example', ''],
])('%s consists of an address and what follows', (jid, bare, resource) => {
  expect([JidHelper.getBareJid(jid), JidHelper.getRessource(jid)]).toEqual([bare, resource]);
});

it.each([
  ['gast-77@guests.example/web', 'gast-77@guests.example'],
  ['Lena@Orvane.example/phone', undefined],
  [undefined, undefined],
])('of %s, others have to see %s', (jid, shown) => {
  expect(JidHelper.foreignAddress(jid, 'anna@orvane.example')).toBe(shown);
});

it('an address stays the same on another device and in other letters', () => {
  expect(JidHelper.bareJidEquals('jonas@orvane.example/phone', 'Jonas@Orvane.example')).toBe(true);
  expect(JidHelper.bareJidEquals('jonas@orvane.example', 'jonas@orvane.example.org')).toBe(false);
  expect(JidHelper.bareJidEquals(undefined, undefined)).toBe(false);
});
