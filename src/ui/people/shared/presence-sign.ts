import type { PresenceSign } from '../../widgets/avatar';
import type { PersonPresence, RoutePresence } from '../contract/presence';

/** The one sign that tells most about whether somebody can be reached now: first the phone, then the chat. */
export function presenceSignOf(person: PersonPresence | undefined): PresenceSign | undefined {
  if (!person) return undefined;
  if (person.ringingStatus) return 'ringing';
  const { simplePhoneStatus: phone, chatStatus: chat } = person;
  if (phone === 'Talking' || chat === 'OnThePhone') return 'phone';
  if (phone === 'Dnd' || chat === 'Dnd') return 'dnd';
  if (phone === 'BusyReworking') return 'busy';
  if (chat === 'Away' || (phone === 'Online' && person.phoneStatus?.redirected)) return 'away';
  if (phone === 'Online' || chat === 'Online') return 'online';
  return phone === 'Unknown' && (!chat || chat === 'Unknown') ? undefined : 'offline';
}

export function routeSignOf({ phoneStatus }: RoutePresence): PresenceSign | undefined {
  if (!phoneStatus) return undefined;
  if (phoneStatus.ringing) return 'ringing';
  if (phoneStatus.talking) return 'phone';
  switch (phoneStatus.routeStatus) {
    case 'Online':
      return 'online';
    case 'Dnd':
      return 'dnd';
    case 'Busy':
      return 'phone';
    case 'BusyReworking':
      return 'busy';
    case 'AnsweringMachine':
    case 'Redirected':
    case 'RedirectedExternal':
      return 'away';
    default:
      return 'offline';
  }
}
