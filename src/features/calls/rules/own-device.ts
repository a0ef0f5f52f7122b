import type { ActiveCall, Data } from '#api/contract/messages';
import type {
  AvailableCallDeviceSettings,
  CallDeviceSettings,
  CallDeviceType,
} from '../contract/call-control-settings';

/** From what the user phones, as far as it decides what can be done with a call. */
export interface OwnDevice {
  readonly type: CallDeviceType;
  readonly activeRouteId?: number;
  /** Where the user's calls ring or begin. */
  readonly deviceIds: readonly number[];
  /** Takes a call as soon as it is sent there, so that the user need not touch it. */
  readonly answersByItself: boolean;
}

export interface AutoAnswer {
  /** What the administrator has decided, if anything. */
  readonly prescribed?: boolean;
  /** The shells of phones ask for every call. */
  readonly phoneShell?: boolean;
}

export function isAutoAnswerAllowed(
  settings: Pick<CallDeviceSettings, 'autoAnswerAllowed'>,
  { prescribed, phoneShell }: AutoAnswer,
): boolean {
  return !phoneShell && (prescribed ?? settings.autoAnswerAllowed);
}

export function ownDevice(
  settings: CallDeviceSettings | undefined,
  dialoutDeviceIds: readonly number[],
  autoAnswer: AutoAnswer,
): OwnDevice {
  const { type = 'WebRTC', activeRouteId } = settings ?? {};
  const chosen: Record<CallDeviceType, number | undefined> = {
    Phone: settings?.sipPhone?.id,
    Mobile: settings?.bridgeDevice?.id,
    SipClient: settings?.sipClient?.id,
    WebRTC: settings?.webRtcSelectedPhone?.id,
    External: undefined,
  };
  const id = chosen[type];
  const answersByItself =
    type === 'Phone' ? !!id : type === 'WebRTC' && !!settings && isAutoAnswerAllowed(settings, autoAnswer);
  return { type, activeRouteId, deviceIds: id ? [id] : dialoutDeviceIds, answersByItself };
}

/** On what the user talks, when it isn't this client. */
export function getCurrentOpenDevice(
  { personalCallDirection, myEndpointOpen, myEndpointDeviceId }: Data<ActiveCall>,
  available: AvailableCallDeviceSettings | undefined,
): CallDeviceType | undefined {
  if (!personalCallDirection || !myEndpointOpen || !available) return undefined;
  const isAmong = (devices: readonly { readonly id: number }[]) =>
    devices.some(({ id }) => id === myEndpointDeviceId);
  if (isAmong(available.bridgeDevices)) return 'Mobile';
  if (isAmong(available.sipPhones)) return 'Phone';
  return isAmong(available.sipClients) ? 'SipClient' : undefined;
}
