import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { defer, of, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ListDetailSettings, type ListQuery, type ListResult } from '../contract/list-details';
import { ListController } from './list-controller';

interface Row {
  readonly id: number;
}

let asked: { readonly query: ListQuery; readonly answers: Subject<ListResult<Row>> }[];
const search = signal('');

beforeEach(() => {
  asked = [];
  search.set('');
  vi.useFakeTimers();
});
afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
});

function open(settings: ListDetailSettings, isAimedAt?: () => boolean) {
  const list = TestBed.runInInjectionContext(
    () =>
      new ListController<Row>(
        signal(settings),
        search,
        {
          getRowId: ({ id }) => id,
          observe: (query) =>
            defer(() => {
              const answers = new Subject<ListResult<Row>>();
              asked.push({ query, answers });
              return answers;
            }),
        },
        isAimedAt,
      ),
  );
  TestBed.tick();
  return list;
}

function answer(totalResults: number, ...ids: number[]): void {
  const { answers, query } = asked.at(-1)!;
  const firstResult = (query.currentPage - 1) * query.pageSize;
  answers.next({ list: ids.map((id) => ({ id })), firstResult, totalResults, security: {} as never });
  TestBed.tick();
}

function type(...terms: string[]): void {
  for (const term of terms) {
    search.set(term);
    TestBed.tick();
  }
  vi.runOnlyPendingTimers();
  TestBed.tick();
}

it('asks anew for another page, order or search, and for the latest alone', () => {
  const list = open(ListDetailSettings.list(2));
  answer(5, 1, 2);
  list.setCurrentPage(9);
  TestBed.tick();
  expect([list.pageCount(), asked.at(-1)?.query.currentPage]).toEqual([3, 3]);
  type('x');
  expect(asked.at(-1)?.query).toMatchObject({ currentPage: 1, searchTerm: 'x' });
  list.orderBy('name');
  list.orderBy('name');
  TestBed.tick();
  expect(asked.at(-1)?.query).toMatchObject({ orderFieldName: 'name', orderFieldDescending: true });
  expect(asked.filter(({ answers }) => answers.observed)).toHaveLength(1);
});

it('comes back with what was searched for', () => {
  const { settings } = open(ListDetailSettings.list());
  type('ber');
  search.set('');
  open(settings());
  expect([search(), asked.at(-1)?.query.searchTerm]).toEqual(['ber', 'ber']);
});

it('takes what was found first for what Enter means, and nothing before somebody has typed', () => {
  const list = open(ListDetailSettings.lookup());
  answer(1, 1);
  expect(list.focusedRow()).toBeUndefined();
  type('ber');
  answer(2, 5, 6);
  expect(list.focusedRow()).toEqual({ id: 5 });
});

it('returns to the last page that still has entries', () => {
  const list = open({ ...ListDetailSettings.list(2), currentPage: 3 });
  answer(4);
  expect(asked.at(-1)?.query.currentPage).toBe(2);
  answer(4, 1, 2);
  expect(list.rows()).toHaveLength(2);
});

it('keeps the keyboard at its row while the list changes', () => {
  const list = open(ListDetailSettings.lookup());
  answer(3, 1, 2, 3);
  list.pressKey('ArrowDown');
  expect(list.focusedRow()).toEqual({ id: 1 });
  expect([list.pressKey('ArrowDown'), list.pressKey('a')]).toEqual([true, false]);
  answer(4, 7, 1, 2, 3);
  expect(list.focusedRow()).toEqual({ id: 2 });
});

it('moves no row that somebody aims at, unless they have asked for it', () => {
  const aim = signal(true);
  const list = open(ListDetailSettings.list(), aim);
  const ids = () => list.rows().map(({ id }) => id);
  answer(2, 1, 2);
  answer(3, 1, 2, 3);
  answer(4, 7, 1, 2, 3);
  expect(ids()).toEqual([1, 2, 3]);
  list.orderBy('name');
  TestBed.tick();
  answer(4, 3, 2, 1, 7);
  answer(3, 2, 1, 7);
  expect(ids()).toEqual([3, 2, 1, 7]);
  aim.set(false);
  TestBed.tick();
  expect(ids()).toEqual([2, 1, 7]);
});

it('asks for a word, not for each of its letters, and waits for the answer to it', () => {
  const list = open(ListDetailSettings.lookup());
  answer(2, 1, 2);
  list.pressKey('ArrowDown');
  search.set('a');
  TestBed.tick();
  expect([list.queryPending(), asked.length]).toEqual([true, 1]);
  search.set('abc');
  TestBed.tick();
  vi.runOnlyPendingTimers();
  // About to ask, which whoever looks now must not take for an answer.
  expect(list.queryPending()).toBe(true);
  TestBed.tick();
  expect(asked.map(({ query }) => query.searchTerm)).toEqual(['', 'abc']);
  answer(2, 3, 2);
  expect([list.queryPending(), list.focusedRow()]).toEqual([false, { id: 3 }]);
});

it('asks once where the answer is there at once, and anew when what the question depends on has changed', () => {
  const filter = signal('a');
  const questions: string[] = [];
  TestBed.runInInjectionContext(
    () =>
      new ListController<Row>(signal(ListDetailSettings.list()), search, {
        getRowId: ({ id }) => id,
        observe() {
          questions.push(filter());
          return of({ list: [{ id: 1 }], firstResult: 0, totalResults: 1, security: {} as never });
        },
      }),
  );
  TestBed.tick();
  filter.set('b');
  TestBed.tick();
  expect(questions).toEqual(['a', 'b']);
});

it('a list that the server refuses is there as soon as it answers', () => {
  const list = open(ListDetailSettings.list(2));
  asked.at(-1)!.answers.error('starting');
  expect([list.error(), list.queryPending()]).toEqual(['starting', false]);
  vi.runOnlyPendingTimers();
  answer(1, 1);
  expect([list.error(), list.rows()]).toEqual([undefined, [{ id: 1 }]]);
});
