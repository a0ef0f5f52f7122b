import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { NotificationService } from '../contract/notifications';
import { injectRequest } from './request';

it('asks once at a time, tells why it failed, and can be tried again', async () => {
  const publishError = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: NotificationService, useValue: { publishError } }],
  });
  const request = TestBed.runInInjectionContext(injectRequest);
  const refusal = new Error('No');
  const answer = Promise.withResolvers<void>();

  const first = request.run(() => answer.promise, 'generic.save.fail');
  expect([request.running(), await request.run(vi.fn())]).toEqual([true, false]);
  answer.reject(refusal);
  expect([await first, request.running()]).toEqual([false, false]);
  expect(publishError.mock.calls).toEqual([[refusal, { key: 'generic.save.fail' }]]);

  const problem = vi.fn();
  const refuse = () => {
    throw refusal;
  };
  expect(await request.run(refuse, problem)).toBe(false);
  expect(problem.mock.calls).toEqual([[refusal]]);
  expect(publishError).toHaveBeenCalledOnce();
  expect([await request.run(() => false), await request.run(() => undefined)]).toEqual([false, true]);
});
