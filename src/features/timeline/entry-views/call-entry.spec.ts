import { expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import { CallbackRequest, FaxMessage, type HistoryCall } from '#api/messages/call-history';
import { describeCall, speakerOf, wayOfCall } from '../shared/describe-call';
import { at, pastCall } from '../testing';
import { actionsFor } from './call-entry-actions';
import { createCallTimeStats } from './call-times';

const viewer = { personId: 3, groupIds: new Set([11]) };
const me = CallParticipant.of({ personIds: [3], internalNumber: '143' });
const jonas = CallParticipant.of({ personIds: [2], internalNumber: '141' });
const group = CallParticipant.of({ personIds: [3, 2], activePersonIds: [2], internalNumber: '200' });
const customer = CallParticipant.of({ externalNumber: '+49 231 55010', external: true });
const brokenFax = FaxMessage.of({ errorMessage: 'Training failed' });
const unanswered = { openTime: 0, missed: true };

it.each<[string, CallParticipant, CallParticipant, Partial<HistoryCall>, string, string | undefined]>([
  ['somebody called', customer, me, {}, 'incoming', '+49 231 55010'],
  ['nobody answered', jonas, me, unanswered, 'missed', '141'],
  ['the server only says that nobody answered', jonas, me, { openTime: 0 }, 'missed', '141'],
  ['the user declined it', jonas, me, { openTime: 0, callClosedReason: 'Declined' }, 'declined', '141'],
  ['the answering machine did', jonas, me, { answeringMachine: true }, 'missed', '141'],
  ['a colleague did', customer, group, {}, 'takenByOther', '+49 231 55010'],
  [
    'a colleague did, to whom the line redirects',
    customer,
    me,
    { openTime: 1, targetParticipants: [me, jonas] },
    'takenByOther',
    '+49 231 55010',
  ],
  ['the user called', me, customer, {}, 'outgoing', '+49 231 55010'],
  ['in vain', me, jonas, unanswered, 'notAnswered', '141'],
  ['others talked', jonas, customer, {}, 'between', '141'],
  ['a fax came', customer, me, { fax: true }, 'faxIn', '+49 231 55010'],
  ['and broke off', customer, me, { fax: true, faxMessage: brokenFax }, 'faxFailed', '+49 231 55010'],
  [
    'a caller hid the number',
    CallParticipant.of({ anonymous: true, externalNumber: '1' }),
    me,
    {},
    'incoming',
    undefined,
  ],
])('says what a call was to the user: %s', (_, source, target, fields, outcome, callbackNumber) => {
  const call = pastCall(1, at(0), { sourceParticipant: source, targetParticipants: [target], ...fields });
  expect(describeCall(call, viewer)).toMatchObject({ outcome, callbackNumber });
});

it('names the colleague who took a call, not the one who got it later', () => {
  const jonasHas = CallParticipant.of({ personIds: [2], activePersonIds: [2] });
  const later = CallParticipant.of({ personIds: [5], activePersonIds: [5] });
  const call = pastCall(1, at(0), { sourceParticipant: customer, targetParticipants: [me, jonasHas, later] });
  expect(describeCall(call, viewer).takenBy).toBe(jonasHas);
});

it.each<[string, CallParticipant, CallParticipant[], CallParticipant | undefined]>([
  ['a colleague, whose calls come to the user', customer, [jonas, me], jonas],
  ['the colleague whom the user had called', me, [jonas, customer], jonas],
  ['nobody when the call went on from the user', customer, [me, jonas], undefined],
  ['nobody in a call between others', customer, [jonas, customer], undefined],
])('says by way of whom a call came: %s', (_, sourceParticipant, targetParticipants, via) => {
  const call = pastCall(1, at(0), { sourceParticipant, targetParticipants });
  expect(describeCall(call, viewer).via).toBe(via);
});

it('names everybody on the way of a call', () => {
  const participants = { sourceParticipant: customer, targetParticipants: [me, group] };
  const call = pastCall(1, at(0), { ...participants, referTargetParticipant: jonas });
  expect(wayOfCall(call)).toEqual([customer, me, group, jonas]);
  const passedOn = Object.assign(jonas.deepCopy(), { initialCallee: CallParticipant.of({ routeId: 77 }) });
  const redirected = pastCall(2, at(0), { sourceParticipant: customer, targetParticipants: [passedOn] });
  expect(wayOfCall(redirected)).toEqual([customer, passedOn.initialCallee, passedOn]);
});

it.each<[string, Partial<CallParticipant>, number | undefined]>([
  ['whoever took the call of somebody else', { displayPersonId: 5, activePersonIds: [2] }, 2],
  ['the owner of the line', { displayPersonId: 5 }, 5],
  ['the only one who took part', { personIds: [2, 3], activePersonIds: [2] }, 2],
  ['nobody while it rings at several', { personIds: [2, 3], activePersonIds: [2, 3] }, undefined],
])('names who has spoken on a line: %s', (_, fields, speaker) => {
  expect(speakerOf(CallParticipant.of(fields))).toBe(speaker);
});

it('tells no end of a call that still goes on', () => {
  const startTime = at(0);
  const running = pastCall(1, startTime, { endTime: 0, openTime: startTime + 5000 });
  expect(createCallTimeStats(running, 'en')).toBe('05/05/26 09:00:00');
});

it('offers only what the server allows', () => {
  const offered = (fields: Partial<HistoryCall>, canWrite = false) =>
    actionsFor(pastCall(1, at(0), fields), 3, canWrite).join(' ');
  const callbackRequest = CallbackRequest.of({ id: 7, assignedToPersonId: 3 });
  const allowed = { callbackRequestCloseAllowed: true, callbackRequestChangeAssignedToAllowed: true };
  expect(offered({ callbackRequest })).toBe('mail share flag participants report');
  expect(offered({ callbackRequest, ...allowed })).toBe(
    'mail share flag callbackDone callbackOther callbackNobody participants report',
  );
  expect(offered({ callDeleteAllowed: true, callJournalEditAllowed: true }, true)).toBe(
    'journal mail share reference flag participants report select delete',
  );
});
