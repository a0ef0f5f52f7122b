import { AutomaticCallbackRequest, AutomaticCallbackRequestsResponse } from '#api/messages/callbacks';
import type { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import type { Server } from '../server';
import { turnRound } from './call';

const hour = 3_600_000;
/** People need a moment between two calls. */
const pauseMsecs = 1000;

/** Calls that the server sets up by itself, as soon as the wanted person is free. */
export class Callbacks {
  constructor(private readonly server: Pick<Server, 'company' | 'calls' | 'deskPhones' | 'clock'>) {
    const { company, clock } = server;
    company.onChange.on(({ kind }) => {
      if (kind === 'PersonPhoneStatus' && this.all().length)
        clock.after(pauseMsecs, () => this.callWhoIsFree());
    });
  }

  ask(sourcePersonId: number, targetNumber = ''): boolean {
    const { company, calls, clock } = this.server;
    const targetPersonId = calls.directory.find(targetNumber)?.party.personId;
    if (!targetPersonId) return false;
    const now = clock.now();
    const times = { createTime: new Date(now), expires: new Date(now + hour) };
    const who = { sourcePersonId, targetPersonId, targetNumber };
    const request = AutomaticCallbackRequest.of({ mode: 'OnIdle', ...times, ...who });
    company.put('AutomaticCallbackRequest', request);
    clock.after(pauseMsecs, () => this.callWhoIsFree());
    return true;
  }

  of(personId: number): AutomaticCallbackRequestsResponse {
    return AutomaticCallbackRequestsResponse.of({
      full: true,
      outgoing: this.all().filter(({ sourcePersonId }) => sourcePersonId === personId),
      incoming: this.all().filter(({ targetPersonId }) => targetPersonId === personId),
    });
  }

  private all(): AutomaticCallbackRequest[] {
    return this.server.company.all('AutomaticCallbackRequest') as AutomaticCallbackRequest[];
  }

  private callWhoIsFree(): void {
    const due = this.all().find((one) => this.isFree(one.sourcePersonId) && this.isFree(one.targetPersonId));
    if (!due) return;
    this.server.company.remove('AutomaticCallbackRequest', due.id);
    this.callBoth(due);
  }

  private isFree(personId: number): boolean {
    const status = this.server.company.get('PersonPhoneStatus', personId) as PersonPhoneStatusUpdate;
    return !status.talking && !status.ringing && !status.dnd;
  }

  /** First whoever asked for it, and the other one once there is somebody to talk to. */
  private callBoth({ sourcePersonId, targetPersonId, targetNumber = '' }: AutomaticCallbackRequest): void {
    const { calls, deskPhones } = this.server;
    const { directory } = calls;
    const [source, target] = [directory.partyOf(sourcePersonId), directory.partyOf(targetPersonId)];
    // No phones of these two, who would see a second call, and be busy.
    const first = deskPhones.elsewhere(0, target, { fetches: true });
    const second = deskPhones.elsewhere(0, source, {});
    const legs = () => [first, second].map(({ phone }) => calls.legsOf(0).find((leg) => leg.phone === phone));
    first.dial(source.preferredNumber ?? '', () => {
      const [leg] = legs();
      if (!leg) return;
      turnRound(leg.call, target);
      calls.update(leg.call);
      second.dial(targetNumber, () => {
        stop();
        const [one, two] = legs();
        if (one && two) calls.connect(one, two);
      });
      // One of them doesn't want to talk any more, or not now.
      const stop = calls.onChange.on(() => {
        if (legs().every((one) => one)) return;
        stop();
        for (const phone of [first, second]) phone.hangUp();
      });
    });
  }
}
