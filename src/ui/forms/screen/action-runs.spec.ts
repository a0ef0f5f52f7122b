import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { EntityId } from '#api/messages/envelope';
import { NotificationService } from '#ui/frame/contract/notifications';
import type { ActionError, EntityAction } from '../contract/entity-screen';
import { plainFields } from '../contract/fields';
import { FormState } from '../contract/form-state';
import { ActionRuns } from './action-runs';
import { EntityScreenContext } from './screen-context';

it('an action ends with the entities that it began with, whatever is shown meanwhile', async () => {
  const shown = signal<{ selectedIds: EntityId[] }>({ selectedIds: [1] });
  const texts = {
    getTranslationIfExists: (key: string) => key,
    getTranslation: (_: string, [done, failed]: readonly number[]) => `${done} done, ${failed} not`,
  };
  const notifications = { publishWarn: vi.fn(), publishError: vi.fn() };
  const context = { settings: shown, words: { texts }, screen: { entityName: 'Phone' } };
  TestBed.configureTestingModule({
    providers: [
      ActionRuns,
      { provide: EntityScreenContext, useValue: context },
      { provide: NotificationService, useValue: notifications },
    ],
  });
  const runs = TestBed.inject(ActionRuns);
  const form = new FormState({ fields: plainFields([]), objects: [{}] });
  const restart = { labelKey: 'Restart' };
  const begin = (ids: EntityId[]) => {
    const answer = Promise.withResolvers<ActionError[]>();
    const run = vi.fn<EntityAction['run']>(() => answer.promise);
    const ended = runs.start({ ...restart, run }, ids, form, { quickly: true });
    return { ...answer, ended };
  };

  const first = begin([1]);
  shown.set({ selectedIds: [2] });
  expect(runs.isRunning()).toBe(false);
  first.resolve([{ id: 1, messageKey: 'Out of reach' }]);
  await first.ended;
  expect([runs.outcome(), notifications.publishWarn.mock.calls.length]).toEqual([undefined, 1]);
  shown.set({ selectedIds: [1] });
  expect(runs.outcome()).toEqual({ hasFailed: true, lines: ['Restart', '1: Out of reach'] });

  const second = begin([1]);
  expect([runs.isRunning(), runs.outcome()]).toEqual([true, undefined]);
  second.reject(new Error('Refused'));
  await second.ended;
  expect(runs.outcome()).toEqual({ hasFailed: true, lines: ['Restart', 'Refused'] });
  expect(notifications.publishError).not.toHaveBeenCalled();

  // Whoever has read that it failed can try again with what had been filled in.
  runs.markAsRead();
  expect([runs.outcome(), runs.triedWith(restart)]).toEqual([undefined, { quickly: true }]);
  const third = begin([1]);
  third.resolve([]);
  await third.ended;
  expect([runs.outcome()?.hasFailed, runs.triedWith(restart)]).toEqual([false, undefined]);

  shown.set({ selectedIds: [1, 2, 3] });
  const several = begin([1, 2, 3]);
  several.resolve([{ id: 2, messageKey: 'Out of reach' }]);
  await several.ended;
  expect(runs.outcome()?.lines).toEqual(['Restart', '2 done, 1 not', '2: Out of reach']);
});
