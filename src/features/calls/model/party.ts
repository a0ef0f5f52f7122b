import type { CallParticipant, CallParty, Data, ParticipantStatus } from '#api/contract/messages';
import { EqualityHelper } from '#foundation/contract/equality';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { ActivePersonIds } from '#ui/frame/contract/active-person-ids';
import type { ParticipantDisplay } from '../contract/call-model';
import { compareFields, ignored, sameInstance } from './comparison';

const { hasText, isValidNumberId } = EqualityHelper;

/** Whose calls these are. */
export interface Viewer {
  readonly personId: number;
  readonly groupIds: ReadonlySet<number>;
}

/** Who a number belongs to, by the address books of this device. */
export interface NumberOwner {
  readonly displayName: string;
  readonly imageUrl?: string;
  readonly entry: NonNullable<ParticipantDisplay['addressbookEntry']>;
  readonly addressbookName?: string;
}

/** Answers at once from what is known; `onLoaded` tells that more is known now. */
export type FindNumberOwner = (number: string, onLoaded: () => void) => NumberOwner | undefined;

type PartyFields = Partial<
  Omit<ParticipantDisplay, 'displayPersonId' | 'displayDeviceId' | 'displayCompanyId'>
>;

export function createParty(fields: PartyFields): ParticipantDisplay {
  const { pvxParticipant: participant, webRtcParticipant: webRtc } = fields;
  const { deviceIds = [], personIds = [], companyId = 0 } = fields;
  // Whose number nobody is to see has no face either, though the server may tell who it is.
  const isHidden = !!fields.anonymous && !fields.me;
  // Whoever was talked to before may still be listed, though somebody from outside has taken their place.
  const haveLeft =
    participant?.external && participant.status === 'Open' && !participant.activePersonIds?.length;
  return {
    me: false,
    caller: false,
    openEndPointIds: [],
    anonymous: false,
    internal: false,
    vip: false,
    showRoute: false,
    showDevice: false,
    showPerson: false,
    showCompany: false,
    ...fields,
    deviceIds,
    personIds,
    companyId,
    displayPersonId: isHidden
      ? undefined
      : ([participant?.displayPersonId, only(participant?.activePersonIds), webRtc?.personId].find(
          isValidNumberId,
        ) ?? (haveLeft ? undefined : only(personIds))),
    displayDeviceId: participant?.activeDeviceIds?.[0] ?? deviceIds.at(-1),
    displayCompanyId: [participant?.displayCompanyId, webRtc?.companyId].find(isValidNumberId) ?? companyId,
  };
}

const only = <T>(list: readonly T[] | undefined) => (list?.length === 1 ? list[0] : undefined);

/** A call that went from hand to hand names the last few. */
const longestDiversion = 3;

export function fromParticipant(
  participant: Data<CallParticipant>,
  viewer: Viewer,
  webRtcParticipant?: Data<CallParty>,
  depth = 0,
): ParticipantDisplay {
  const { status, initialCallee: first, companyIds, displayPersonId, displayCompanyId } = participant;
  const diverted = first && depth < longestDiversion && first.routeId !== participant.routeId;
  return createParty({
    me:
      status !== 'FakeDialoutSource' && ActivePersonIds.isMine(participant, viewer.personId, viewer.groupIds),
    caller: participant.caller,
    status,
    callId: participant.callId,
    openEndPointIds: participant.openEndPointIds ?? [],

    displayName: shownName(participant.displayName) || undefined,
    imageUrl: webRtcParticipant?.imageUrl,
    externalNumber: participant.externalNumber,
    internalNumber: participant.internalNumber,
    anonymous: participant.anonymous,
    internal: !participant.external,

    routeId: participant.routeId,
    routeInfo: participant.displayInfo,
    showRoute: participant.routeVisible,
    deviceIds: participant.deviceIds,
    showDevice: participant.showDevice,
    personIds: participant.personIds?.filter(EqualityHelper.isDefined),
    showPerson: participant.showPerson || displayPersonId > 0,
    companyId: companyIds?.[0] ?? 0,
    showCompany: displayCompanyId > 0,

    pvxParticipant: participant,
    webRtcParticipant,
    initialCallee: diverted ? fromParticipant(first, viewer, webRtcParticipant, depth + 1) : undefined,
  });
}

export function fromParty(
  party: Data<CallParty>,
  own: { me: boolean; caller: boolean; callId: string; status: ParticipantStatus },
): ParticipantDisplay {
  const { preferredDatabaseRouteId: routeId } = party;
  const displayName = shownName(party.preferredDisplayName) || undefined;
  const { preferredDeviceId, personId, companyId } = party;
  return createParty({
    ...own,
    displayName,
    imageUrl: party.imageUrl,
    externalNumber: PhonenumberHelper.getAccount(party.preferredNumber),
    internalNumber: PhonenumberHelper.getAccount(party.internalNumber),
    anonymous: party.anonymous,
    internal: party.internal,

    routeId,
    routeInfo: party.routeInfo,
    showRoute: routeId > 0,
    deviceIds: [preferredDeviceId].filter(isValidNumberId),
    showDevice: preferredDeviceId > 0,
    personIds: [personId].filter(isValidNumberId),
    showPerson: !hasText(displayName) && personId > 0,
    companyId,
    showCompany: !hasText(displayName) && companyId > 0,

    webRtcParticipant: party,
  });
}

/** Gives a name to somebody outside whom the server does not know. */
export function localResolve(
  party: ParticipantDisplay | undefined,
  find: FindNumberOwner | undefined,
  onLoaded: () => void,
): ParticipantDisplay | undefined {
  if (!party || !find || !isUnknownOutside(party)) return party;
  const owner = find(party.externalNumber!, onLoaded);
  if (!owner) return party;
  const { displayName, entry: addressbookEntry, addressbookName } = owner;
  const imageUrl = party.imageUrl || owner.imageUrl;
  return { ...party, displayName, imageUrl, addressbookEntry, addressbookName };
}

function isUnknownOutside(party: ParticipantDisplay): boolean {
  const { me, internal, anonymous, externalNumber, internalNumber, showRoute, routeId } = party;
  if (me || internal || anonymous || !hasText(externalNumber) || hasText(internalNumber)) return false;
  if ((showRoute && isValidNumberId(routeId)) || JidHelper.isRoomConferenceNumber(externalNumber))
    return false;
  return ![party.displayPersonId, party.displayCompanyId].some(isValidNumberId) && !party.addressbookEntry;
}

/** By instance, as two calls can have been diverted by the same person. */
export const partyComparison = compareFields<ParticipantDisplay>({
  addressbookName: ignored,
  initialCallee: sameInstance,
});

/** Whether the user takes part at this moment, and not just could have. */
export const isMyActive = ({ pvxParticipant }: ParticipantDisplay, viewer: Viewer) =>
  !!pvxParticipant && ActivePersonIds.isMineActive(pvxParticipant, viewer.personId, viewer.groupIds);
