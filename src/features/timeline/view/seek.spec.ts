import { computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { NotificationService } from '#ui/frame/contract/notifications';
import { createRows, type TimelineRow } from '../list/rows';
import type { TimelineEntryListComponent } from '../list/timeline-list.component';
import { createContainers } from '../service/containers';
import { at, callEntry, message, messageWithFile } from '../testing';
import { seekEntries } from './seek';
import type { TimelineModel } from './timeline-model';

const history = [
  message('oldest', at(0)),
  message('older', at(1)),
  callEntry(3, at(3)).withSimilarCalls([callEntry(2, at(2))]),
  message('new', at(4)),
  ...messageWithFile('plan', at(5)),
];
const loaded = signal(2);
const canLoadMore = () => loaded() < history.length;
const loadAtLeast = () => loaded.update((count) => count + 1);
const scrollTo = vi.fn<(key: string) => void>();
const publishInfo = vi.fn<() => void>();
let seek: (referenceId: string) => void;

beforeEach(() => {
  loaded.set(4);
  vi.clearAllMocks();
  const rows = computed(() => createRows(createContainers(history.slice(-loaded()))));
  const model = {
    loading: () => false,
    result: () => ({}),
    canLoadMore,
    filter: () => ({ historyCount: 50 }),
    loadAtLeast,
  };
  const list = { rows, scrollTo } as unknown as TimelineEntryListComponent<TimelineRow>;
  TestBed.configureTestingModule({
    providers: [{ provide: NotificationService, useValue: { publishInfo } }],
  });
  seek = TestBed.runInInjectionContext(() =>
    seekEntries(model as unknown as TimelineModel, rows, signal(list), () => () => {}),
  );
});

it.each([
  ['what is there', '#cnew', '#cnew', 4],
  ['a call within another entry', '#v2', '#v3', 4],
  ['what has to be loaded first, and no more than that', '#colder', '#colder', 5],
  ['a message that is only a file', '#cplan', '#dplani0', 4],
])('scrolls to %s', (_, referenceId, key, count) => {
  seek(referenceId);
  TestBed.tick();
  expect(scrollTo.mock.calls).toEqual([[key]]);
  expect(loaded()).toBe(count);
});

it('says when there is no such entry any more', () => {
  seek('#cdeleted');
  TestBed.tick();
  expect(publishInfo).toHaveBeenCalledOnce();
  expect(scrollTo).not.toHaveBeenCalled();
});
