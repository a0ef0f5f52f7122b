import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { TimelineType } from '../contract/open';
import { followBeginning } from './beginning';
import type { TimelineModel } from './timeline-model';

it.each<[TimelineType, number, boolean]>([
  ['Own', 0, true],
  ['Own', 1, false],
  ['OneOnOne', 3, true],
  ['OneOnOne', 4, false],
])(
  'a timeline of the type %s that opens with %i entries is at its beginning: %s',
  (type, count, expected) => {
    const daysWith = (length: number) => ({ values: [{ groups: [{ entries: Array.from({ length }) }] }] });
    const result = signal(daysWith(0));
    const loading = signal(true);
    const model = {
      type: () => type,
      result,
      loading,
      waiting: () => false,
      haveMore: () => false,
      failed: () => [],
    };
    const isBeginning = TestBed.runInInjectionContext(() =>
      followBeginning(model as unknown as TimelineModel),
    );
    TestBed.tick();
    expect(isBeginning()).toBeUndefined();

    result.set(daysWith(count));
    loading.set(false);
    TestBed.tick();
    expect(isBeginning()).toBe(expected);
    result.set(daysWith(9));
    TestBed.tick();
    expect(isBeginning()).toBe(expected);
  },
);
