import { CallParty } from '#api/messages/call-signals';
import { Company, Person } from '#api/messages/contacts';
import { AnsweringMachine } from '#api/messages/devices';
import { GroupRoute, PersonRoute, type Route } from '#api/messages/routes';
import { SoundFile } from '#api/messages/sound-files';
import { JidHelper } from '#foundation/contract/jids';
import { presentIn, teamsOf } from '../company/teams';
import type { EntityStore } from '../entities/store';

export const voiceMail = CallParty.of({ preferredDisplayName: 'Anrufbeantworter', internal: true });
/** Nobody dials it; a call that is open gets there by it. */
export const voiceMailNumber = 'voicemail';

const emergencyNumbers = ['110', '112'];

/** Where a dialled number leads. */
export interface Target {
  readonly party: CallParty;
  /** Whose phones ring; nobody's when the number is outside. */
  readonly personIds: readonly number[];
  /** Its callers may find nobody; in a queue they wait until somebody is free. */
  readonly team?: GroupRoute['routeType'];
}

/** Numbers and the people behind them, as the company has them at the moment. */
export class Directory {
  /** How the room is called whose people meet under this number. */
  roomOf: (number: string) => string | undefined = () => undefined;

  constructor(private readonly company: EntityStore) {}

  find(number: string): Target | undefined {
    if (number === voiceMailNumber) return { party: voiceMail, personIds: [] };
    const [, kind, id] = /^(listen|record|MediaFile)(\d+)$/.exec(number) ?? [];
    if (kind) return this.findRecording(kind === 'MediaFile' ? 'SoundFile' : 'Device', Number(id), number);
    if (JidHelper.isRoomConferenceNumber(number))
      return {
        party: CallParty.of({ preferredNumber: number, preferredDisplayName: this.roomOf(number) }),
        personIds: [],
      };
    const wanted = normalize(number);
    const route = this.routes().find(({ internalNumber, destinations = [] }) =>
      [internalNumber, ...destinations].some((own) => own && normalize(own) === wanted),
    );
    if (route instanceof PersonRoute)
      return { party: this.partyOf(route.personId), personIds: [route.personId] };
    if (route instanceof GroupRoute) {
      const personIds = teamsOf(route, this.company).flatMap((team) => presentIn(team, this.company));
      return { party: partyOfRoute(route), personIds, team: route.routeType ?? 'Group' };
    }
    return wanted.length > 5 || emergencyNumbers.includes(wanted)
      ? { party: this.outsideParty(number, wanted), personIds: [] }
      : undefined;
  }

  partyOf(personId: number): CallParty {
    const route = this.routes().find((one) => one instanceof PersonRoute && one.personId === personId);
    return route
      ? CallParty.of({ ...partyOfRoute(route), personId })
      : CallParty.of({ personId, internal: true });
  }

  /** The line of this party hides its number, or whoever passes them on doesn't know it either. */
  isAnonymous({ anonymous, preferredDatabaseRouteId }: CallParty): boolean {
    return anonymous || !!this.routes().find(({ id }) => id === preferredDatabaseRouteId)?.privateIdentity;
  }

  numberOf({ personId, routeId }: { readonly personId?: number; readonly routeId?: number }) {
    return this.routes().find(
      (route) =>
        route.id === routeId || (!!personId && route instanceof PersonRoute && route.personId === personId),
    )?.internalNumber;
  }

  /** An announcement, or a voice box. */
  private findRecording(
    kind: 'SoundFile' | 'Device',
    id: number,
    preferredNumber: string,
  ): Target | undefined {
    const found = this.company.get(kind, id);
    if (!(found instanceof SoundFile || found instanceof AnsweringMachine)) return undefined;
    const preferredDeviceId = kind === 'Device' ? id : 0;
    const party = { preferredNumber, preferredDisplayName: found.name, preferredDeviceId, internal: true };
    return { party: CallParty.of(party), personIds: [] };
  }

  private routes(): Route[] {
    return this.company.all('Route') as Route[];
  }

  /** Customers are known by their numbers. */
  private outsideParty(preferredNumber: string, wanted: string): CallParty {
    const contact = this.company.all('Contact').find((one) => {
      const address =
        one instanceof Person ? one.personAddress : one instanceof Company ? one.billingAddress : undefined;
      return [address?.phone1, address?.mobile1].some((own) => own && normalize(own) === wanted);
    });
    if (contact instanceof Person) {
      const preferredDisplayName = `${contact.firstName} ${contact.lastName}`;
      return CallParty.of({
        preferredNumber,
        preferredDisplayName,
        personId: contact.id,
        companyId: contact.companyId,
      });
    }
    const preferredDisplayName = contact instanceof Company ? contact.name : undefined;
    return CallParty.of({
      preferredNumber,
      preferredDisplayName,
      companyId: contact instanceof Company ? contact.id : 0,
    });
  }
}

const partyOfRoute = ({ id, name, internalNumber, companyId }: Route) =>
  CallParty.of({
    preferredNumber: internalNumber,
    preferredDisplayName: name,
    preferredDatabaseRouteId: id,
    internalNumber,
    companyId,
    internal: true,
  });

/** The same number however it is written, as in "+49 (0)40 99988-2". */
export const normalize = (number: string) =>
  number
    .replace('(0)', '')
    .replace(/[^\d+]/g, '')
    .replace(/^(\+|00)49/, '0');
