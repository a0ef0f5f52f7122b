import { describe, expect, it } from 'vitest';
import { ActiveCall, CallJournal } from '#api/messages/active-calls';
import { type Call, createParty } from '#features/calls/contract/call-model';
import { call } from '../testing';
import { callTime, justificationOf, numberToShow, shownState, shownTime } from './call-state';

const ringing = { status: 'Connecting' } as const;

it.each([
  ['stands beside a name', { displayName: 'Bert', internalNumber: '12', externalNumber: '0301234512' }, '12'],
  ['is not said twice', { displayName: '+49 30 12345', externalNumber: '03012345' }, ''],
  ['stays unknown', { anonymous: true, externalNumber: '03012345' }, ''],
])('a number %s', (_, party, shown) => {
  expect(numberToShow(createParty(party))).toBe(shown);
});

describe('a card', () => {
  it.each<[string, Call, object]>([
    ['somebody calls', call(ringing), { look: 'is-ringing', key: 'callCard.ringing.Incoming', since: 1000 }],
    [
      'the user calls',
      call({ ...ringing, personalCallDirection: 'Source' }),
      { look: 'is-ringing', key: 'callCard.ringing.Outgoing', since: 1000 },
    ],
    [
      'a call of others rings',
      call({ ...ringing, personalCallDirection: undefined }),
      { look: 'is-ringing', key: 'callCard.ringing.Outgoing', since: 1000 },
    ],
    ['they talk', call({}), { look: 'is-active', key: 'callCard.open', since: 2000 }],
    ['the user holds', call({}, { localHold: true }), { look: 'is-hold', key: 'callCard.held', since: 2000 }],
    [
      'the other side holds',
      call({}, { remoteHold: true }),
      { look: 'is-hold', key: 'callCard.remoteHeld', since: 2000 },
    ],
    [
      'nobody had time',
      call({ status: 'Closed', closeReason: 'Busy', openClientTime: 0 }),
      { look: 'is-over', key: 'callCard.ended.busy' },
    ],
    [
      'it broke off',
      call({ status: 'Closed', closeReason: 'Failed' }),
      { look: 'is-over', key: 'callCard.ended.brokenOff' },
    ],
    [
      'somebody else has answered',
      call({ status: 'Closed', closeReason: 'OtherHangup', openClientTime: 0 }),
      { look: 'is-over', key: 'callCard.ended.taken' },
    ],
    [
      'it was all said',
      call({ status: 'Closed', closeReason: 'RemoteHangup' }),
      { look: 'is-over', key: 'callCard.ended.normal' },
    ],
  ])('says that %s', (_name, shown, expected) => {
    expect(shownState(shown)).toEqual(expected);
  });

  it.each([
    [-5, '00:00'],
    [252_000, '04:12'],
    [3_852_999, '1:04:12'],
  ])('counts %i ms as %s', (msecs, expected) => {
    expect(callTime(msecs)).toBe(expected);
  });
});

describe('the time of a call', () => {
  const ended = (openClientTime: number, endClientTime: number) => ({
    ...call({ status: 'Closed' }),
    openClientTime,
    endClientTime,
  });

  it.each([
    ['is all that it took, once it is over', ended(1000, 66_000), '01:05'],
    ['is nothing for a moment', ended(1000, 1900), undefined],
    ['is nothing when nobody answered', ended(0, 66_000), undefined],
  ])('%s', (_, shown, expected) => expect(shownTime(shown, 999_000)).toBe(expected));
});

it.each([
  ['Anlass: Angebot 47', 'Angebot 47'],
  [' Reason: offer', 'offer'],
  ['Kein Anlass: nichts', undefined],
])('of the note "%s", the reason is %s', (details, expected) => {
  const calls = [ActiveCall.of({ callJournal: CallJournal.of({ details }) })];
  expect(justificationOf(call({ calls }))).toBe(expected);
});
