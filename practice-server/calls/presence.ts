import type { PersonPhoneStatusUpdate } from '../../src/api/messages/phone-status';
import { people } from '../company/people';
import { setPhoneState } from '../company/phone-states';
import type { EntityStore } from '../entities/store';
import type { Call } from './call';
import type { CallEngine } from './engine';

export const isDnd = (company: EntityStore, personId: number) =>
  (company.get('PersonPhoneStatus', personId) as PersonPhoneStatusUpdate | undefined)?.dnd === true;

/** Colleagues see who rings and who talks. */
export function showCall(company: EntityStore, calls: CallEngine, call: Call, now: number): void {
  const concerned = new Set(call.legs.map(({ phone }) => phone.personId));
  for (const person of people.filter(({ id }) => concerned.has(id))) {
    const states = calls.legsOf(person.id).map(({ state }) => state);
    const talking = states.includes('open');
    const ringing = states.includes('ringing');
    const before = company.get('PersonPhoneStatus', person.id) as PersonPhoneStatusUpdate;
    if (before.talking === talking && before.ringing === ringing) continue;
    setPhoneState(company, person, { talking, ringing, talkingSince: talking ? now : 0 }, now);
  }
}
