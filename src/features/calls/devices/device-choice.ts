import { EqualityHelper } from '#foundation/contract/equality';
import type {
  AvailableCallDeviceSettings,
  CallDeviceType,
  PersistedCallControlSettings,
} from '../contract/call-control-settings';

type Choice = PersistedCallControlSettings;

const { hasText } = EqualityHelper;

/** In the order in which they are tried when the user's choice has become impossible. */
const deviceFields = {
  WebRTC: 'webRtcSelectedSipPhoneId',
  Phone: 'sipPhoneId',
  Mobile: 'bridgeDeviceId',
  SipClient: 'sipClientId',
  External: 'externalNumber',
} as const satisfies Record<CallDeviceType, keyof Choice>;

/** Whether the user can call with it now. */
export function validCallDevice(choice: Choice, available: AvailableCallDeviceSettings): boolean {
  const { type, sipPhoneId = 0 } = choice;
  if (!type || !available.deviceTypes.includes(type)) return false;
  switch (type) {
    case 'WebRTC':
      return canBePhone(choice, available);
    case 'Phone':
      return sipPhoneId <= 0 || isAmong(available.sipPhones, sipPhoneId);
    case 'Mobile':
      return isAmong(available.bridgeDevices, choice.bridgeDeviceId);
    case 'SipClient':
      return isAmong(available.sipClients, choice.sipClientId);
    case 'External':
      return available.externalNumber && hasText(choice.externalNumber?.trim());
  }
}

/** A phone that the user has chosen must be one of those that this client is to be. */
function canBePhone(choice: Choice, { webRtcSipPhones: phones }: AvailableCallDeviceSettings): boolean {
  const { webRtcSelectedSipPhoneId: selected, webRtcRegisteredSipPhoneIds: registered = [] } = choice;
  if (!registered.length) return phones.length > 0;
  if (selected && isAmong(phones, selected)) return registered.includes(selected);
  return registered.some((id) => isAmong(phones, id));
}

const isAmong = (devices: readonly { readonly id: number }[], wanted: number | undefined) =>
  devices.some(({ id }) => id === wanted);

/** What is in force: the user's choice, or what comes closest to it today. */
export function fixCallDeviceType(choice: Choice, available: AvailableCallDeviceSettings): Choice {
  const withFirstDevices: Choice = {
    ...choice,
    bridgeDeviceId: choice.bridgeDeviceId || available.bridgeDevices[0]?.id,
    sipClientId: choice.sipClientId || available.sipClients[0]?.id,
  };
  const types = Object.keys(deviceFields) as CallDeviceType[];
  const candidates = [
    choice,
    { ...choice, webRtcSelectedSipPhoneId: undefined },
    ...types.map((type) => ({ ...withFirstDevices, type })),
  ];
  const found = candidates.find((candidate) => validCallDevice(candidate, available));
  return found ? { ...choice, ...deviceOf(found) } : { ...choice, type: undefined };
}

/** What is stored of a new choice: an impossible device does not take the place of a possible one. */
export function acceptedChoice(
  choice: Choice,
  previous: Choice,
  available: AvailableCallDeviceSettings,
): Choice {
  const withoutPhone = { ...choice, webRtcSelectedSipPhoneId: undefined };
  if (validCallDevice(choice, available)) return choice;
  if (choice.type === 'WebRTC' && validCallDevice(withoutPhone, available)) return withoutPhone;
  // Else a number that the user has deleted would come back.
  const deletesNumber = choice.type === 'External' && !hasText(choice.externalNumber?.trim());
  if (deletesNumber || !validCallDevice(previous, available)) return choice;
  return { ...choice, ...deviceOf(previous) };
}

function deviceOf({ type, ...devices }: Choice): Choice {
  const field = type && deviceFields[type];
  return field ? { type, [field]: devices[field] } : { type };
}
