import { once } from 'node:events';
import { BroadcastChannel } from 'node:worker_threads';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { Call } from '#features/calls/contract/call-model';
import { DataEventDispatcher } from '#foundation/contract/events';
import { talkInOneTab } from './one-talk';

beforeAll(() => void vi.stubGlobal('BroadcastChannel', BroadcastChannel));
afterAll(() => void vi.unstubAllGlobals());

function openTab() {
  const currentWebRtcCall = new DataEventDispatcher<Call | undefined>();
  const hold = vi.fn(async (_: Call) => true);
  const close = talkInOneTab({ currentWebRtcCall, hold }, 'server');
  const have = (callId: string, status: Call['status']) =>
    currentWebRtcCall.trigger({ callId, status } as Call);
  return { have, hold, close };
}

it('lets a call wait once the user talks in another tab, unless it has moved there', async () => {
  const [one, other] = [openTab(), openTab()];
  const witness = new BroadcastChannel('talk server');
  const heard = () => once(witness as never, 'message');
  const first = heard();
  one.have('1', 'Open');
  await first;
  other.have('2', 'Connecting');
  const second = heard();
  other.have('1', 'Open');
  await second;
  expect(one.hold).not.toHaveBeenCalled();
  other.have('2', 'Open');
  await vi.waitFor(() => expect(one.hold).toHaveBeenCalledWith({ callId: '1', status: 'Open' }));
  expect(other.hold).not.toHaveBeenCalled();
  witness.close();
  for (const { close } of [one, other]) close();
});
