import type { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { EqualityHelper } from '#foundation/contract/equality';
import { type PhoneState, setPhoneState } from '../company/phone-states';
import type { EntityStore } from '../entities/store';
import type { Call, Leg } from './call';
import type { CallEngine } from './engine';
import { describeSide } from './records';

/** Why a person's phones don't ring, if they don't. */
export function refusalOf(company: EntityStore, personId: number | undefined): 'DND' | 'Busy' | undefined {
  const phones = company.get('PersonPhoneStatus', personId) as PersonPhoneStatusUpdate | undefined;
  if (phones?.dnd) return 'DND';
  return phones?.busyUntil || (phones?.busyWhileTalking && phones.talking) ? 'Busy' : undefined;
}

/** Somebody takes calls again, or those of another team. */
export function whenFree(company: EntityStore, tell: () => void): void {
  const refusing = new Set<number>();
  company.onChange.on(({ kind, id }) => {
    const personId = Number(id);
    if (kind === 'Team') tell();
    else if (kind !== 'PersonPhoneStatus') return;
    else if (refusalOf(company, personId)) refusing.add(personId);
    else if (refusing.delete(personId)) tell();
  });
}

/** Colleagues see who rings and who talks, and with whom. */
export function showCall(company: EntityStore, calls: CallEngine, call: Call, now: number): void {
  const concerned = new Set(call.legs.map(({ phone }) => phone.personId));
  for (const id of concerned) {
    // Whoever passes somebody on doesn't talk to the one who gets them.
    const own = calls.legsOf(id).filter(({ phone }) => !phone.scout);
    const state = describeLegs(own, now);
    const before = company.get('PersonPhoneStatus', id) as PersonPhoneStatusUpdate | undefined;
    // Also the other party of a call can change.
    if (!before) continue;
    if (
      before.talking !== state.talking ||
      before.ringing !== state.ringing ||
      !EqualityHelper.equals(before.callParticipant, state.callParticipant)
    )
      setPhoneState(company, { id }, state, now);
  }
}

function describeLegs(legs: readonly Leg[], now: number): PhoneState {
  const find = (wanted: Leg['state']) => legs.find(({ state }) => state === wanted);
  const [ringing, dialling] = [find('ringing'), find('dialling')];
  const open = legs.find(({ state, holding }) => state === 'open' && !holding) ?? find('open');
  const leg = ringing ?? open ?? dialling;
  const other = leg && describeSide(leg.call, leg.side === 'caller' ? 'called' : 'caller');
  // In a conference, the other one may have left; those who remain in a room still have that.
  const hasLeft = leg === open && other?.status === 'Closed' && !other.conferenceDevice;
  return {
    talking: !!open,
    talkingSince: open ? (open.call.openTime ?? now) : 0,
    ringing: !!ringing || !!dialling,
    ringingIncomingCall: !!ringing,
    ringingIncomingSince: ringing?.call.startTime ?? 0,
    pickupAllowed: !!ringing,
    pickupCallId: ringing?.call.id,
    callParticipant: hasLeft ? undefined : other,
  };
}
