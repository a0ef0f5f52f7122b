import { expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import { createParty } from '#features/calls/contract/call-model';
import { call } from '../testing';
import { partnersOf } from './partners';

it.each<[string, 'Connect' | 'Conference', string]>([
  ['be connected with single calls only', 'Connect', '2'],
  ['become a conference with them, or join one', 'Conference', '2 3'],
])('a call can %s', (_, way, partners) => {
  const talk = (callId: string, conferenceId?: string) => {
    const callee = createParty({ pvxParticipant: CallParticipant.of({ conferenceId }) });
    return call({ callId, caller: createParty({ me: true }), callee });
  };
  const calls = [talk('1'), talk('2'), talk('3', 'room'), talk('4', 'room')];
  const found = partnersOf(calls[0]!, way, calls);
  expect(found.map(({ callId }) => callId).join(' ')).toBe(partners);
});
