import { describe, expect, it } from 'vitest';
import { CallJournal, CallParticipant } from '#api/messages/active-calls';
import { HistoryCall } from '#api/messages/call-history';
import { getCallJournalDetails } from './call-summary';
import { buildReferences, joinProjectCode, splitProjectCode } from './references';

describe('a project code', () => {
  const references = buildReferences([
    { referenceOption: 'Sales | Visit', template: 'Who was there?' },
    { referenceOption: ' Sales | Vis | ' },
    { referenceOption: 'Support' },
    { referenceOption: '  ' },
  ]);

  it.each([
    ['Sales | Visit ABC-12', 'Sales > Visit', 'ABC-12'],
    ['Sales |  Visit   ABC-12', 'Sales > Visit', 'ABC-12'],
    ['Sales | Visit', 'Sales > Visit', ''],
    ['Support 12 | b', '', 'Support 12 | b'],
    ['Supporters', '', 'Supporters'],
    ['Purchase | Visit 1', '', 'Purchase | Visit 1'],
    ['', '', ''],
  ])('"%s" begins with "%s" and goes on with "%s"', (stored, chain, code) => {
    const found = splitProjectCode(stored, references);
    expect(found.chain.map(({ value }) => value).join(' > ')).toBe(chain);
    expect(found.code).toBe(code);
    expect(splitProjectCode(joinProjectCode(found), references)).toEqual(found);
  });

  it('ends where an option ends, with the template of that option', () => {
    const [sales, support] = references;
    expect(references).toHaveLength(2);
    expect([sales?.selectable, support?.selectable]).toEqual([false, true]);
    expect(sales?.references.map(({ value, template }) => [value, template])).toEqual([
      ['Visit', 'Who was there?'],
      ['Vis', ''],
    ]);
  });
});

it('a call is summed up with everybody who had it', () => {
  const party = (displayName: string, fields: Partial<CallParticipant> = {}) =>
    CallParticipant.of({ displayName, ...fields });
  const call = HistoryCall.of({
    startTime: 1000,
    endTime: 61_000,
    sourceParticipant: party('Anna', { displayPersonId: 1, externalNumber: '0231' }),
    targetParticipants: ['A', 'A', 'B', 'C', 'D', 'E'].map((name) => party(name)),
    referTargetParticipant: party('', { anonymous: true }),
    callJournal: CallJournal.of({ details: 'One\r\nTwo', projectCode: 'X-1' }),
  });
  const { body } = getCallJournalDetails(call, {
    texts: {
      getTranslation: (key, args) => [key, ...((args as string[] | undefined) ?? [])].join('; '),
      getDurationLocaleString: (msecs) => `${msecs} ms`,
    },
    companyOf: () => undefined,
    displays: {
      get: (type, id) => (type === 'Person' && id === 1 ? { fullDisplay: 'Berg, Anna' } : undefined) as never,
    },
  });
  expect(body).toContain('Berg, Anna 0231; A -> B -> ... -> D -> E ~> callCard.anonymous');
  expect(body).toContain(
    '60000 ms; callJournal.projectCode.label: X-1\n\ncallJournal.details.label: One\nTwo',
  );
});
