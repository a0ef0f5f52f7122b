import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { followFlags } from './flags';

it('shows at once what is marked, and no longer when the server refuses', async () => {
  const { promise: update, reject } = Promise.withResolvers<never>();
  const setting = Object.assign(new DataEventDispatcher(['a']), { update: () => update, destroy() {} });
  const store = { dataEvent: () => setting };
  TestBed.configureTestingModule({ providers: [{ provide: SettingsStoreService, useValue: store }] });
  const flags = TestBed.runInInjectionContext(followFlags);
  const changes = ['b', 'a'].map((id) => flags.toggle(id));
  expect(flags.flagged()).toEqual(['b']);
  // Its news may come before its answer.
  setting.trigger(['b', 'a']);
  expect(flags.flagged()).toEqual(['b']);
  reject(new Error('refused'));
  await Promise.allSettled(changes);
  expect(flags.flagged()).toEqual(['b', 'a']);
});
