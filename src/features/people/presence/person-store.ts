import { EqualityHelper } from '#foundation/contract/equality';
import { JidHelper } from '#foundation/contract/jids';
import { PersonPresence } from '../contract/presence';

export type PersonKey = number | string;

/** By id and by chat address, whichever of them there are. */
export const keysOf = (jid = '', personId = 0): PersonKey[] => [
  ...(jid.trim() ? [JidHelper.getBareJidLowerCase(jid.trim())] : []),
  ...(personId > 0 ? [personId] : []),
];

/** Everybody's presence, found by chat address and by person id. */
export class PersonStore {
  private readonly persons = new Map<PersonKey, PersonPresence>();

  get(jid = '', personId = 0): PersonPresence | undefined {
    return (
      // Most addresses stand as they are; the others take time, with thousands of people.
      this.persons.get(jid) ??
      this.persons.get(JidHelper.getBareJidLowerCase(jid.trim())) ??
      this.persons.get(personId)
    );
  }

  /** Answers the person if anything is new; `create` fills in what is known of somebody who was not here before. */
  change(
    jid: string | undefined,
    personId: number | undefined,
    change: (person: PersonPresence) => PersonPresence,
    create: (person: PersonPresence) => PersonPresence = (person) => person,
  ): PersonPresence | undefined {
    const keys = keysOf(jid, personId);
    if (!keys.length) return undefined;
    const known = this.get(jid, personId);
    const before = known ?? create(new PersonPresence(jid, personId));
    const now = change(withKeys(before, jid, personId));
    if (known && EqualityHelper.equals(known, now)) return undefined;
    for (const key of keysOf(known?.jid, known?.personId)) this.persons.delete(key);
    for (const key of keysOf(now.jid, now.personId)) this.persons.set(key, now);
    return now;
  }

  all(): PersonPresence[] {
    return [...new Set(this.persons.values())];
  }
}

function withKeys(person: PersonPresence, jid: string | undefined, personId = 0): PersonPresence {
  const newJid = jid?.trim() ? JidHelper.getBareJid(jid.trim()) : person.jid;
  const newId = personId > 0 ? personId : person.personId;
  return newJid === person.jid && newId === person.personId ? person : person.withJidPersonId(newJid, newId);
}
