import type { CallParty } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { phoneId } from '../company/ids';
import { people } from '../company/people';
import { voiceMail } from './directory';
import type { CallEngine } from './engine';
import type { Phone } from './phones';
import { QuietPhone } from './quiet-phone';

/** Long enough to see that it rings there. */
const outsideAnswersAfter = 4000;

/** All phones that are no clients: on desks, in pockets, and with the customers. */
export class DeskPhones {
  private readonly phones = new Map<string, QuietPhone>();
  private count = 0;

  constructor(
    private readonly calls: CallEngine,
    private readonly clock: Clock,
  ) {
    for (const person of people) this.of(person.id, phoneId(person));
    calls.callOutside = (party) => this.outside(party, party === voiceMail ? 0 : undefined).phone;
  }

  /** The person's device, which is made known when it is first needed. */
  of(personId: number, deviceId: number): QuietPhone {
    const loginId = `device-${deviceId}`;
    const party = this.calls.directory.partyOf(personId);
    const phone =
      this.phones.get(loginId) ??
      new QuietPhone(this.calls, this.clock, {
        loginId,
        personId,
        party,
        deviceIds: [deviceId],
        standsIn: true,
      });
    this.phones.set(loginId, phone);
    return phone;
  }

  /** On behalf of a person, but from no device of the company. */
  elsewhere(
    personId: number,
    party = this.calls.directory.partyOf(personId),
    scout?: Phone['scout'],
  ): QuietPhone {
    const who = { loginId: this.newId(), personId, party, deviceIds: [], scout };
    return new QuietPhone(this.calls, this.clock, who);
  }

  outside(party: CallParty, answersAfter = outsideAnswersAfter): QuietPhone {
    const who = { loginId: this.newId(), personId: 0, party, deviceIds: [] };
    return new QuietPhone(this.calls, this.clock, who, { answersAfter });
  }

  private newId(): string {
    return `elsewhere-${++this.count}`;
  }
}
