import type { Remover } from '../../../foundation/contract/events';
import type { HostProcessService } from '../../../host/contract/host-process';
import type { CallControlService } from '../../calls/contract/calls';
import type { VoipSettingsInfoService } from '../../settings/contract/voip-settings';

type Calls = Pick<CallControlService, 'ringingWebRtc' | 'ringingNonWebRtc'>;

/** Keeps the desktop application's icon in the state of the user's telephone. */
export function tellHostOfTelephone(
  host: Pick<HostProcessService, 'setRinging' | 'setDoNotDisturb'>,
  { ringingWebRtc, ringingNonWebRtc }: Calls,
  { voipSettingsInfo }: Pick<VoipSettingsInfoService, 'voipSettingsInfo'>,
): Remover {
  const tellRinging = () => host.setRinging(!!(ringingWebRtc.value || ringingNonWebRtc.value));
  const removers = [
    ringingWebRtc.on(tellRinging),
    ringingNonWebRtc.on(tellRinging),
    voipSettingsInfo.on(({ dnd }) => host.setDoNotDisturb(!!dnd)),
  ];
  return () => {
    for (const remove of removers) remove();
    // Whoever is logged out is neither called nor disturbed.
    host.setRinging(false);
    host.setDoNotDisturb(false);
  };
}
