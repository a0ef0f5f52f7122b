import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { draftOf, recordDraftOf } from './draft';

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

it('changes some fields of a record, and says when somebody else has changed the same ones', () => {
  const stored = signal({ name: 'old', boxes: [1, 2], colour: 'red' });
  const draft = recordDraftOf(stored);
  const push = (changes: object) => stored.update((record) => ({ ...record, ...changes }));
  const state = () => [draft.current(), draft.modified(), draft.undoesOthers()];

  draft.change({ name: 'mine', colour: 'blue' });
  draft.change({ colour: 'red' });
  push({ boxes: [1], colour: 'green' });
  expect(state()).toEqual([{ name: 'mine', boxes: [1], colour: 'green' }, true, false]);

  push({ name: 'theirs' });
  expect(state()).toEqual([{ name: 'mine', boxes: [1], colour: 'green' }, true, true]);

  const sent = draft.current();
  draft.change({ boxes: [] });
  push(sent);
  draft.drop(sent);
  expect(state()).toEqual([{ ...sent, boxes: [] }, true, false]);
  draft.drop();
  expect(state()).toEqual([sent, false, false]);

  draft.change({ name: 'first' });
  const first = draft.current();
  draft.change({ name: 'second' });
  push(first);
  draft.drop(first);
  expect(state()).toEqual([{ ...first, name: 'second' }, true, false]);
});
