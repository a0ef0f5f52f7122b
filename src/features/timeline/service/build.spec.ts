import { expect, it } from 'vitest';
import { CallJournal, CallParticipant } from '#api/messages/active-calls';
import type { TimelineContainer } from '../contract/timeline';
import type { TimelineEntry } from '../entries/entry';
import { at, callEntry, message, told } from '../testing';
import { createContainers } from './containers';
import { loadContentSorted } from './merge-sources';
import { mergeSimilarCalls } from './similar-calls';

const idsOf = (entries: readonly TimelineEntry[]) => entries.map(({ referenceId }) => referenceId);
const outline = (days: readonly TimelineContainer[]) =>
  days.map(({ groups }) => groups.map(({ entries }) => idsOf(entries).join(' ')));

it('shows nothing that is older than what a source with more history has loaded', () => {
  const calls = told([[callEntry(3, at(30))], [callEntry(2, at(20))]], { haveMore: true });
  const [old, same, late] = [message('old', at(10)), message('same', at(20)), message('late', at(40))];
  const chat = told([[late], [old], [same]]);
  expect(idsOf(loadContentSorted([chat, calls]))).toEqual(['#csame', '#v2', '#v3', '#clate']);
});

it('keeps a message and its files together', () => {
  const [text, file] = [message('text', at(10)), message('file', at(50))];
  expect(idsOf(loadContentSorted([told([[text, file]]), told([[callEntry(1, at(20))]])]))).toEqual([
    '#ctext',
    '#cfile',
    '#v1',
  ]);
});

it('begins a group with each new day, writer or pause', () => {
  const other = { sourceJid: 'lena@orvane.example', targetJid: 'jonas@orvane.example' };
  const entries = [
    message('a', at(0)),
    message('b', at(10)),
    message('pause', at(26)),
    message('answer', at(27), other),
    callEntry(1, at(28)),
    message('c', at(29), other),
    message('tomorrow', at(0, 6), other),
  ];
  expect(outline(createContainers(entries))).toEqual([
    ['#ca #cb', '#cpause', '#canswer', '#v1', '#cc'],
    ['#ctomorrow'],
  ]);
});

it('lets the newest of similar calls stand for all, also across messages', () => {
  const merged = mergeSimilarCalls([
    callEntry(1, at(0)),
    callEntry(2, at(5)),
    message('between', at(6)),
    callEntry(3, at(10)),
    callEntry(4, at(15), { missed: true }),
    callEntry(5, at(20)),
  ]);
  expect(idsOf(merged)).toEqual(['#cbetween', '#v3', '#v4', '#v5']);
  expect(merged[1]).toMatchObject({
    mergedSimilarCalls: [{ referenceId: '#v2' }, { referenceId: '#v1' }],
  });
});

it.each([
  ['notes', { callJournal: CallJournal.of({ details: 'Bitte zurückrufen' }) }],
  ['another caller', { sourceParticipant: CallParticipant.of({ externalNumber: '+49 30 1234' }) }],
  ['another line', { targetParticipants: [CallParticipant.of({ routeId: 604 })] }],
])('never hides a call with %s', (_, fields) => {
  expect(mergeSimilarCalls([callEntry(1, at(0), fields), callEntry(2, at(5))])).toHaveLength(2);
});

it('leaves a call alone while a note to it is being written, however often the same person calls again', () => {
  const calls = [1, 2, 3, 4].map((id) => callEntry(id, at(5 * id)));
  const merged = mergeSimilarCalls(calls, (call) => call.id === 3);
  expect(idsOf(merged)).toEqual(['#v3', '#v4']);
  expect(merged[1]).toMatchObject({ mergedSimilarCalls: [{ referenceId: '#v2' }, { referenceId: '#v1' }] });
});
