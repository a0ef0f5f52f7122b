import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ThirdPartyLoginService, ThirdPartyProviders } from '#api/contract/login';
import { ProviderLookup } from './provider-lookup';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const offer = (name: string): ThirdPartyProviders => ({
  providers: [{ displayName: name }],
  supportsSmartphoneLogin: true,
});

function setUp(answer: (domain: string) => Promise<ThirdPartyProviders>) {
  const fetchAvailableProviders = vi.fn(answer);
  const lookup = new ProviderLookup({ fetchAvailableProviders } as Partial<ThirdPartyLoginService> as never);
  return { lookup, asked: fetchAvailableProviders };
}

it('asks once for the address that stood still, past the cache if one of them was to', async () => {
  const { lookup, asked } = setUp(async (domain) => offer(domain));
  lookup.start('a.example', true, false);
  await vi.advanceTimersByTimeAsync(500);
  lookup.start('ab.example', false, false);
  lookup.start('abc.example', false, false);
  await vi.advanceTimersByTimeAsync(749);
  expect(asked).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(asked.mock.calls).toEqual([['abc.example', true]]);
  expect(lookup.found()?.domain).toBe('abc.example');
  expect(lookup.resolvingThirdParty()).toBe(false);
});

it('drops the answer for an address that was typed over, and survives a failure', async () => {
  let answerFirst = (_: ThirdPartyProviders) => {};
  const { lookup } = setUp((domain) =>
    domain === 'slow.example'
      ? new Promise((resolve) => (answerFirst = resolve))
      : Promise.reject(new Error('unreachable')),
  );
  lookup.start('slow.example', false, false);
  await vi.advanceTimersByTimeAsync(750);
  lookup.start('gone.example', false, false);
  answerFirst(offer('too late'));
  await vi.advanceTimersByTimeAsync(750);
  expect(lookup.found()).toEqual({ domain: 'gone.example', providers: [], supportsSmartphoneLogin: false });
});
