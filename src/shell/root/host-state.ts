import type { CallControlService } from '#features/calls/contract/calls';
import type { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { quietLines } from '#features/settings/shared/quiet-lines';
import type { VoipMissedAndUnreadService } from '#features/timeline/contract/missed';
import type { Remover } from '#foundation/contract/events';
import type { HostProcessService } from '#host/contract/host-process';

type Calls = Pick<
  CallControlService,
  'ringingWebRtc' | 'ringingNonWebRtc' | 'currentWebRtcCall' | 'heldWebRtcCall'
>;

/** Keeps the desktop application in the state of the user's telephone, which its icon shows. */
export function tellHostOfTelephone(
  host: Pick<HostProcessService, 'setRinging' | 'setInCall' | 'setDoNotDisturb'>,
  { ringingWebRtc, ringingNonWebRtc, currentWebRtcCall, heldWebRtcCall }: Calls,
  { voipSettingsInfo }: Pick<VoipSettingsInfoService, 'voipSettingsInfo'>,
): Remover {
  const tellRinging = () => host.setRinging(!!(ringingWebRtc.value || ringingNonWebRtc.value));
  const tellInCall = () => host.setInCall(!!(currentWebRtcCall.value || heldWebRtcCall.value));
  const removers = [
    ringingWebRtc.on(tellRinging),
    ringingNonWebRtc.on(tellRinging),
    currentWebRtcCall.on(tellInCall),
    heldWebRtcCall.on(tellInCall),
    voipSettingsInfo.on((own) => host.setDoNotDisturb(quietLines(own) === 'All')),
  ];
  return () => {
    for (const remove of removers) remove();
    // Whoever is logged out is neither called nor disturbed.
    host.setRinging(false);
    host.setInCall(false);
    host.setDoNotDisturb(false);
  };
}

/** The icon shows how much waits for the user. */
export function tellHostOfWaiting(
  host: Pick<HostProcessService, 'setBadgeCount'>,
  { onAllWaiting }: Pick<VoipMissedAndUnreadService, 'onAllWaiting'>,
): Remover {
  const remove = onAllWaiting.on((count) => host.setBadgeCount(count));
  return () => {
    remove();
    host.setBadgeCount(0);
  };
}
