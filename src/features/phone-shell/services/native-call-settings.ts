import type {
  CallControlSettingsService,
  CallDeviceSettings,
  CallDeviceType,
} from '#features/calls/contract/call-control-settings';
import type { IEvent, Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { describeService, event, oneWay } from '#foundation/contract/messaging';
import { oneOf } from '../bridge/records';

const log = getLogger('CallControlSettingsServiceBridge');

/** As far as a phone that calls by itself has to know it. */
export interface CallSettingsOfShell {
  readonly type?: CallDeviceType;
  readonly phoneId?: number;
  readonly autoAnswerAllowed: boolean;
  readonly dnd: boolean;
}

export abstract class CallControlSettingsBridge {
  abstract setCallSettings(settings: CallSettingsOfShell): void;
  /** The user has chosen on the phone's own call screen. */
  abstract readonly deviceTypeChosen: IEvent<CallDeviceType>;
}

export const callControlSettingsBridgeDescription = describeService(
  CallControlSettingsBridge,
  'callControlSettingsBridge',
  {
    setCallSettings: oneWay(),
    deviceTypeChosen: event({ result: oneOf('Phone', 'Mobile', 'SipClient', 'External', 'WebRTC') }),
  },
);

const forShell = ({ type, webRtcSelectedPhone, autoAnswerAllowed, dnd }: CallDeviceSettings) => ({
  type,
  phoneId: webRtcSelectedPhone?.id,
  autoAnswerAllowed,
  dnd,
});

/** Page and shell call from the same device. */
export function shareCallSettings(
  bridge: CallControlSettingsBridge,
  settings: Pick<CallControlSettingsService, 'callDeviceSettings' | 'setDeviceType'>,
): Remover {
  const removers = [
    settings.callDeviceSettings.on((value) => bridge.setCallSettings(forShell(value))),
    bridge.deviceTypeChosen.on((type) => {
      settings.setDeviceType(type).catch((error) => log.reason(`Call from ${type}`, error)());
    }),
  ];
  return () => {
    for (const remove of removers) remove();
  };
}
