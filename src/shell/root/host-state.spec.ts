import { expect, it, vi } from 'vitest';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type { Call } from '#features/calls/contract/call-model';
import { DataEventDispatcher } from '#foundation/contract/events';
import { tellHostOfTelephone, tellHostOfWaiting } from './host-state';

it('tells the host of the telephone, until the logout', () => {
  const host = { setRinging: vi.fn(), setInCall: vi.fn(), setDoNotDisturb: vi.fn() };
  const told = () => Object.values(host).map((tell) => tell.mock.lastCall?.[0]);
  const [ringingWebRtc, ringingNonWebRtc] = [new DataEventDispatcher(false), new DataEventDispatcher(false)];
  const voipSettingsInfo = new DataEventDispatcher(VoipSettingsInfoResponse.of({ dnd: true }));
  const [currentWebRtcCall, heldWebRtcCall] = [
    new DataEventDispatcher<Call | undefined>(undefined),
    new DataEventDispatcher<Call | undefined>(undefined),
  ];
  const calls = { ringingWebRtc, ringingNonWebRtc, currentWebRtcCall, heldWebRtcCall };
  const stop = tellHostOfTelephone(host, calls, { voipSettingsInfo });
  expect(told()).toEqual([false, undefined, true]);

  ringingWebRtc.trigger(true);
  ringingNonWebRtc.trigger(true);
  ringingWebRtc.trigger(false);
  heldWebRtcCall.trigger({} as Call);
  expect(told()).toEqual([true, true, true]);

  stop();
  expect(told()).toEqual([false, false, false]);
});

it('tells the host how much waits, until the logout', () => {
  const host = { setBadgeCount: vi.fn() };
  const onAllWaiting = new DataEventDispatcher(2);
  const stop = tellHostOfWaiting(host, { onAllWaiting });
  onAllWaiting.trigger(3);
  stop();
  expect(host.setBadgeCount.mock.calls).toEqual([[2], [3], [0]]);
});
