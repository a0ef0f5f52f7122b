/*
 * Keeps the status of a person, of their line and of their phones in step. A change is merged into
 * the person's stored status, and the other two are derived from the merged result rather than
 * from the change alone. The opening state of the day takes the same path as every later change
 * made through setPhoneState.
 */
import { SipPhone } from '#api/messages/devices';
import {
  DevicePhoneStatusDetails,
  DevicePhoneStatusUpdate,
  PersonPhoneStatusUpdate,
  RoutePhoneStatusUpdate,
} from '#api/messages/phone-status';
import type { PersonRoute } from '#api/messages/routes';
import type { EntityStore } from '../entities/store';
import { appPhoneId, phoneId, routeId } from './ids';
import { type PersonData, people } from './people';

/** What a person's phones tell everybody else. */
export type PhoneState = Parameters<typeof PersonPhoneStatusUpdate.of<PersonPhoneStatusUpdate>>[0];

/** How the day begins; whoever is not named is simply there. */
const atStart: Readonly<Record<string, PhoneState>> = {
  Jonas: { message: 'Bis 16 Uhr im Büro' },
  Katharina: { redirected: true, redirectedToNumber: '+49 171 39200 8' },
  David: { message: 'Homeoffice' },
  Paul: { dnd: true, message: 'Angebotskalkulation, bitte nicht stören' },
  Sofia: { online: false, message: 'Urlaub bis 12. Januar' },
  // One customer after the other.
  Clara: { busyWhileTalking: true },
  Miriam: { busyWhileTalking: true },
  Emil: { busyWhileTalking: true },
};

/**
 * The named state is spread last and wins, so Sofia's online: false replaces the default. For
 * anybody not named, spreading undefined adds nothing.
 */
export const stateAtStart = ({ first }: PersonData): PhoneState => ({ online: true, ...atStart[first] });

export function startPhones(company: EntityStore, now: number): void {
  for (const person of people) setPhoneState(company, person, stateAtStart(person), now);
}

/** Whoever came later has whatever an administrator has given them. */
function phonesOf(company: EntityStore, person: Pick<PersonData, 'id'>) {
  // For listed people the ids can be computed; for others the store is searched by personId, and
  // line, desk or app may come out undefined.
  if (people.some(({ id }) => id === person.id))
    return { line: routeId(person), desk: phoneId(person), app: appPhoneId(person) };
  const own = <T extends { readonly personId: number }>(kind: string) =>
    (company.all(kind) as unknown as T[]).filter(({ personId }) => personId === person.id);
  // Mobile phones and answering machines are stored as 'Device' too. Without this filter one of
  // them could be taken for the desk phone, as the search below only asks that appDevice is not
  // set.
  const phones = own<SipPhone>('Device').filter((device) => device instanceof SipPhone);
  return {
    line: own<PersonRoute>('Route')[0]?.id,
    desk: phones.find(({ appDevice }) => !appDevice)?.id,
    app: phones.find(({ appDevice }) => appDevice)?.id,
  };
}

/** Changes what is given and leaves the rest; the person's line and desk phone follow. */
export function setPhoneState(
  company: EntityStore,
  person: Pick<PersonData, 'id'>,
  state: PhoneState,
  timestamp: number,
): void {
  const before = company.get('PersonPhoneStatus', person.id) as PersonPhoneStatusUpdate | undefined;
  // Later spreads win: old values, then the change, then id and timestamp, which a caller
  // therefore cannot override. To end a state such as dnd, it must be given as false, since
  // leaving it out keeps it.
  const now = PersonPhoneStatusUpdate.of({ ...before, ...state, id: person.id, timestamp });
  company.put('PersonPhoneStatus', now);

  const { message, redirectedToNumber, talking, ringing, online, dnd, redirected, busyUntil } = now;
  const { ringingIncomingCall, callParticipant } = now;
  // The order is the precedence. Paul with dnd set shows 'Dnd' even while he is talking, and
  // busyUntil only counts once the talk is over.
  const routeStatus = !online
    ? 'Offline'
    : dnd
      ? 'Dnd'
      : redirected
        ? 'Redirected'
        : talking
          ? 'Busy'
          : busyUntil
            ? 'BusyReworking'
            : 'Online';
  const phones = phonesOf(company, person);
  const line = {
    id: phones.line,
    timestamp,
    message,
    redirectedToNumber,
    talking,
    ringing,
    ringingIncomingCall,
    callParticipant,
    busyUntil,
    routeStatus,
  } as const;
  if (line.id) company.put('RoutePhoneStatus', RoutePhoneStatusUpdate.of(line));
  const status = online ? 'Online' : 'Offline';
  const registrations = [
    [phones.desk, `Tischtelefon, 192.168.1.${person.id}`],
    [phones.app, 'Linnet'],
  ] as const;
  for (const [id, userAgent] of registrations) {
    // Somebody may lack one of the two phones; then there is no status to store for it.
    if (!id) continue;
    const detail = { connectionStatus: status, userAgent, expires: timestamp + 3_600_000 } as const;
    // Offline phones keep a status but have no registration; online ones have one that expires an
    // hour after the timestamp.
    const details = online ? [DevicePhoneStatusDetails.of(detail)] : [];
    company.put('DevicePhoneStatus', DevicePhoneStatusUpdate.of({ id, timestamp, status, details }));
  }
}
