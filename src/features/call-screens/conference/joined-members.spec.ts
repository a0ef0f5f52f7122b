import { expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import { createParty } from '#features/calls/contract/call-model';
import { callPartyDisplayToActiveCallParticipantData } from '#features/webrtc/contract/active-call';
import { call } from '../testing';
import { withConferenceMembers } from './joined-members';
import { otherMembers } from './other-members';

it('names everybody else in a conference once, though one of them has called all others', () => {
  const party = (displayName: string, fields = {}) =>
    createParty({
      me: displayName === 'Lena',
      caller: displayName === 'Anna',
      callId: '1',
      status: 'Open',
      displayName,
      pvxParticipant: CallParticipant.of({ conferenceId: 'c' }),
      ...fields,
    });
  const anna = party('Anna');
  const others = [party('Lena'), party('Jonas'), party('David', { status: 'Closed' })];
  const calls = others.map((callee) => call({ caller: anna, callee }));
  expect(otherMembers(calls).map(({ displayName }) => displayName)).toEqual(['Anna', 'Jonas']);
});

it('the room that somebody has called by a desk phone is none of those in it', () => {
  const party = (displayName: string, conferenceDevice?: boolean) =>
    createParty({
      displayName,
      me: displayName === 'Lena',
      pvxParticipant: CallParticipant.of({ conferenceId: 'c', conferenceDevice }),
    });
  const room = party('Support', true);
  const calls = ['Lena', 'Anna'].map((name) => call({ caller: party(name), callee: room }));
  const others = [callPartyDisplayToActiveCallParticipantData('1', room)];
  const shown = withConferenceMembers({ others }, { ...calls[0]!, conferenceId: 'c' }, calls).others;
  expect(shown.map(({ callParty }) => callParty.displayName)).toEqual(['Anna']);
});

it('callers from outside have one place each, whatever is known of them', () => {
  const outside = (fields: Parameters<typeof createParty>[0]) => createParty({ caller: true, ...fields });
  const pvxParticipant = CallParticipant.of({ conferenceId: 'c' });
  const [known, hidden] = [{ externalNumber: '+494315550120' }, { anonymous: true }];
  const callers = [{ ...known, displayName: 'Mara' }, hidden, hidden];
  const calls = callers.map((fields, i) =>
    call({
      caller: outside({ ...fields, callId: `${i}`, pvxParticipant }),
      callee: createParty({ me: true }),
    }),
  );
  const others = [known, hidden, hidden].map((fields, i) =>
    callPartyDisplayToActiveCallParticipantData(`${i + 2}`, outside(fields)),
  );
  const shown = withConferenceMembers({ others }, calls[0]!, calls).others;
  expect(shown.map(({ id, callParty }) => [id, callParty.displayName])).toEqual([
    ['2', 'Mara'],
    ['3', undefined],
    ['4', undefined],
  ]);
});
