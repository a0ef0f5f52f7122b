import { describe, expect, it } from 'vitest';
import { ChatMessageTodo } from '#api/messages/chat-messages';
import type { UserRight } from '#api/messages/roles';
import {
  callsTimelineSettings,
  filterOf,
  ownTimelineSettings,
  renewTimelineSettings,
} from '../service/timeline-settings';
import { at, callEntry, message } from '../testing';
import { showsAllMissedCalls } from './own-calls';
import {
  QUICK_FILTER_CALLS,
  QUICK_FILTER_CHAT,
  TimelineQuickFilter,
  type TimelineQuickFilterFields,
  type TimelineQuickFilterType,
} from './quick-filter';
import { type CallConditions, TimelineFilter } from './timeline-filter';
import { hidesSomething } from './usual-calls';

const showing = (...kinds: TimelineQuickFilterType[]) =>
  new TimelineQuickFilter({ quickFilters: new Set(kinds), historyDate: new Date(0) });

describe('conditions on calls', () => {
  it.each<[UserRight[], string]>([
    [['ReadAllVoipCalls', 'ReadGroupVoipCalls'], 'All'],
    [['ReadCompanyVoipCalls'], 'Company'],
    [['ReadGroupVoipCalls'], 'Groups'],
    [[], 'Mine'],
  ])('by default are as wide as the rights %j allow', (rights, personalDirection) => {
    const filter = TimelineFilter.createDefaultFilter(
      (right) => rights.includes(right),
      new Date(2026, 3, 10, 15),
    );
    expect(filter).toEqual(
      new TimelineFilter({ personalDirection, startTimeStart: new Date(2026, 2, 11) } as never),
    );
  });

  it('come back from their text', () => {
    const filter = new TimelineFilter({
      startTimeEnd: new Date(5000),
      groupIds: [3, 1],
      callJournalWith: false,
    });
    expect(TimelineFilter.fromJson(JSON.parse(JSON.stringify(filter.toJson())))).toEqual(filter);
  });

  it('are the same in whatever order their lists are, and at any time', () => {
    const filter = new TimelineFilter({ groupIds: [3, 1], startTimeEnd: new Date(1) });
    expect(filter.equalsExceptTime(new TimelineFilter({ groupIds: [1, 3], routeIds: [] }))).toBe(true);
    expect(filter.equalsExceptTime(new TimelineFilter({ groupIds: [1, 3], routeIds: [7] }))).toBe(false);
  });

  it('hide something as soon as they leave out a day that others show', () => {
    const now = new Date(2026, 11, 25, 9);
    const hides = (change: CallConditions) => {
      const callsFilter = TimelineFilter.createDefaultFilter(() => true, new Date(2026, 11, 20)).with(change);
      return hidesSomething(new TimelineQuickFilter({ callsFilter }), true, now);
    };
    expect([{}, { startTimeStart: new Date(2026, 11, 24) }, { startTimeEnd: now }].map(hides)).toEqual([
      false,
      true,
      true,
    ]);
  });

  it('differ from others only in what the user has chosen', () => {
    const usual = TimelineFilter.createDefaultFilter(() => true).with({ groupIds: [1, 3], routeIds: [] });
    const kept = TimelineFilter.fromJson(JSON.parse(JSON.stringify(usual.with({ groupIds: [3, 1] }))));
    expect([...kept.differencesFrom(usual)]).toEqual([]);
    const changed = kept.with({ startTimeStart: new Date(5), voipCallStatus: 'Missed', routeIds: [7] });
    expect([...changed.differencesFrom(usual)]).toEqual(['voipCallStatus', 'startTimeStart', 'routeIds']);
  });
});

describe('kinds of entries', () => {
  it('are chosen out of the full view, and switched as a group after that', () => {
    const calls = new TimelineQuickFilter().toggleQuickFilter(...QUICK_FILTER_CALLS);
    expect([...calls.quickFilters]).toEqual(QUICK_FILTER_CALLS);
    expect(calls.toggleQuickFilter(...QUICK_FILTER_CALLS).anySelected).toBe(false);
    expect(calls.toggleQuickFilter(...QUICK_FILTER_CHAT).allSelected).toBe(true);
  });

  const hour = 3_600_000;
  const task = (hoursAgo?: number) => {
    const resolvedAtTimestamp = hoursAgo && at(0) - hoursAgo * hour;
    return message('task', at(0), { todo: ChatMessageTodo.of({ resolvedAtTimestamp }) });
  };
  it.each([
    ['a voice message', callEntry(1, at(0), { answeringMachine: true }), showing('VoiceBox'), true],
    ['a voice message', callEntry(1, at(0), { answeringMachine: true }), showing('Call'), false],
    ['a fax', callEntry(1, at(0), { fax: true }), showing('Fax'), true],
    ['an open task', task(), showing('TaskRecent'), true],
    ['a task of yesterday', task(23), showing('TaskRecent'), true],
    ['an older task', task(25), showing('TaskRecent'), false],
    ['an older task', task(25), showing('Task'), true],
    ['a plain message', message('plain', at(0)), showing('Task', 'TaskRecent'), false],
  ])('%s: %# ', (_, entry, filter, visible) => {
    expect(filter.visibleByType(entry, at(0))).toBe(visible);
  });

  it('tell two timelines apart, but not how much of them is loaded', () => {
    const person = new TimelineQuickFilter({ jid: 'jonas@orvane.example' });
    expect(person.similar(person.with({ historyCount: 200, historyDate: new Date(0) }))).toBe(true);
    expect(person.similar(person.with({ jid: 'lena@orvane.example' }))).toBe(false);
    const own = new TimelineQuickFilter({ own: true });
    expect(own.similar(own.with({ ownActive: false }))).toBe(false);
    expect(TimelineQuickFilter.fromJson(JSON.parse(JSON.stringify(own.toJson())))).toEqual(own);
  });
});

it('a timeline that was kept shows the calls of the last weeks when it comes back', () => {
  const startTimeStart = new Date(2025, 0, 1);
  const callsFilter = new TimelineFilter({ startTimeStart, startTimeEnd: new Date(2025, 0, 8), deviceId: 3 });
  const kept = renewTimelineSettings(callsTimelineSettings(callsFilter), new Date(2026, 2, 31, 14, 5));
  const conditions = { startTimeStart: new Date(2026, 2, 1), deviceId: 3 };
  expect(filterOf(kept).callsFilter).toEqual(new TimelineFilter(conditions));
  const own = ownTimelineSettings('My', true);
  expect(renewTimelineSettings(own)).toBe(own);
});

const missed = new TimelineFilter({ personalDirection: 'ToMe', voipCallStatus: 'Missed' });

it.each<[string, Partial<TimelineQuickFilterFields>, boolean]>([
  ['the own calls', { own: true }, true],
  ['those that were missed', { own: true, callsFilter: missed }, true],
  [
    'all that the user may read',
    { callsFilter: new TimelineFilter({ personalDirection: 'All', personId: 1 }) },
    true,
  ],
  ['those with a colleague', { callsFilter: new TimelineFilter({ personId: 2 }) }, false],
  ['those of one line', { callsFilter: missed.with({ routeIds: [7] }) }, false],
  ['those with certain words', { own: true, searchTerm: 'Angebot' }, false],
])('%s show whether a missed call was seen: %s', (_, fields, expected) => {
  expect(showsAllMissedCalls(new TimelineQuickFilter(fields), { personId: 1 })).toBe(expected);
});
