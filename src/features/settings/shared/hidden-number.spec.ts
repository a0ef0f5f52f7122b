import { expect, it } from 'vitest';
import { readJson, writeJson } from '#api/codec/json';
import { PersonRoute, Route } from '#api/messages/routes';
import { hideNumber, hidesNumber } from './hidden-number';
import { noRedirects } from './redirects';

it('a line keeps what it shows in place of its number, until it is to show the number', () => {
  const line = readJson(Route, { e: 'PersonRoute', id: 5, privateIdentity: '+49 30 555012' })!;
  const redirected = Object.assign(line.deepCopy(), noRedirects);
  expect(JSON.parse(writeJson(redirected))).toMatchObject({ privateIdentity: '+49 30 555012' });
  const change = (route: Route, hidden: boolean) =>
    Object.assign(route.deepCopy(), hideNumber(route, hidden));
  expect(change(line, true).privateIdentity).toBe('+49 30 555012');
  expect(hidesNumber(change(line, false))).toBe(false);
  expect(hidesNumber(change(new PersonRoute(), true))).toBe(true);
});
