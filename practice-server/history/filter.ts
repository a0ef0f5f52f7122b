/*
 * Builds from a request for the history and its viewer one test that tells whether a call belongs
 * into the list. `createFilter` collects small tests, of which each looks at one wish of the
 * request, and a call has to pass all of them. The first is no wish but the limit of what the
 * viewer may see, so no filter can widen it. Nearly all tests read the participants through
 * `sides`, which chooses the caller, the targets or both, and rely on the last target being the
 * one where the call ended up.
 */
import type { CallParticipant } from '#api/messages/active-calls';
import type { CallHistoryListRequest, HistoryCall } from '#api/messages/call-history';
import type { EntityId } from '#api/messages/envelope';
import { fold, searchable } from '#foundation/search';
import { normalize } from '../calls/directory';
import { groupId } from '../company/ids';
import { people } from '../company/people';
import { type Asker, requireLogin } from '../queries/exchange';

/** Who looks at the history. */
export interface Viewer {
  /**
   * 0 for a login without a person.
   */
  readonly personId: number;
  readonly groupIds: readonly number[];
  /** Sees also what concerns neither the viewer nor a group of theirs. */
  readonly seesAll: boolean;
}

/**
 * Needs an asker who is logged in, which `requireLogin` sees to.
 */
export function viewerOf(asker: Asker): Viewer {
  const { user, role } = requireLogin(asker).account;
  const { userPersonId: personId = 0, userMemberGroupIds: groupIds = [] } = user;
  return { personId, groupIds, seesAll: role === 'admin' };
}

type Side = CallHistoryListRequest['groupsIn'];
type Test = (call: HistoryCall) => boolean;

/** Whether a call belongs into the list that somebody has asked for; a filter that is missing lets everything through. */
export function createFilter(request: CallHistoryListRequest, viewer: Viewer): Test {
  const { personId, groupIds: ownGroups } = viewer;
  const isOfOwnGroups = hasMemberOf(ownGroups);
  const isInDirection = inDirection(request, viewer);
  // True for `ToMe`, `ToMeActive` and `FromMe`. These ask for the viewer's place in the call
  // itself, which a callback given to them doesn't provide; with `Mine` or `Groups` such a
  // callback is enough.
  const isOneSided = /^(To|From)Me/.test(request.directionType ?? '');
  // Whoever is to call back finds the call, whoever was called.
  const isTheirs: Test = ({ callbackRequest }) => callbackRequest?.assignedToPersonId === personId;
  const everyTest: Test[] = [
    (call) => viewer.seesAll || hasPerson(call, personId) || isOfOwnGroups(call) || isTheirs(call),
    (call) => isInDirection(call) || (!isOneSided && isTheirs(call)),
    ...testsOfPeople(request, personId),
    ...testsOfContent(request),
    ...testsOfCallbacks(request, personId),
  ];
  const {
    companyId: company,
    deviceId,
    routeIds = [],
    redirectedByRouteIds = [],
    personRoutesOnly,
  } = request;
  if (company) everyTest.push((call) => idsIn(call, 'companyIds').includes(company));
  if (deviceId) everyTest.push((call) => idsIn(call, 'deviceIds', request.deviceIn).includes(deviceId));
  // One participant with one of the routes is enough, on the side that `routesIn` names.
  if (routeIds.length) everyTest.push((call) => sides(call, request.routesIn).some(isOneOf(routeIds)));
  // The last target is where the call ended up; only those before it have passed it on. A call
  // with a single target therefore never matches.
  if (redirectedByRouteIds.length) {
    everyTest.push((call) =>
      (call.targetParticipants ?? []).slice(0, -1).some(isOneOf(redirectedByRouteIds)),
    );
  }
  if (personRoutesOnly) everyTest.push((call) => idsIn(call, 'personIds').length > 0);
  // Stops at the first test that fails.
  return (call) => everyTest.every((test) => test(call));
}

/** Seen from whoever is looked for, if need be from the viewer. */
function inDirection({ directionType, ...wanted }: CallHistoryListRequest, viewer: Viewer): Test {
  // A person or groups named in the request take the viewer's place. Asked for `ToMe` with person
  // 106, the list has the calls to 106, still limited to what the viewer may see.
  const personId = wanted.personId || viewer.personId;
  const groupIds = wanted.groupIds?.length ? wanted.groupIds : viewer.groupIds;
  const takesPart =
    (field: 'personIds' | 'activePersonIds', side?: Side): Test =>
    (call) =>
      idsIn(call, field, side).includes(personId);
  // Leaves out calls that a colleague took. If 101 and 106 rang and 106 answered, the call is
  // found for 106 only. If nobody answered, or just the answering machine, it is found for both,
  // even for somebody who isn't listed as active.
  const unlessTaken =
    (side?: Side): Test =>
    (call) =>
      takesPart('activePersonIds', side)(call) ||
      ((!call.openTime || call.answeringMachine) && takesPart('personIds', side)(call));
  switch (directionType) {
    case 'Mine':
      return takesPart('personIds');
    case 'MineActive':
      return unlessTaken();
    case 'ToMe':
      return takesPart('personIds', 'Target');
    case 'ToMeActive':
      return unlessTaken('Target');
    case 'FromMe':
      return takesPart('personIds', 'Source');
    case 'Groups':
      return hasMemberOf(groupIds);
    default:
      // Without a direction, or with one not named above, each call passes.
      return () => true;
  }
}

