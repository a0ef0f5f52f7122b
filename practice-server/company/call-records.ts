import { CallJournal, CallSource, CallTargetDevice, CallTargetRoute } from '#api/messages/active-calls';
import { VoipCall } from '#api/messages/voip-calls';
import type { EntityStore } from '../entities/store';
import { companyId, phoneId, routeId } from './ids';
import { type PersonData, people } from './people';

interface Call {
  /** Somebody of the company, or a number outside. */
  readonly from: string;
  /** Whose phones rang, one after the other; the last one answered, unless it was in vain. */
  readonly to: readonly string[];
  readonly minutesAgo: number;
  readonly ringing: number;
  readonly talking: number;
  readonly project?: string;
}

const calls: readonly Call[] = [
  { from: '+49 231 55010', to: ['Clara', 'Miriam'], minutesAgo: 61, ringing: 14, talking: 95 },
  { from: '+49 30 5550177', to: ['Anna'], minutesAgo: 84, ringing: 25, talking: 0 },
  { from: '+49 221 5550140', to: ['Jonas', 'Paul'], minutesAgo: 130, ringing: 9, talking: 412 },
  { from: '+49 40 5550121', to: ['Nele'], minutesAgo: 205, ringing: 4, talking: 38 },
  { from: 'Lena', to: ['Paul'], minutesAgo: 232, ringing: 7, talking: 164, project: 'P-2040' },
  { from: '+49 89 5550199', to: ['Ruth'], minutesAgo: 260, ringing: 6, talking: 733 },
];

/** The calls that the server has recorded, with everybody whose phone rang. */
export function addCallRecords(store: EntityStore, now: number): void {
  for (const [index, { from, to, minutesAgo, ringing, talking, project }] of calls.entries()) {
    const at = (seconds: number) => new Date(now - minutesAgo * 60_000 + seconds * 1000);
    const called = to.flatMap((name) => people.find(({ first }) => first === name) ?? []);
    const step = ringing / called.length;
    const targetOf = (person: PersonData, place: number) => {
      const isAnswered = talking > 0 && place === called.length - 1;
      const times = {
        starttime: at(place * step),
        acktime: isAnswered ? at(ringing) : undefined,
        endtime: isAnswered ? at(ringing + talking) : at((place + 1) * step),
      };
      return CallTargetRoute.of({
        ...times,
        index: place,
        redirectReason: place ? 'Timeout' : 'None',
        internalRingDuration: Math.round(step),
        dialedNumber: person.extension,
        routeId: routeId(person),
        personId: person.id,
        companyId,
        resolvedName: `${person.first} ${person.last}`,
        targetDevices: [
          CallTargetDevice.of({
            ...times,
            deviceId: phoneId(person),
            status: isAnswered ? 'Active' : 'Rang',
            displayName: `Tischtelefon ${person.first} ${person.last}`,
          }),
        ],
      });
    };
    const id = 1091 + index;
    const caller = people.find(({ first }) => first === from);
    store.put(
      'VoipCall',
      VoipCall.of({
        id,
        incoming: !caller,
        remoteNumberBeautified: caller?.extension ?? from,
        callSource: caller && sourceOf(caller),
        dialedNumber: called[0]?.extension,
        starttime: at(0),
        ack: talking ? at(ringing) : undefined,
        endtime: at(ringing + talking),
        duration: ringing + talking,
        internalRingDuration: ringing,
        internalTalkingDuration: talking,
        missed: !talking,
        callClosedReason: talking ? 'Ended' : 'Canceled',
        targets: called.map(targetOf),
      }),
    );
    if (project) store.put('CallJournal', CallJournal.of({ voipCallId: id, projectCode: project }));
  }
}

const sourceOf = (person: PersonData) =>
  CallSource.of({
    personId: person.id,
    companyId,
    routeId: routeId(person),
    deviceId: phoneId(person),
    preferredDisplay: `${person.first} ${person.last}`,
  });
