import { expect, it } from 'vitest';
import type { CallList } from '#features/calls/contract/call-model';
import { DataEventDispatcher } from '#foundation/contract/events';
import { isWebAddress, openUrlOnCall, urlForCall } from '../contract/open-url-on-call';
import { openUrlsOnCalls } from './open-urls';

const caller = { externalNumber: '+49 231 55010', displayName: 'Groß $& Co\ud83d' } as never;

it.each([
  ['https://crm.example/?n=%sourceNumber%', 'https://crm.example/?n=%2B49%20231%2055010'],
  ['https://crm.example/%sourceDisplayname%', 'https://crm.example/Gro%C3%9F%20%24%26%20Co%EF%BF%BD'],
  // Only the first one; and names are as they are written.
  ['x%sourceNumber%%sourceNumber%', 'x%2B49%20231%2055010%sourceNumber%'],
  ['x%SOURCENUMBER%', 'x%SOURCENUMBER%'],
])('puts the caller into %s', (url, expected) => {
  expect(urlForCall(url, { caller })).toBe(expected);
});

it.each([
  ['https://crm.example/?n=%sourceNumber%', true],
  ['javascript:alert(1)', false],
  ['file:///etc/passwd', false],
  ['https://crm.example%sourceDisplayname%/', false],
  ['https://%sourceNumber%.crm.example/', false],
  ['crm.example', false],
])('opens %s: %s', (url, expected) => {
  expect(isWebAddress(url)).toBe(expected);
});

it('opens the page once for each call that the user means', () => {
  const calls = new DataEventDispatcher<CallList>();
  const opened: string[] = [];
  const wanted = { ...openUrlOnCall.defaultValue, url: 'https://crm.example/?%sourceNumber%' };
  openUrlsOnCalls({
    calls,
    setting: new DataEventDispatcher(wanted),
    isGroupLine: (id) => id === 82,
    open: (url) => opened.push(url),
  });
  const call = (callId: string, routeId: number, state = 'Ringing', internal = false) => ({
    callId,
    state,
    personalCallDirection: 'Target',
    caller: { externalNumber: callId, internal },
    callee: { routeId },
  });
  const present = [call('1', 82), call('2', 5), call('3', 82, 'Ringing', true), call('4', 82, 'Open')];
  calls.trigger({ calls: present } as never);
  calls.trigger({ calls: present.map((one) => ({ ...one })) } as never);
  expect(opened).toEqual(['https://crm.example/?1']);
});
