import { EndPointClosedReason } from '#api/messages/call-signals';
import { phoneId } from '../company/ids';
import { people } from '../company/people';
import type { Server } from '../server';

interface User {
  readonly user: string;
}

/** What tests can bring about on the phones. */
export interface CallCommands {
  /** Somebody calls: a colleague from the desk phone, or anybody else by number. */
  call(options: {
    readonly from: string;
    readonly to: string;
    /** The client may answer by itself after so long. */
    readonly autoAnswerSeconds?: number;
  }): { readonly callId?: string };
  /** A desk phone that is plugged in rings beside the user's clients, not only in place of them. */
  useDeskPhone(options: User & { readonly action: 'plugIn' | 'unplug' | 'answer' | 'hangUp' }): void;
  /** Sends somebody without an account a link that leads to a call with the user, or into the conference of a room. */
  inviteGuest(options: { readonly to: string }): { readonly path: string };
  /** From now on customers call the team's line, and its people answer. */
  openCallCenter(options: { readonly secondsBetweenCalls: number }): void;
  /** Leaves the two that the user talks to alone with each other. */
  connectCalls(options: User): void;
  /** Ends what the user's phones do, as if the other side or the network had. */
  endCalls(options: User & { readonly reason: EndPointClosedReason }): void;
  /** So many of the next signals are answered without success. */
  refuseSignals(options: { readonly count: number }): void;
  /** What phones in the browser may do; everything again when nothing is given. */
  limitPhones(options: {
    readonly supported?: boolean;
    readonly video?: boolean;
    readonly screen?: boolean;
  }): void;
}

export function createCallCommands({
  calls,
  callCenter,
  deskPhones,
  faults,
  invitations,
}: Server): CallCommands {
  const find = (name: string) => people.find(({ first }) => first.toLowerCase() === name);
  const personOf = ({ user }: User) => {
    const person = find(user);
    if (!person) throw new Error(`Nobody is called ${user}`);
    return person;
  };

  return {
    call({ from, to, autoAnswerSeconds }) {
      const caller = find(from);
      const party = calls.directory.find(from)?.party;
      if (!caller && !party) throw new Error(`Nobody can call from ${from}`);
      const phone = caller ? deskPhones.of(caller.id, phoneId(caller)) : deskPhones.outside(party!);
      return { callId: phone.dial(find(to)?.extension ?? to, undefined, autoAnswerSeconds) };
    },
    useDeskPhone({ user, action }) {
      const person = personOf({ user });
      const phone = deskPhones.of(person.id, phoneId(person));
      if (action === 'answer') phone.answer();
      else if (action === 'hangUp') phone.hangUp();
      else phone.phone.standsIn = action === 'unplug';
    },
    inviteGuest: ({ to }) => ({ path: invitations.create(find(to)?.extension ?? to) }),
    openCallCenter({ secondsBetweenCalls }) {
      callCenter.open(secondsBetweenCalls);
    },
    connectCalls({ user }) {
      // Those of clients that have just gone are still kept for them.
      const [first, second] = calls.legsOf(personOf({ user }).id).slice(-2);
      if (first && second) calls.connect(first, second);
    },
    endCalls({ user, reason }) {
      if (!(reason in EndPointClosedReason)) throw new Error(`No call ends with "${reason}".`);
      for (const leg of calls.legsOf(personOf({ user }).id)) calls.terminate(leg, reason);
    },
    refuseSignals({ count }) {
      faults.signalsToRefuse = count;
    },
    limitPhones({ supported = true, video = true, screen = true }) {
      faults.phones = { supported, video, screen };
    },
  };
}
