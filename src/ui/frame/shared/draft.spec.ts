import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { draftOf } from './draft';

it('keeps what somebody has changed of pushed data until it is stored or another subject is shown', () => {
  const pushed = signal({ id: 1, text: 'old' });
  const draft = draftOf(
    () => pushed().text,
    () => pushed().id,
  );
  const push = (text: string, id = 1) => {
    pushed.set({ id, text });
    return draft();
  };
  expect(draft()).toBe('old');
  expect(push('untouched')).toBe('untouched');
  draft.set('mine');
  expect([push('theirs'), push('mine'), push('after')]).toEqual(['mine', 'mine', 'after']);
  draft.set('mine');
  expect(push('another', 2)).toBe('another');
});