/**
 * Different wishes add up, while within one list a single match is enough, except for
 * `allOfPersonIds`.
 */
function testsOfPeople(request: CallHistoryListRequest, viewerId: number): Test[] {
  const {
    oneOfPersonIds = [],
    allOfPersonIds = [],
    callsWithPersonId = [],
    resolvedContactIds = [],
  } = request;
  const { personId, agentId, groupIds = [], groupsIn } = request;
  const tests: Test[] = [];
  if (callsWithPersonId.length)
    tests.push((call) => callsWithPersonId.some((id = 0) => isBetween(call, viewerId, id)));
  if (oneOfPersonIds.length) tests.push((call) => oneOfPersonIds.some((id) => hasPerson(call, id)));
  if (allOfPersonIds.length) tests.push((call) => allOfPersonIds.every((id) => hasPerson(call, id)));
  if (personId) tests.push((call) => hasPerson(call, personId));
  // Being among the active persons isn't enough, as they may also be those whose phones rang in
  // vain; hence the look at `openTime`.
  if (agentId)
    tests.push((call) => call.openTime > 0 && idsIn(call, 'activePersonIds', 'Target').includes(agentId));
  if (groupIds.length) tests.push(hasMemberOf(groupIds, groupsIn));
  if (resolvedContactIds.length) {
    // A contact can be a person or a company, so both kinds of ids are compared.
    const contacts = (call: HistoryCall) => [...idsIn(call, 'personIds'), ...idsIn(call, 'companyIds')];
    tests.push((call) => contacts(call).some((id) => resolvedContactIds.includes(id as number)));
  }
  return tests;
}

function testsOfContent(request: CallHistoryListRequest): Test[] {
  const { filterVoiceBoxes, filterFaxes, filterVoiceBoxesWithMsg, withCallRecording, callJournalWith } =
    request;
  const { startTimeStart, startTimeEnd, endTimeStart, endTimeEnd, searchQuery = '' } = request;
  const { voipCallDirectionType: direction, voipCallStatusType: status } = request;
  // An empty query leaves no words, and `every` on an empty list is true, so the search below then
  // lets each call through.
  const words = fold(searchQuery).split(/\s+/).filter(Boolean);
  // Whoever copies a number writes it as it stood elsewhere.
  const number = /\d/.test(searchQuery) && !/\p{L}/u.test(searchQuery) && withoutZero(searchQuery);
  // The search accepts a number or words. A query like „40“ is tried as both, so it also finds
  // notes in which it stands. Words may be spread over names, numbers and notes, but each has to
  // occur somewhere.
  const tests: Test[] = [
    (call) => isWithin(call.startTime, startTimeStart, startTimeEnd),
    (call) => isWithin(call.endTime, endTimeStart, endTimeEnd),
    (call) =>
      (!!number && numbersOf(call).includes(number)) || words.every((word) => textOf(call).includes(word)),
  ];
  // Asked for together, the two widen the list: voice boxes or faxes, not calls that are both.
  if (filterVoiceBoxes || filterFaxes) {
    tests.push((call) => !!((filterVoiceBoxes && call.answeringMachine) || (filterFaxes && call.fax)));
  }
  if (filterVoiceBoxesWithMsg) tests.push(({ voiceBoxMessage }) => !!voiceBoxMessage);
  // Here `false` is a wish of its own, for calls without a recording; only `undefined` means that
  // it doesn't matter. The same holds for `callJournalWith`.
  if (withCallRecording !== undefined)
    tests.push((call) => !!call.callRecording?.length === withCallRecording);
  if (callJournalWith !== undefined) tests.push((call) => !!call.callJournal?.details === callJournalWith);
  // A reference of nothing but blanks counts as none.
  const reference = fold(request.callJournalReference ?? '').trim();
  if (reference) tests.push((call) => searchable(referenceOf(call)).includes(reference));
  const { callJournalReferenceCategory: category, callJournalWithoutReference } = request;
  // Compared as it is written, from the beginning, unlike the reference above, which is found
  // anywhere and in folded spelling.
  if (category) tests.push((call) => referenceOf(call).startsWith(category));
  // Calls without notes are left out, too: only a journal that has details can lack a reference.
  if (callJournalWithoutReference) tests.push((call) => !!call.callJournal?.details && !referenceOf(call));
  if (direction === 'Incoming') tests.push(({ incoming }) => incoming);
  if (direction === 'Outgoing') tests.push(({ outgoing }) => outgoing);
  if (direction === 'Internal') tests.push(({ incoming, outgoing }) => !incoming && !outgoing);
  // The answering machine also sets an open time but doesn't count as an answer. `remember` marks
  // such calls as missed, so they appear under `Missed` as well as under `VoiceBox`.
  if (status === 'Answered')
    tests.push(({ openTime, answeringMachine }) => openTime > 0 && !answeringMachine);
  if (status === 'Missed') tests.push(({ missed }) => missed);
  if (status === 'VoiceBox') tests.push(({ answeringMachine }) => answeringMachine);
  return tests;
}

