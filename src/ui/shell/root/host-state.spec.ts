import { expect, it, vi } from 'vitest';
import { VoipSettingsInfoResponse } from '../../../api/messages/telephony-settings';
import { DataEventDispatcher } from '../../../foundation/contract/events';
import { tellHostOfTelephone } from './host-state';

it('tells the host when it rings and when nobody may disturb, until the logout', () => {
  const host = { setRinging: vi.fn(), setDoNotDisturb: vi.fn() };
  const told = () => [host.setRinging.mock.lastCall?.[0], host.setDoNotDisturb.mock.lastCall?.[0]];
  const [ringingWebRtc, ringingNonWebRtc] = [new DataEventDispatcher(false), new DataEventDispatcher(false)];
  const voipSettingsInfo = new DataEventDispatcher(VoipSettingsInfoResponse.of({ dnd: true }));
  const stop = tellHostOfTelephone(host, { ringingWebRtc, ringingNonWebRtc }, { voipSettingsInfo });
  expect(told()).toEqual([false, true]);

  ringingWebRtc.trigger(true);
  ringingNonWebRtc.trigger(true);
  ringingWebRtc.trigger(false);
  expect(told()).toEqual([true, true]);

  stop();
  expect(told()).toEqual([false, false]);
});
