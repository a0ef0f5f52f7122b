import type { Data } from '#api/contract/messages';
import type { RouteDeviceStatus } from '#api/messages/phone-status';
import type { PresenceSign } from '#ui/widgets/avatar';
import type { PersonPresence, RoutePresence } from '../contract/presence';

/** The one sign answers "May I call now?"; what it leaves open of the chat is said in words beside it. */
export function presenceSignOf(person: PersonPresence | undefined): PresenceSign | undefined {
  if (!person) return undefined;
  if (person.ringingStatus) return 'ringing';
  const { simplePhoneStatus: phone, chatStatus: chat } = person;
  if (phone === 'Talking' || chat === 'OnThePhone') return 'phone';
  if (phone === 'Dnd') return 'dnd';
  if (phone === 'BusyReworking') return 'busy';
  if (chat === 'Away') return 'away';
  const isInChat = chat === 'Online' || chat === 'Dnd';
  if (person.phoneStatus?.redirected && (phone === 'Online' || isInChat)) return 'redirected';
  if (phone === 'Online') return 'online';
  if (chat === 'Dnd') return 'dnd';
  if (chat === 'Online') return phone === 'Offline' ? 'chat' : 'online';
  return phone === 'Unknown' && (!chat || chat === 'Unknown') ? undefined : 'offline';
}

/** Of the telephone alone, whatever the person does in the chat. */
export function phoneSignOf({ ringingStatus, simplePhoneStatus }: PersonPresence): PresenceSign {
  const signs = { Online: 'online', Dnd: 'dnd', Talking: 'phone', BusyReworking: 'busy' } as const;
  if (ringingStatus) return 'ringing';
  return simplePhoneStatus in signs ? signs[simplePhoneStatus as keyof typeof signs] : 'offline';
}

export function routeSignOf({ phoneStatus }: RoutePresence): PresenceSign | undefined {
  if (!phoneStatus) return undefined;
  if (phoneStatus.ringing || phoneStatus.ringingIncomingCall) return 'ringing';
  if (phoneStatus.talking) return 'phone';
  switch (phoneStatus.routeStatus) {
    case 'Online':
      return 'online';
    case 'Dnd':
      return 'dnd';
    case 'Busy':
      return 'phone';
    case 'BusyReworking':
    case 'AnsweringMachine':
      return 'busy';
    case 'Redirected':
    case 'RedirectedExternal':
      return 'redirected';
    default:
      return 'offline';
  }
}

/** Of one phone on a line that several people share. */
export function deviceSignOf({ talking, ringing, deviceStatus }: Data<RouteDeviceStatus>): PresenceSign {
  if (ringing) return 'ringing';
  if (talking || deviceStatus === 'Busy') return 'phone';
  if (deviceStatus === 'Dnd') return 'dnd';
  return deviceStatus && deviceStatus !== 'Offline' ? 'online' : 'offline';
}
