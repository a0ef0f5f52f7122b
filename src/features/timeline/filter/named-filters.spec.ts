import { expect, it } from 'vitest';
import { createTestStore } from '#features/settings/shared/testing';
import { isEdited, TimelineCallsFilterService, withNamedFilter } from './named-filters';
import { TimelineQuickFilter, type TimelineQuickFilterFields } from './quick-filter';
import { type CallConditions, TimelineFilter } from './timeline-filter';

const missed = new TimelineFilter({ voipCallStatus: 'Missed' });

async function setUp(isEnabled = true) {
  const service = new TimelineCallsFilterService(createTestStore().store, {
    isEnabled: () => isEnabled,
  } as never);
  if (isEnabled) for (const name of ['A', 'B', 'C']) await service.save(name, undefined, missed);
  return { service, names: () => service.filters.map(({ name }) => name) };
}

it('keeps filters without their time, the last saved at the end', async () => {
  const { service, names } = await setUp();
  await service.save(' D ', 'A', missed.with({ startTimeStart: new Date(5) }), ' Vertrag ');
  expect(names()).toEqual(['B', 'C', 'D']);
  expect(service.filters.at(-1)).toEqual({ name: 'D', filter: missed, searchTerm: 'Vertrag' });
  await service.delete('B');
  expect(names()).toEqual(['C', 'D']);
});

it('stores nothing when only the time differs', async () => {
  const { service, names } = await setUp();
  await service.save('A', 'A', missed.with({ endTimeEnd: new Date(5) }));
  expect(names()).toEqual(['A', 'B', 'C']);
});

it('refuses names that are empty, taken or unknown', async () => {
  const { service, names } = await setUp();
  await expect(service.save('  ', undefined, missed)).rejects.toThrow('Name is mandatory');
  await expect(service.save('B', 'A', missed)).rejects.toThrow('Filter name B already present');
  await expect(service.save('A', undefined, missed)).rejects.toThrow('Filter name A already present');
  await expect(service.delete('Z')).rejects.toThrow('Filter name Z not present');
  expect(names()).toEqual(['A', 'B', 'C']);
});

it('offers none where the server has no place for them', async () => {
  const { service } = await setUp(false);
  expect([service.filters, service.onFilters]).toEqual([[], undefined]);
});

it.each<[Partial<TimelineQuickFilterFields>, CallConditions['personalDirection']]>([
  [{}, 'All'],
  [{ own: true }, undefined],
])('without one, the timeline of %j shows the calls of %s again', (subject, personalDirection) => {
  const filter = new TimelineQuickFilter({ ...subject, callsFilter: missed, searchTerm: 'Vertrag' });
  const { callsFilter, searchTerm } = withNamedFilter(filter, undefined, { hasRight: () => true });
  expect([callsFilter, searchTerm]).toEqual([new TimelineFilter({ personalDirection }), undefined]);
});

it('counts as edited with other conditions or another search, but not at another time', () => {
  const chosen = { name: 'A', filter: missed, searchTerm: 'Vertrag' };
  const filter = withNamedFilter(new TimelineQuickFilter(), chosen, { hasRight: () => true });
  const changes: Partial<TimelineQuickFilterFields>[] = [
    { callsFilter: missed.with({ startTimeStart: new Date(5) }) },
    { callsFilter: undefined },
    { searchTerm: undefined },
  ];
  expect(changes.map((fields) => isEdited(filter.with(fields), chosen))).toEqual([false, true, true]);
});