function testsOfCallbacks(request: CallHistoryListRequest, viewerId: number): Test[] {
  const { callbackRequestStatus: status, callbackRequestAssignedTo: assignee } = request;
  const tests: Test[] = [];
  // Every status but `None` first demands a callback. Without that, the test for open ones would
  // also accept calls that have none, since a missing request isn't done either.
  if (status === 'None') tests.push(({ callbackRequest }) => !callbackRequest);
  else if (status) tests.push(({ callbackRequest }) => !!callbackRequest);
  if (status === 'Done') tests.push(({ callbackRequest }) => !!callbackRequest?.done);
  if (status === 'Open' || status === 'Mine') tests.push(({ callbackRequest }) => !callbackRequest?.done);
  // `Mine` outweighs an assignee named in the request. An assignee alone, without a status, finds
  // their callbacks whether done or not.
  const wanted = status === 'Mine' ? viewerId : assignee;
  if (wanted) tests.push(({ callbackRequest }) => callbackRequest?.assignedToPersonId === wanted);
  return tests;
}

/**
 * Without a side it returns all, the caller first. With targets A, B and C, `InitialTarget` gives
 * A and `LastTarget` gives C; with a single target both give the same one. Missing participants
 * make an empty list.
 */
export function sides(call: HistoryCall, side: Side = 'All'): CallParticipant[] {
  const { sourceParticipant, targetParticipants: targets = [] } = call;
  const source = sourceParticipant ? [sourceParticipant] : [];
  const choice: Record<NonNullable<Side>, CallParticipant[]> = {
    All: [...source, ...targets],
    Source: source,
    Target: targets,
    InitialTarget: targets.slice(0, 1),
    LastTarget: targets.slice(-1),
  };
  return choice[side];
}

function idsIn(
  call: HistoryCall,
  field: 'personIds' | 'activePersonIds' | 'companyIds' | 'deviceIds',
  side?: Side,
): (EntityId | undefined)[] {
  return sides(call, side).flatMap((participant): (EntityId | undefined)[] => participant[field] ?? []);
}

const hasPerson = (call: HistoryCall, id: number | undefined) => idsIn(call, 'personIds').includes(id);

/** One has called the other. A customer's call that rang at both is no call between them. */
function isBetween(call: HistoryCall, viewerId: number, otherId: number): boolean {
  // The other need not have answered: the person whom the side displays counts as well.
  const isMeant = ({ displayPersonId, activePersonIds }: CallParticipant) =>
    displayPersonId === otherId || activePersonIds?.includes(otherId);
  const isOpposite = (own: Side, other: Side) =>
    idsIn(call, 'personIds', own).includes(viewerId) && sides(call, other).some(isMeant);
  return isOpposite('Source', 'Target') || isOpposite('Target', 'Source');
}

/**
 * The members are gathered once, when the filter is built, and not for each call. Without groups
 * there are no members, and no call passes.
 */
function hasMemberOf(groupIds: readonly (number | undefined)[], side?: Side): Test {
  const members = people.filter(({ department }) => groupIds.includes(groupId(department)));
  const memberIds = new Set<EntityId | undefined>(members.map(({ id }) => id));
  return (call) => idsIn(call, 'personIds', side).some((id) => memberIds.has(id));
}

const isOneOf = (routeIds: readonly unknown[]) => (participant: CallParticipant) =>
  routeIds.includes(participant.routeId);

/**
 * Both limits belong to the span, and a missing one leaves it open on that side.
 */
const isWithin = (time: number, from: Date | undefined, to: Date | undefined) =>
  (!from || time >= from.getTime()) && (!to || time <= to.getTime());

const referenceOf = ({ callJournal }: HistoryCall) => callJournal?.projectCode ?? '';

/**
 * Without its zero, a number is also found inside one that has something else in front, since
 * `numbersOf` is searched for a part.
 */
const withoutZero = (number: string) => normalize(number).replace(/^0/, '');

/**
 * The line breaks keep a search from matching the end of one number together with the start of the
 * next.
 */
const numbersOf = (call: HistoryCall) =>
  sides(call)
    .flatMap(({ internalNumber, externalNumber }) => [internalNumber, externalNumber])
    .map((number = '') => withoutZero(number))
    .join('\n');

const textOf = (call: HistoryCall) =>
  searchable(
    [
      ...sides(call).flatMap(({ displayName, internalNumber, externalNumber }) => [
        displayName,
        internalNumber,
        externalNumber,
      ]),
      call.callJournal?.details,
    ].join('\n'),
  );
