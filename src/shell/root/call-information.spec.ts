import { expect, it, vi } from 'vitest';
import type { Call, CallList } from '#features/calls/contract/call-model';
import { DataEventDispatcher } from '#foundation/contract/events';
import { tellHostOfCalls } from './call-information';

const call = (fields: Partial<Call> & { readonly dialout?: boolean } = {}) =>
  ({
    callId: '7',
    personalCallDirection: 'Target',
    state: 'Ringing',
    calls: [{ dialout: fields.dialout ?? false }],
    openClientTime: 0,
    closeTime: 0,
    caller: { externalNumber: '0221 33', displayName: 'Bert' },
    ...fields,
  }) as Partial<Call> as Call;

it.each([
  ['own', ['new own', 'accepted own', 'ended own', 'accepted own']],
  ['all', ['new own', 'accepted own', 'ended own', 'accepted own', 'new other']],
  [undefined, []],
] as const)('tells what %s calls do, each once', async (wanted, expected) => {
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  const allCalls = new DataEventDispatcher<CallList>();
  const sent: string[] = [];
  const stop = tellHostOfCalls(
    {
      isSendCallInfoToHost: async () => wanted,
      sendCallInfoToHost: ({ own, accepted, closed, sourceDisplayName }) => {
        expect(sourceDisplayName).toBe('Bert');
        sent.push(`${closed ? 'ended' : accepted ? 'accepted' : 'new'} ${own ? 'own' : 'other'}`);
      },
    },
    { ownActiveCalls, allCalls },
  );
  await vi.waitFor(() => {});
  const show = (list: typeof ownActiveCalls, ...calls: Call[]) =>
    list.trigger({ serverTime: 0, localTime: 0, calls });
  show(ownActiveCalls, call(), call({ callId: '8', dialout: true }));
  show(ownActiveCalls, call());
  show(ownActiveCalls, call({ state: 'Open', openClientTime: 5 }));
  show(ownActiveCalls, call({ state: 'Ended', openClientTime: 5, closeTime: 9 }));
  // Open since before the application was started.
  show(ownActiveCalls, call({ callId: '11', state: 'Open', openClientTime: 5 }));
  show(allCalls, call({ callId: '9' }), call({ callId: '10', personalCallDirection: undefined }));
  expect(sent).toEqual(expected);
  stop();
});
