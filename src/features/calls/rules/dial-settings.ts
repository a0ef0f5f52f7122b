import type { Data } from '#api/contract/messages';
import { CallForwardSettings, DialoutSettings, type ForwardAction } from '#api/messages/call-actions';
import type { CallDeviceSettings } from '../contract/call-control-settings';
import { backAfterMsecs } from '../contract/calls';

/** Where the server rings the user to set up a call. */
export function getDialoutSettings(
  settings: CallDeviceSettings | undefined,
  stored?: Data<DialoutSettings>,
  registeredDeviceIds: readonly number[] = [],
): DialoutSettings | undefined {
  const automatic = { autoAnswerDialout: true, autoAnswerCatch: true };
  switch (settings?.type) {
    case 'Phone':
      return settings.sipPhone
        ? DialoutSettings.of({ dialoutDeviceId: settings.sipPhone.id, ...automatic })
        : new DialoutSettings();
    case 'Mobile':
      return DialoutSettings.of({ dialoutDeviceId: settings.bridgeDevice?.id });
    case 'SipClient':
      return DialoutSettings.of({ dialoutDeviceId: settings.sipClient?.id });
    case 'External':
      return DialoutSettings.of({
        dialoutNumberActive: true,
        dialoutNumber: settings.externalNumber,
        askForDialout: stored?.askForDialout ?? true,
      });
    case 'WebRTC':
      return DialoutSettings.of({
        dialoutDeviceId: settings.webRtcSelectedPhone?.id ?? registeredDeviceIds[0],
        ...automatic,
      });
    default:
      return undefined;
  }
}

/** The user's own settings, changed for one call; the server keeps to its own when nothing is changed. */
export function getCallForwardSettings(
  stored: Data<CallForwardSettings> | undefined,
  { onBusy, back }: { onBusy?: ForwardAction; back?: boolean },
): CallForwardSettings | undefined {
  if (!stored || (onBusy === undefined && back === undefined)) return undefined;
  const { forwardBackOnIdleMsec: idle } = stored;
  return CallForwardSettings.of({
    ...stored,
    actionOnBusy: onBusy ?? stored.actionOnBusy,
    forwardBackOnIdleMsec: back === undefined ? idle : back ? idle || backAfterMsecs : 0,
  });
}
